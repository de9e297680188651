/** The colours of a picture: its ground, its thing, the thing's shade, and what stands out on it. */
export interface Colours {
  /**
   * The drawings paint no background of their own; this is the colour to lay beneath them.
   */
  ground: string;
  main: string;
  /**
   * Besides caps, lids and dark sides, it colours the letters on most labels.
   */
  shade: string;
  /**
   * Mostly the label's surface. Letters in shade stand on it in bottle, can, box, bag, jar, jug
   * and tube, so the two must contrast in every palette.
   */
  accent: string;
}

/**
 * All four are plain strings, so the compiler won't notice two that are swapped; the order is that
 * of Colours.
 */
const palette = (ground: string, main: string, shade: string, accent: string): Colours => ({
  ground,
  main,
  shade,
  accent,
});

export const palettes = [
  palette('#fbeee4', '#e07b45', '#b9592a', '#ffd9b8'),
  palette('#e9f3ec', '#4d9a72', '#2f6f4f', '#d9efdf'),
  palette('#e8f0fa', '#4b7cc9', '#2f5796', '#d5e4fa'),
  palette('#faeaea', '#c84b4b', '#8f2e33', '#ffdcd5'),
  palette('#f2edf9', '#8565b6', '#5c418c', '#e6dbf7'),
  palette('#fbf4dd', '#d9a433', '#9c7117', '#fff0c2'),
  palette('#e6f3f4', '#3c98a1', '#26696f', '#cdecee'),
  palette('#f4eee8', '#a0714d', '#6d4930', '#ecd9c6'),
];

/** Things are drawn on a ground of 400 by 400, standing at y = 330. */
type Drawing = (colours: Colours, label: string) => string;

/**
 * Ready-made attributes for a text element, with Chinese serif fonts first and any serif as the
 * last resort.
 */
const FONT = `font-family="'Noto Serif SC','Songti SC','Noto Serif CJK SC',serif" font-weight="700"`;

/**
 * The y is the baseline of the letters, not their middle; x is the middle unless another anchor is
 * given.
 */
export const across = (text: string, x: number, y: number, size: number, colour: string, anchor = 'middle'): string =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${colour}" text-anchor="${anchor}" ${FONT}>${text}</text>`;

/**
 * Sets one text element per letter, each 1.12 sizes below the last: from y = 222 at size 27 the
 * second stands at 252.24. Spreading the string keeps characters whole that take two UTF-16 units.
 */
const down = (text: string, x: number, y: number, size: number, colour: string): string =>
  [...text].map((letter, index) => across(letter, x, y + index * size * 1.12, size, colour)).join('');

/** The name on a label of the given width, as large as it fits. */
const fitted = (text: string, x: number, y: number, width: number, colour: string, largest: number): string => {
  // Reckons each letter as wide as the font size, as Chinese characters are. At width 96 and
  // largest 36, four letters get size 24, while two would get 48 and are held to 36. Counting at
  // least two letters also avoids dividing by zero for an empty label.
  const size = Math.min(largest, width / Math.max(text.length, 2));
  // Moves the baseline down by about a third of the size so that y marks the middle of the
  // letters: 8.64 at size 24.
  return across(text, x, y + size * 0.36, size, colour);
};

/**
 * A gloss of translucent white that suits any colour. It comes last in the drawings that use it,
 * because SVG paints later shapes over earlier ones.
 */
const light = (path: string) => `<path d="${path}" fill="#fff" opacity=".28"/>`;

/**
 * Each entry returns a fragment without an svg element around it, so the caller has to supply one
 * with the 400 by 400 view.
 */
export const drawings: Record<string, Drawing> = {
  // Shows at most three letters, one below the other. Each missing letter moves the start down by
  // 14, about half a step, to keep them centred: 222 for three, 236 for two, 250 for one.
  bottle: ({ main, shade, accent }, label) => `
    <rect x="182" y="52" width="36" height="30" rx="5" fill="${shade}"/>
    <path d="M186 80h28v42c0 22 34 28 34 66v126a16 16 0 0 1-16 16h-64a16 16 0 0 1-16-16V188c0-38 34-44 34-66z" fill="${main}"/>
    <path d="M152 196h96v98h-96z" fill="${accent}"/>
    ${down(label.slice(0, 3), 200, 222 + (3 - Math.min(3, label.length)) * 14, 27, shade)}
    ${light('M164 190c2-28 26-36 30-62v-40h6v44c-4 28-26 34-26 66v120h-10z')}`,

  // The glass and the paper have fixed colours, so a palette shows only in the capsule, the
  // stripes and the ornament.
  wine: ({ shade, accent }, label) => `
    <rect x="185" y="46" width="30" height="52" rx="4" fill="${shade}"/>
    <path d="M187 94h26v50c0 20 29 24 29 58v112a16 16 0 0 1-16 16h-52a16 16 0 0 1-16-16V202c0-34 29-38 29-58z" fill="#3a3540"/>
    <path d="M158 212h84v82h-84z" fill="#fbf7ee"/><path d="M158 212h84v7h-84zm0 75h84v7h-84z" fill="${shade}"/>
    ${fitted(label, 200, 246, 74, '#3a3540', 24)}
    <path d="M176 270h48" stroke="${shade}" stroke-width="2"/><circle cx="200" cy="270" r="5" fill="${accent}" stroke="${shade}"/>
    ${light('M168 206c2-22 22-30 25-54V98h6v58c-3 26-21 30-21 54v104h-10z')}`,

  // The metal rims stay grey in every palette; the name sits in the middle of the wavy band.
  can: ({ main, shade, accent }, label) => `
    <path d="M146 104h108l8 20v180l-10 26H148l-10-26V124z" fill="${main}"/>
    <path d="M146 104h108l8 20H138z" fill="#d6dade"/><path d="M138 304h124l-10 26H148z" fill="#c3c9ce"/>
    <path d="M138 190c40 26 84-22 124 4v76c-40-26-84 22-124-4z" fill="${accent}"/>
    ${fitted(label, 200, 230, 100, shade, 32)}
    ${light('M150 128h14v172h-14z')}`,

  // The name is white and stands on main, above the wave, so main must be dark enough to carry it.
  carton: ({ main, shade, accent }, label) => `
    <path d="M150 120l24-42h52l24 42z" fill="${shade}"/><rect x="170" y="64" width="60" height="18" rx="3" fill="${main}"/>
    <rect x="142" y="118" width="116" height="212" rx="6" fill="${main}"/>
    <path d="M142 226c30-26 84 22 116-8v106a6 6 0 0 1-6 6H148a6 6 0 0 1-6-6z" fill="${accent}"/>
    ${fitted(label, 200, 176, 98, '#fff', 32)}
    <circle cx="200" cy="274" r="24" fill="${main}"/><path d="M200 258c14 8 14 24 0 32-14-8-14-24 0-32z" fill="${accent}"/>
    ${light('M152 128h10v192h-10z')}`,

  // The front face runs from x = 96 to 282, so the name is centred at 189 and not at 200.
  box: ({ main, shade, accent }, label) => `
    <path d="M96 170l26-36h182l-22 36z" fill="${accent}"/><path d="M282 170l22-36v150l-22 46z" fill="${shade}"/>
    <rect x="96" y="170" width="186" height="160" rx="4" fill="${main}"/>
    <rect x="118" y="196" width="142" height="64" rx="6" fill="${accent}"/>
    ${fitted(label, 189, 228, 124, shade, 38)}
    <path d="M118 284h92M118 300h60" stroke="${accent}" stroke-width="7" stroke-linecap="round"/>`,

  // The name gets 96 of the oval's 116, because the oval narrows above and below its middle.
  bag: ({ main, shade, accent }, label) => `
    <path d="M126 92h148l-6 26c14 60 16 130 8 212H124c-8-82-6-152 8-212z" fill="${main}"/>
    <path d="M126 92h148l-5 22H131z" fill="${shade}"/><path d="M134 103h132" stroke="${accent}" stroke-width="2" stroke-dasharray="5 5"/>
    <ellipse cx="200" cy="214" rx="58" ry="56" fill="${accent}"/>
    ${fitted(label, 200, 214, 96, shade, 36)}
    <path d="M158 300h84" stroke="${accent}" stroke-width="7" stroke-linecap="round"/>
    ${light('M142 124h12c-10 58-12 130-6 198h-12c-8-72-4-138 6-198z')}`,

  // The label is 164 wide and the name may take 132, which leaves a margin of 16 on either side.
  jar: ({ main, shade, accent }, label) => `
    <rect x="146" y="96" width="108" height="36" rx="8" fill="${shade}"/>
    <path d="M152 130h96c30 22 34 44 34 84v78c0 24-14 38-36 38h-92c-22 0-36-14-36-38v-78c0-40 4-62 34-84z" fill="${main}"/>
    <path d="M118 204h164v82H118z" fill="${accent}"/>
    ${fitted(label, 200, 245, 132, shade, 40)}
    ${light('M140 150c-8 12-10 30-10 46v104h12V196c0-18 4-32 12-46z')}`,

  // The body is off centre because of the handle; its label runs from 128 to 266, hence the middle
  // at 197.
  jug: ({ main, shade, accent }, label) => `
    <rect x="150" y="62" width="46" height="34" rx="6" fill="${shade}"/>
    <path d="M148 94h52c36 4 66 26 66 74v144a18 18 0 0 1-18 18H146a18 18 0 0 1-18-18V150c0-30 18-30 20-56z" fill="${main}"/>
    <path d="M214 122c22 6 30 26 30 52h-24c0-22-2-32-12-38z" fill="#fff" opacity=".75"/>
    <path d="M128 196h138v90H128z" fill="${accent}"/>
    ${fitted(label, 197, 241, 112, shade, 38)}
    ${light('M140 152c0-22 14-26 16-50h10c-2 30-14 32-14 54v160h-12z')}`,

  // Has no label to print on and ignores the name. The fruit in the middle comes after the two
  // beside it so that it overlaps them.
  fruit: ({ main, shade }) => `
    <circle cx="150" cy="258" r="70" fill="${main}"/><circle cx="254" cy="262" r="66" fill="${shade}"/>
    <circle cx="204" cy="212" r="72" fill="${main}" stroke="#fff" stroke-opacity=".25" stroke-width="4"/>
    <path d="M204 146c0-24 8-38 22-48" stroke="#6d4930" stroke-width="8" stroke-linecap="round" fill="none"/>
    <path d="M212 124c22-34 56-34 72-26-10 28-42 40-72 26z" fill="#5fa35a"/>
    <ellipse cx="178" cy="186" rx="16" ry="24" transform="rotate(30 178 186)" fill="#fff" opacity=".35"/>`,

  // Takes neither colours nor name: it looks the same in every palette.
  leaf: () => `
    <path d="M196 326c-96-24-124-112-82-212 58 18 92 82 82 212z" fill="#6bb061"/>
    <path d="M204 326c96-24 124-112 82-212-58 18-92 82-82 212z" fill="#4f9650"/>
    <path d="M200 328c-50-70-46-170 0-244 46 74 50 174 0 244z" fill="#8cc97a"/>
    <path d="M200 320V130M200 190l-20-22M200 190l20-22M200 240l-24-26M200 240l24-26" stroke="#eef7e4" stroke-width="6" stroke-linecap="round"/>
    <path d="M178 316h44l-6 16h-32z" fill="#eef7e4"/>`,

  // Everything inside is laid out upright, and the group then tilts it by 18 degrees
  // counter-clockwise, letters included. There is room for two letters only.
  tube: ({ main, shade, accent }, label) => `
    <g transform="rotate(-18 200 210)">
      <path d="M150 74h100l-14 210h-72z" fill="${main}"/><rect x="146" y="62" width="108" height="18" rx="3" fill="${shade}"/>
      <rect x="170" y="284" width="60" height="42" rx="6" fill="${shade}"/>
      <path d="M154 130h92l-6 92h-80z" fill="${accent}"/>
      ${down(label.slice(0, 2), 200, 168, 36, shade)}
    </g>`,

  // Also without a name. The paper stays white, and the palette shows only in the bands and the
  // cores.
  roll: ({ main, shade, accent }) => `
    <rect x="104" y="150" width="134" height="180" fill="#fff"/><ellipse cx="171" cy="330" rx="67" ry="18" fill="#eef0f2"/>
    <ellipse cx="171" cy="150" rx="67" ry="20" fill="#f8f9fa" stroke="#e3e6e9"/><ellipse cx="171" cy="150" rx="22" ry="7" fill="${shade}"/>
    <path d="M104 206c40 16 94 16 134 0v46c-40 16-94 16-134 0z" fill="${accent}"/>
    <rect x="216" y="206" width="96" height="124" fill="#fff"/><ellipse cx="264" cy="330" rx="48" ry="13" fill="#eef0f2"/>
    <ellipse cx="264" cy="206" rx="48" ry="14" fill="#f8f9fa" stroke="#e3e6e9"/><ellipse cx="264" cy="206" rx="16" ry="5" fill="${shade}"/>
    <path d="M216 250c28 12 68 12 96 0v34c-28 12-68 12-96 0z" fill="${main}"/>`,

  // The pale disc is drawn after the ribbon, which would otherwise run through the name. The disc
  // is 84 wide and the name at most 70.
  gift: ({ main, shade, accent }, label) => `
    <rect x="88" y="176" width="224" height="154" rx="6" fill="${main}"/><rect x="76" y="146" width="248" height="44" rx="6" fill="${shade}"/>
    <path d="M182 146h36v184h-36z" fill="${accent}"/>
    <path d="M200 146c-18-46-66-56-74-30-6 22 38 30 74 30zm0 0c18-46 66-56 74-30 6 22-38 30-74 30z" fill="none" stroke="${accent}" stroke-width="14" stroke-linejoin="round"/>
    <circle cx="200" cy="252" r="42" fill="#fffaf0"/>
    ${fitted(label, 200, 252, 70, shade, 30)}`,
};
