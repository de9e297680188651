import { html, icon, openSheet, texts } from '../../services/ui';

const t = texts('app', 'demoAccounts');

const MANAGER_KEY = '00024';

const industries = () => [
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

/** Lets a visitor choose a side and, for a dealer, an industry. Answers with the key of the demo account. */
export function chooseDemoAccount(industriesAtOnce = false): Promise<string | undefined> {
  return new Promise((resolve) => {
    let chosen: string | undefined;
    let showIndustries = industriesAtOnce;
    const choose = (key: string) => {
      chosen = key;
      layer.close();
    };
    const toIndustries = () => {
      showIndustries = true;
      layer.update();
    };
    const sides = () => html`
      <button class="demo-side" @click=${toIndustries}>
        ${icon('shopping-cart')}<b>${t('订货端')}</b><span>${t('经销商在这里订货')}</span>
      </button>
      <button class="demo-side" @click=${() => choose(MANAGER_KEY)}>
        ${icon('clipboard-list')}<b>${t('管理端')}</b><span>${t('供应商在这里管理业务')}</span>
      </button>`;
    const grid = () => html`
      <div class="demo-industries">
        ${industries().map(
          (industry) => html`
            <button class="demo-industry" @click=${() => choose(industry.key)}>${icon(industry.icon)}${industry.name}</button>`,
        )}
      </div>`;
    const layer = openSheet({
      title: () => (showIndustries ? t('请选择行业') : t('立即体验')),
      style: 'demo-accounts',
      content: () => (showIndustries ? grid() : sides()),
      closed: () => resolve(chosen),
    });
  });
}
