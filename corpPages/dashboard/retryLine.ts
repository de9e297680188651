import { html, texts } from '../../services/ui';

const t = texts('corpPages', 'retryLine');

/** Stands in a card whose figures did not come. */
export const retryLine = (retry: () => void) => html`
  <p class="nothing">${t('加载失败')} <button class="link" @click=${retry}>${t('点击重试')}</button></p>`;
