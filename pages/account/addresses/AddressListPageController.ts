import { publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import { orderingFor } from '../../../app/session';
import { ask, back, currentPage } from '../../../app/views';
import type { ShipToAddress } from '../../../records/shipToAddress';
import { sortDefault } from '../../../services/business/lists';
import { mayMaintain } from '../../../services/business/mayMaintain';
import {
  confirm,
  empty,
  html,
  icon,
  keptRecord,
  loadFailed,
  manageLink,
  navbar,
  once,
  searchBar,
  skeletonRows,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { deleteAddress, fetchAddresses, saveAddress } from './addressRequests';
import { markedAddress, regionText, shownAddress, tappedAddress } from './addressTexts';

const t = texts('pages', 'addrList');

/** Where a customer gets his goods: kept here, and chosen from for an order. */
export class AddressListPageController extends Screen {
  /** Absent until they are there. */
  private addresses?: ShipToAddress[];
  private hasFailed = false;
  private mayMaintain = false;
  private isManaging = false;
  private keyword = '';
  /** The order that is being written, when it has opened the list. */
  private order?: Page;
  /** The address in use is no longer what the order has of it. */
  private isCorrected = false;

  pageInit(page: Page) {
    this.addresses = undefined;
    this.mayMaintain = false;
    this.isManaging = this.isForKeeping;
    this.keyword = '';
    this.order = page.fromPage?.name === 'EditOrderDetail' ? page.fromPage : undefined;
    this.isCorrected = false;
    void this.load();
    void this.loadRights();
  }

  /** Opened to look after the addresses, not to choose one. */
  private get isForKeeping(): boolean {
    return this.page.query.edit === 'true';
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const addresses = await fetchAddresses();
    if (page !== this.page) return;
    this.addresses = sortDefault(addresses) ?? this.addresses;
    this.hasFailed = !this.addresses;
    this.update();
  }

  private async loadRights() {
    const { page } = this;
    const may = await mayMaintain();
    if (page !== this.page) return;
    this.mayMaintain = may;
    this.update();
  }

  private isInUse = ({ id }: ShipToAddress): boolean => id === Number(this.page.query.iReceiveId);

  private isMarked = (address: ShipToAddress): boolean =>
    this.page.query.iReceiveId ? this.isInUse(address) : !!address.isDefault;

  /** Without a tap the order gets the marked address; in the cart's tab only when it was corrected. */
  private leave = () => {
    const marked = this.isManaging ? undefined : this.addresses?.filter(this.isMarked).at(-1);
    const isInCart = this.page.container.closest('#view-4') !== null;
    void back(marked && (!isInCart || this.isCorrected) ? { addressData: markedAddress(marked) } : undefined);
  };

  takesBack() {
    this.leave();
    return true;
  }

  private async edit(address?: ShipToAddress) {
    const { page } = this;
    const saved = address
      ? await ask('pages/addr-new.html?newAddress=false', {
          ...address,
          isUsed: this.isInUse(address),
          cDistrct: regionText(address),
        })
      : await ask('pages/addr-new.html?newAddress=true', { backUrl: this.order?.url });
    // A new address may have gone straight to the order.
    if (page !== currentPage()) return;
    this.isManaging = this.isForKeeping;
    this.isCorrected ||= !!saved && !!address && this.isInUse(address);
    await this.load();
  }

  private makeDefault = once(async (address: ShipToAddress) => {
    if (address.isDefault || !(await saveAddress({ ...address, isDefault: true }))) return;
    toast(t('修改成功'), 'success');
    await this.load();
  });

  private remove = once(async (address: ShipToAddress) => {
    if (this.isInUse(address)) {
      toast(t('请勿删除正在使用的地址'), 'tips');
      return;
    }
    if (!(await confirm(t('确定要删除该项吗？'), { title: t('提示信息') })) || !(await deleteAddress(address.id)))
      return;
    toast(t('删除地址信息成功！'), 'success');
    await this.load();
  });

  private toggle = () => {
    this.isManaging = !this.isManaging;
    this.update();
  };

  view() {
    const typed = (text: string) => {
      this.keyword = text;
      this.update();
    };
    return html`
      ${navbar({
        title: t('收货地址列表'),
        note: orderingFor(),
        back: this.leave,
        right: html`${when(this.mayMaintain && !this.isForKeeping, () => manageLink(this.isManaging, this.toggle))}`,
      })}
      ${searchBar({ value: this.keyword, typed })}
      <div class="page-content">${this.list()}</div>
      ${when(
        this.mayMaintain,
        () => html`
          <div class="bottom-bar">
            <button class="button wide" @click=${() => this.edit()}>${t('新建收货地址')}</button>
          </div>`,
      )}`;
  }

  private list() {
    const { addresses, keyword } = this;
    if (this.hasFailed) return loadFailed(() => this.load());
    if (!addresses) return skeletonRows();
    const found = addresses.filter((address) =>
      [address.receiver, address.mobile, shownAddress(address), address.isDefault ? t('默认') : ''].some((text) =>
        text.includes(keyword),
      ),
    );
    if (found.length > 0) return found.map((address) => this.row(address));
    return empty({ icon: icon('map-pin'), text: keyword ? t('没有找到相关地址') : t('您还没有收货地址') });
  }

  private row(address: ShipToAddress) {
    const isManaging = this.isManaging && this.mayMaintain;
    const choose = () => void back({ addressData: tappedAddress(address) });
    return keptRecord({
      text: html`
        <b>${address.receiver}</b> ${address.mobile}
        <span class="cell-note pick-note">
          ${when(address.isDefault, () => html`<span class="tag">${t('默认')}</span>`)} ${shownAddress(address)}
        </span>`,
      isMarked: !isManaging && this.isMarked(address),
      choose: this.page.query.source && !this.isManaging ? choose : undefined,
      tools: isManaging
        ? {
            isDefault: !!address.isDefault,
            makeDefault: () => void this.makeDefault(address),
            edit: () => void this.edit(address),
            remove: () => void this.remove(address),
          }
        : undefined,
    });
  }
}
publish({ AddressListPageController });
