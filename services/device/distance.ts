const EARTH_RADIUS = 6378.137;

const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** Kilometres between two places on the globe, to a tenth of a metre. */
export function getDistance(lat1: number, lng1: number, lat2: number, lng2: number): number {
  const height = Math.sin((radians(lat1) - radians(lat2)) / 2) ** 2;
  const width = Math.sin((radians(lng1) - radians(lng2)) / 2) ** 2;
  const part = height + Math.cos(radians(lat1)) * Math.cos(radians(lat2)) * width;
  const arc = 2 * Math.asin(Math.min(1, Math.sqrt(part)));
  return Math.round(arc * EARTH_RADIUS * 10_000) / 10_000;
}
