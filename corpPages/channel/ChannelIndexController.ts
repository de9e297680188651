/*
 * Draws a menu of the channel's areas, limited to those that the user's rights allow, or a notice
 * when none is left. The entries are worked out anew at every drawing, and each time the page
 * comes into view it is drawn again.
 */
import { cache } from '../../app/cache';
import { publish } from '../../app/pageLoader';
import { type Page, Screen } from '../../app/Screen';
import { ownRights, session } from '../../app/session';
import { open } from '../../app/views';
import { empty, html, icon, menuGrid, navbar, texts } from '../../services/ui';

const t = texts('corpPages', 'channelIndex');

/** What a supplier whose platform others sell on can look at and decide there. */
export class ChannelIndexController extends Screen {
  /** The next list of the channel's documents begins without the last search. */
  afterFromPageBack({ fromPage }: Page) {
    // fromPage is the page just left on a return, but the one below on a first opening. Coming
    // from any other page leaves the stored search alone.
    if (fromPage?.name === 'channelOrder') cache.del('orderListSearchParams');
    this.update();
  }

  private entries() {
    const { channelagent, merchantmanagement, merchantorder, merchantretrungoods, channeltransaction } = ownRights();
    // The order type completes the address, and opening a page turns that part into its query:
    // "salesOrder" arrives there as query.selectedOrderType.
    const list = 'corpPages/channelOrder.html?selectedOrderType=';
    return [
      { isShown: channelagent, name: t('客户'), icon: 'users-round', page: 'corpPages/channelCustomer.html' },
      {
        isShown: merchantmanagement && !session.context?.isProductCenterEnv,
        name: t('商品'),
        icon: 'package',
        page: 'corpPages/channelProduct.html',
      },
      { isShown: merchantorder, name: t('销售订单'), icon: 'clipboard-list', page: `${list}salesOrder` },
      { isShown: merchantretrungoods, name: t('退货单'), icon: 'undo-2', page: `${list}saleReturnOrder` },
      {
        isShown: channeltransaction,
        name: t('交易关系'),
        icon: 'handshake',
        page: 'corpPages/channelAgentRelation.html',
      },
    ].filter(({ isShown }) => isShown);
  }

  view() {
    const entries = this.entries();
    return html`
      ${navbar({ title: t('渠道信息') })}
      <div class="page-content">
        ${
          entries.length > 0
            ? menuGrid(entries.map((entry) => ({ ...entry, tapped: () => open(entry.page) })))
            : empty({ icon: icon('network'), text: t('啊哦，您还没有相关的信息～') })
        }
      </div>`;
  }
}
publish({ ChannelIndexController });
