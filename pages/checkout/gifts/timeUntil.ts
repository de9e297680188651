/** Days, hours, minutes and seconds, with two digits at least. After the end all of them are "00". */
export function timeUntil(end: Date, now: number): string[] {
  const seconds = Math.max(0, Math.floor((end.getTime() - now) / 1000));
  const parts = [seconds / 86_400, (seconds / 3600) % 24, (seconds / 60) % 60, seconds % 60];
  return parts.map((part) => String(Math.floor(part)).padStart(2, '0'));
}
