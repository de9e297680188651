/*
 * Picks the document entries out of the tenant's menus and keeps those the dealer may use. The
 * code of an entry is looked up in a table that gives its icon and the condition for showing it.
 * Codes the table doesn't know are kept with a general icon, and the order of the menu stays as it
 * was.
 */
import { regs } from '../../../records/patterns';
import type { DefinedMenu } from '../../../records/session';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'documentMenus');

interface Dealer {
  rights: Record<string, true>;
  /** One of several users of his company, who doesn't deal with its money. */
  isSubAccount: boolean;
  hasCoupons: boolean;
}

interface DocumentKind {
  icon: string;
  /**
   * An absent right yields undefined, which hides the entry just as false does.
   */
  isShown: (dealer: Dealer) => boolean | undefined;
}

const kinds: Record<string, DocumentKind | undefined> = {
  salesOrder: { icon: 'clipboard-list', isShown: ({ rights }) => rights.agentOrderShow },
  deliveryOrder: { icon: 'truck', isShown: ({ rights }) => rights.agentDeliveryList },
  expenseOrders: {
    icon: 'receipt-text',
    isShown: ({ rights, isSubAccount }) => rights.agentExpenseOrderList && !isSubAccount,
  },
  saleReturnOrder: { icon: 'package-x', isShown: ({ rights }) => rights.agentRetunListShow },
  refundOrderList: { icon: 'banknote', isShown: ({ isSubAccount }) => !isSubAccount },
  rebateOrderList: { icon: 'hand-coins', isShown: ({ rights }) => rights.agentReturnAccountShow },
  coupons: { icon: 'ticket-percent', isShown: ({ hasCoupons }) => hasCoupons },
};

/**
 * A code without a line above, such as training, is shown to every dealer whatever his rights.
 */
const other: DocumentKind = { icon: 'file-text', isShown: () => true };

export interface DocumentMenu extends DefinedMenu {
  icon: string;
}

/** The entries of "我的" that this dealer may use, out of all menus of the tenant. */
export function documentMenus(menus: DefinedMenu[], dealer: Dealer): DocumentMenu[] {
  // Without this menu, or when it has no children, the result is an empty list.
  const entries = menus.find(({ code }) => code === 'mobileMyVoucher')?.children ?? [];
  return entries.flatMap((menu) => {
    const { icon, isShown } = kinds[menu.code] ?? other;
    if (!isShown(dealer)) return [];
    const name = menu.code === 'deliveryOrder' ? t('收货单') : menu.name;
    return { ...menu, name, icon, imgClass: regs.url.test(menu.imgClass ?? '') ? menu.imgClass : undefined };
  });
}
