const GROUPS = 4;

/** Cuts a receipt into pieces that a terminal can draw one by one, between its lines. */
export function cutStrips(groups: string[][]): string[] {
  const strips = [''];
  let finished = 0;
  for (const lines of groups) {
    for (const line of lines) {
      strips.push(strips.pop() + line);
      if (finished < GROUPS) continue;
      strips.push('');
      finished = 0;
    }
    finished += 1;
  }
  return strips.filter(Boolean);
}
