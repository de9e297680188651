/** A description is edited as a sequence of texts and pictures. */
export type Block = { text: string } | { picture: string };

const SIGNS: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', '\n': '<br/>' };
const MEANINGS = Object.fromEntries(Object.entries(SIGNS).map(([sign, written]) => [written, sign]));

const write = (text: string): string => text.replace(/[&<>"\n]/g, (sign) => SIGNS[sign]!);
const read = (markup: string): string =>
  markup.replace(/&(?:amp|lt|gt|quot);|<br\/>/g, (written) => MEANINGS[written]!);

/** The markup that shows the blocks. What was typed is text in it, whatever signs it holds. */
export const toMarkup = (blocks: Block[]): string =>
  blocks
    .map((block) => {
      if ('picture' in block) return `<img src="${write(block.picture)}"/>`;
      return block.text && `<p>${write(block.text)}</p>`;
    })
    .join('');

/** The blocks of such markup, with a text to go on in at its end. */
export function toBlocks(markup: string): Block[] {
  const blocks = [...markup.matchAll(/<p\b[^>]*>([\s\S]*?)<\/p>|<img\b[^>]*?\bsrc="([^"]*)"[^>]*>/g)].map(
    ([, text, picture]): Block => (picture === undefined ? { text: read(text!) } : { picture: read(picture) }),
  );
  const last = blocks.at(-1);
  return last && 'text' in last ? blocks : [...blocks, { text: '' }];
}
