/** How a template's units become pixels of the paper. */
export interface Paper {
  width: number;
  scale: number;
  fontScale: number;
  isFounPad: boolean;
}

type Fit = [terminal: RegExp, units: number | 'dpi', fontScale: number];

const FOUNPAD = /^FounPad,|,FounPad$/;
const OTHERS = /^/;

/** Pixels of the paper, and how many units of a narrow or a wide template fit on it at which terminals. */
const papers: Record<string, { width: number; narrow: Fit[]; wide: Fit[] }> = {
  '5.0': {
    width: 384,
    narrow: [
      [/^LANDI,APOS A8$/, 5, 2.2],
      [/^SUNMI,V2_PRO$/, 5, 2],
      [FOUNPAD, 5, 2.12],
      [OTHERS, 5, 2.8],
    ],
    wide: [
      [/^LANDI,APOS A8$/, 7, 2.6],
      [/^SUNMI,V2_PRO$/, 7, 1.8],
      [FOUNPAD, 7, 2],
      [OTHERS, 7, 3.6],
    ],
  },
  '8.0': {
    width: 576,
    narrow: [
      [/^LANDI,APOS A8$/, 'dpi', 2.6],
      [/^(SUNMI|LANDI),/, 5.5, 2.6],
      [FOUNPAD, 5.5, 2.4],
      [OTHERS, 'dpi', 2.2],
    ],
    wide: [
      [/^LANDI,/, 8.2, 2.3],
      [FOUNPAD, 8.2, 2],
      [OTHERS, 8.2, 2.2],
    ],
  },
};

/** What a terminal's profile says of its paper, for a template of this width. */
export function paperFor(pageWidth: number, profile = ''): Paper {
  if (pageWidth > 8) return { width: 90 * pageWidth, scale: 88, fontScale: 2.2, isFounPad: false };
  const fields = profile.split(',');
  const isFounPad = fields.at(-1) === 'FounPad';
  const scale = profile ? (10 / 25.4) * Number(fields[5]) : 88;
  const paper = papers[fields[0]!];
  if (!paper) return { width: Math.round(pageWidth * scale), scale, fontScale: 2.2, isFounPad };
  const terminal = `${fields[11]},${fields[12]}`;
  const [, units, fontScale] = paper[pageWidth > 6 ? 'wide' : 'narrow'].find(([known]) => known.test(terminal))!;
  return { width: paper.width, scale: units === 'dpi' ? scale : paper.width / units, fontScale, isFounPad };
}
