import { html, icon, labelledTick, rowTick, type TemplateResult, texts, toast, when } from '../ui';

const t = texts('services', 'lineTicks');

/** A sign in the head of a list of goods. */
export const lineTool = (sign: TemplateResult, label: string, tapped: () => void): TemplateResult => html`
  <button class="line-tool" aria-label=${label} @click=${tapped}>${sign}</button>`;

/** Which lines of a document that is being written are ticked, while some are chosen to be deleted. */
export class LineTicks {
  /** Their keys; absent while nothing is being chosen. */
  ticked?: Set<string>;

  constructor(
    /** Draws the screen. */
    private readonly update: () => void,
  ) {}

  choose(on: boolean): void {
    this.ticked = on ? new Set() : undefined;
    this.update();
  }

  private has(keys: string[]): boolean {
    return keys.length > 0 && keys.every((key) => this.ticked?.has(key));
  }

  /** Ticks these lines, or none of them when all are ticked. */
  toggle(keys: string[]): void {
    const isOn = this.has(keys);
    for (const key of keys) {
      if (isOn) this.ticked?.delete(key);
      else this.ticked?.add(key);
    }
    this.update();
  }

  /** The tick before one line, or before several that stand together. */
  before(keys: string[], label: string) {
    return when(this.ticked, () => rowTick(label, this.has(keys), () => this.toggle(keys)));
  }

  /** Begins to choose and ends it, in the head of the list. */
  tool(hasLines: boolean) {
    return this.ticked
      ? html`<button class="link" @click=${() => this.choose(false)}>${t('完成')}</button>`
      : when(hasLines, () => lineTool(icon('trash-2'), t('删除'), () => this.choose(true)));
  }

  /** Takes the place of the screen's lower bar meanwhile. `all` may be chosen. */
  bar(all: string[], remove: (keys: ReadonlySet<string>) => void): TemplateResult | undefined {
    const { ticked } = this;
    if (!ticked) return undefined;
    const press = () => (ticked.size === 0 ? toast(t('请选择要删除的商品'), 'tips') : remove(ticked));
    return html`
      <footer class="bottom-bar line-bar">
        ${labelledTick(t('全选'), this.has(all), () => this.toggle(all))}
        <button class="button soft" @click=${() => this.choose(false)}>${t('取消')}</button>
        <button class="button danger" @click=${press}>${t('删除')}</button>
      </footer>`;
  }
}
