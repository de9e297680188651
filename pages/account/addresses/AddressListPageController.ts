/*
 * Lists the customer's addresses, to be maintained or to be picked for an order. With a source in
 * the query a tap on a row goes back with its address; going back without a tap runs through
 * leave, which decides whether the marked address goes along. After a new default or a deletion
 * the list is read again, while edit first puts the saved address into the rows at hand.
 */
import { publish } from '../../../app/pageLoader';
import type { Page } from '../../../app/Screen';
import { ask, back } from '../../../app/views';
import type { ShipToAddress } from '../../../records/shipToAddress';
import { mayMaintain } from '../../../services/business/mayMaintain';
import { defaultTag, KeptRecordsScreen } from '../../../services/screens/KeptRecordsScreen';
import { readNow, rowIn } from '../../../services/screens/readNow';
import { confirm, html, icon, oneAtATime, readAgain, texts, toast } from '../../../services/ui';
import { deleteAddress, fetchAddresses, saveAddress } from './addressRequests';
import { isUpToDate, markedAddress, regionText, shownAddress, tappedAddress } from './addressTexts';

const t = texts('pages', 'addressListPage');

/** Where a customer gets his goods: kept here, and chosen from for an order. */
export class AddressListPageController extends KeptRecordsScreen<ShipToAddress> {
  protected mayManage = false;
  /** The order that is being written, when it has opened the list. */
  private order?: Page;

  protected fetch = () => fetchAddresses();

  override pageInit() {
    const { fromPage } = this.page;
    // Set back on every start, so that the rights found for an earlier page don't hold until the
    // new answer is in.
    this.mayManage = false;
    // Any other opener leaves order undefined, and a new address then gets no backUrl.
    this.order = fromPage?.name === 'EditOrderDetail' ? fromPage : undefined;
    super.pageInit();
    void this.loadRights();
  }

  protected override get isForKeeping(): boolean {
    return this.page.query.edit === 'true';
  }

  private async loadRights() {
    const { page } = this;
    const may = await mayMaintain();
    // The screen may have moved on to another page during the wait; the answer no longer belongs
    // to it then.
    if (page !== this.page) return;
    this.mayManage = may;
    this.update();
  }

  /**
   * The query holds a text and the address a number. Without an iReceiveId the comparison is with
   * NaN, which equals nothing, so no address is in use.
   */
  private isInUse = ({ id }: ShipToAddress): boolean => id === Number(this.page.query.iReceiveId);

  /**
   * An iReceiveId takes precedence: the default address isn't marked when the order uses another
   * one.
   */
  private isMarked = (address: ShipToAddress): boolean =>
    this.page.query.iReceiveId ? this.isInUse(address) : !!address.isDefault;

  /** Without a tap the order gets the marked address: in any case when it was corrected, else not in the cart's tab. */
  protected override leave = () => {
    // Of several marked addresses the last counts. Before the list has been read there is none,
    // and the page goes back without an address.
    const marked = this.data?.filter(this.isMarked).at(-1);
    const isInCart = this.page.container.closest('#view-4') !== null;
    const isCorrected = marked && this.isInUse(marked) && !isUpToDate(this.page.query, marked);
    // With iReceiveId 7, address 7 goes back from the cart's tab if it no longer matches the
    // query. If it still matches, it goes only outside that tab and while nothing is being
    // managed.
    const isTaken = marked && (isCorrected || !(this.isManaging || isInCart));
    void back(isTaken ? { addressData: markedAddress(marked) } : undefined);
  };

  protected async edit(address?: ShipToAddress) {
    if (!address) {
      await ask('pages/addr-new.html?newAddress=true', { backUrl: this.order?.url });
      return;
    }
    // The form fills itself from these values, and isUsed makes it refuse to delete the address
    // that the order uses.
    const result = await ask<{ address?: ShipToAddress }>('pages/addr-new.html?newAddress=false', {
      ...address,
      isUsed: this.isInUse(address),
      cDistrct: regionText(address),
    });
    const saved = result?.address;
    if (!saved) return;
    // Whoever goes on before the list has been read again takes it as it is now.
    this.data = this.data?.map((one) => (one.id === saved.id ? saved : one));
    this.update();
  }

  protected makeDefault = oneAtATime(async (address: ShipToAddress) => {
    if (address.isDefault) return;
    // The row on the screen may be old. Saving sends the whole address, so it is read again first,
    // lest newer changes to its other fields be overwritten.
    const now = await readNow(rowIn(this.fetch(), address.id));
    if (!now || !(await saveAddress({ ...now, isDefault: true }))) return;
    toast(t('修改成功'), 'success');
    await readAgain(this.load());
  });

  protected remove = oneAtATime(async (address: ShipToAddress) => {
    if (this.isInUse(address)) {
      toast(t('请勿删除正在使用的地址'), 'tips');
      return;
    }
    if (!(await confirm(t('确定要删除该项吗？')))) return;
    if (await deleteAddress(address.id)) toast(t('删除地址信息成功！'), 'success');
    // Runs after a failed deletion too, so that the rows show what is really stored.
    await readAgain(this.load());
  });

  protected words() {
    return {
      title: t('收货地址列表'),
      add: t('新建收货地址'),
      icon: icon('map-pin'),
      none: t('您还没有收货地址'),
      notFound: t('没有找到相关地址'),
    };
  }

  protected textsOf = (address: ShipToAddress) => [address.receiver, address.mobile, shownAddress(address)];

  protected row(address: ShipToAddress) {
    const choose = () => void back({ addressData: tappedAddress(address) });
    return {
      text: html`
        <b>${address.receiver}</b> ${address.mobile}
        <span class="cell-note pick-note">${defaultTag(address)} ${shownAddress(address)}</span>`,
      isMarked: this.isMarked(address),
      choose: this.page.query.source ? choose : undefined,
    };
  }
}
publish({ AddressListPageController });
