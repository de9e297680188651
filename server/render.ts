import { html } from 'hono/html';

/** Fills in the tags of a page: "<%=" escapes what it writes, "<%-" doesn't, and the code of the others is run. */
export function render(page: string, values: object): string {
  const [start, ...pieces] = page.split(/<%([=-]?)(.*?)%>/s);
  let program = `let page = ${JSON.stringify(start)};`;
  for (let index = 0; index < pieces.length; index += 3) {
    const [kind, code, text] = pieces.slice(index);
    program += kind ? `page += ${kind === '=' ? 'escaped' : ''}(${code});` : code;
    program += `page += ${JSON.stringify(text)};`;
  }
  const escaped = (value: unknown) => String(html`${value}`);
  return new Function('values', 'escaped', `with (values) { ${program} return page; }`)(values, escaped);
}
