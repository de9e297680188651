import { pictureAddress } from '../../../../app/pictures';
import { settings } from '../../../../app/settings';
import type { KeptClass } from '../../../../records/product';
import { html, type PickRow, productPicture, texts } from '../../../ui';

const t = texts('services', 'classLook');

/** Without a host for pictures they lie on our own. */
export const classPicture = (address?: string) =>
  productPicture(pictureAddress(address?.replace(/^\//, ''), settings.classPictureHosts) ?? address);

/** A class of products in a tree, and whether dealers see it. */
export function classLook({ id, cCode, cName, cImgUrl, iStatus }: Partial<KeptClass>): Omit<PickRow, 'key'> {
  const isOn = iStatus === 1;
  return {
    name: html`${cName} <span class="tag ${isOn ? '' : 'grey'}">${isOn ? t('上架') : t('下架')}</span>`,
    note: `${t('编码:')}${cCode || id}`,
    picture: classPicture(cImgUrl),
  };
}
