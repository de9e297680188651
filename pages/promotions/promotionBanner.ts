import { html, when } from '../../services/ui';

const remove = ({ target }: Event) => (target as HTMLElement).remove();

/** The picture that has led here. */
export const promotionBanner = (address?: string) =>
  when(address, () => html`<img class="promotion-banner" src=${address} alt="" decoding="async" @error=${remove} />`);
