import { pictureAddress } from '../../../app/pictures';
import { html, type TemplateResult } from '../../ui';
import { DEFAULT_BANK } from './entries';

/** Where a bank's logo lies. A bank without one has the picture of any bank. */
export const logoAddress = (path?: string): string => pictureAddress(path?.replace(/^\//, '')) ?? DEFAULT_BANK;

function replace({ target }: Event) {
  const image = target as HTMLImageElement;
  if (!image.src.endsWith(DEFAULT_BANK)) image.src = DEFAULT_BANK;
}

/** A logo that can't be loaded gives way to the picture of any bank. */
export const bankLogo = (address: string): TemplateResult =>
  html`<img class="bank-logo" src=${address} alt="" @error=${replace} />`;
