/*
 * Offers the demo accounts in a sheet of two steps. A side with a key is chosen at once; one
 * without leads on to the industries, which have a key each. DemoPicker draws either step by one
 * flag and reports through callbacks, and chooseDemoAccount() wraps it in a promise.
 */
import { html, icon, type Layer, openSheet, type TemplateResult, texts } from '../../services/ui';

const t = texts('app', 'demoAccounts');

interface DemoTile {
  name: string;
  icon: string;
}

/** Without a key of its own, a side leads on to the industries. */
interface DemoSide extends DemoTile {
  note: string;
  key?: string;
}

interface DemoAccount extends DemoTile {
  key: string;
}

/**
 * A function, like industries(), so that the texts are looked up at each drawing and not once at
 * import.
 */
const sides = (): DemoSide[] => [
  { name: t('订货端'), note: t('经销商在这里订货'), icon: 'shopping-cart' },
  { name: t('管理端'), note: t('供应商在这里管理业务'), icon: 'store', key: '00024' },
];

const industries = (): DemoAccount[] => [
  { key: '00004', name: t('酒水饮料'), icon: 'wine' },
  { key: '00021', name: t('服装鞋帽'), icon: 'shirt' },
  { key: '00006', name: t('建材'), icon: 'brick-wall' },
  { key: '00008', name: t('手机数码'), icon: 'smartphone' },
  { key: '00010', name: t('汽车用品'), icon: 'car' },
  { key: '00012', name: t('机电'), icon: 'cog' },
  { key: '00014', name: t('母婴'), icon: 'baby' },
  { key: '00016', name: t('个护化妆'), icon: 'sparkles' },
  { key: '00018', name: t('食品'), icon: 'cookie' },
  { key: '00023', name: t('家居装饰'), icon: 'lamp' },
  { key: '00002', name: t('餐饮连锁'), icon: 'utensils' },
  { key: '00025', name: t('通用'), icon: 'boxes' },
];

/**
 * A given list, even an empty one, replaces the built-in one; only a missing list falls back to
 * it.
 */
interface DemoPickerOptions {
  clients?: DemoSide[];
  accounts?: DemoAccount[];
  onSelect: (picker: DemoPicker, key: string) => void;
  onOpen?: (picker: DemoPicker) => void;
  closed?: () => void;
}

/** A choice between the two sides and, for a dealer, between industries. */
export class DemoPicker {
  private layer?: Layer;
  private areIndustriesShown = false;

  constructor(private readonly options: DemoPickerOptions) {}

  open(): this {
    // A second call keeps the sheet that is open but still runs onOpen.
    this.layer ??= openSheet({
      title: () => (this.areIndustriesShown ? t('请选择行业') : t('立即体验')),
      style: 'demo-accounts',
      content: () => (this.areIndustriesShown ? this.industries() : this.sides()),
      closed: () => {
        this.layer = undefined;
        this.options.closed?.();
      },
    });
    this.options.onOpen?.(this);
    return this;
  }

  showClientEx(): void {
    // Set before the update, since title and content read the flag when they are drawn.
    this.areIndustriesShown = true;
    this.layer?.update();
  }

  close(): void {
    this.layer?.close();
  }

  get container(): Element | null {
    return this.layer ? document.querySelector('.demo-accounts') : null;
  }

  private choose(key: string): void {
    // Reported before closing: for '00024', chooseDemoAccount() resolves with that key here, and
    // the undefined from the closed callback comes too late to count, as a promise settles once.
    this.options.onSelect(this, key);
    this.close();
  }

  private sides(): TemplateResult {
    const tile = ({ name, note, icon: picture, key }: DemoSide) => html`
      <button class="demo-side" @click=${() => (key ? this.choose(key) : this.showClientEx())}>
        ${icon(picture)}<b>${name}</b><span>${note}</span>
      </button>`;
    return html`${(this.options.clients ?? sides()).map(tile)}`;
  }

  private industries(): TemplateResult {
    const tile = ({ name, icon: picture, key }: DemoAccount) => html`
      <button class="demo-industry" @click=${() => this.choose(key)}>${icon(picture)}${name}</button>`;
    return html`<div class="demo-industries">${(this.options.accounts ?? industries()).map(tile)}</div>`;
  }
}

/** Answers with the key of the demo account that a visitor chooses; nothing when he closes the choice. */
export function chooseDemoAccount(industriesAtOnce = false): Promise<string | undefined> {
  return new Promise((resolve) => {
    const picker = new DemoPicker({ onSelect: (_, key) => resolve(key), closed: () => resolve(undefined) });
    picker.open();
    // The sheet is already open by now, so this redraws it with the industries.
    if (industriesAtOnce) picker.showClientEx();
  });
}
