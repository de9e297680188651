/*
 * Shows one rebate and runs what a manager may do with it. The document is read by the number in
 * the query and drawn by rebateView; rebateButtons picks the actions from its status and the
 * user's rights. A tapped button reaches run, which either asks a question and calls the server,
 * or opens another page for editing. The only state kept here is whether the goods are folded.
 */
import { publish } from '../../../app/pageLoader';
import { format, router } from '../../../app/router';
import { actsForCompany, ownRights } from '../../../app/session';
import { open } from '../../../app/views';
import type { Rebate } from '../../../records/rebate';
import { actionBar } from '../../../services/documents/actionBar';
import { DocumentScreen } from '../../../services/documents/DocumentScreen';
import { html, navbar, oneAtATime, texts, when } from '../../../services/ui';
import { type RebateAction, rebateButtons } from './rebateButtons';
import { rebateView } from './rebateView';

const t = texts('pages', 'rebateOrderInfo');

/**
 * The terms that a confirmation rests on, in a form that can be compared. Sorting makes the order
 * of the goods irrelevant, and Number makes equal quantities look equal: id 7 with "3.00" gives
 * "7:3", just as with 3.
 */
const agreedTo = ({ rebateMoney, rebateReturnProducts = [] }: Rebate) => [
  rebateMoney,
  ...rebateReturnProducts.map(({ id, surplusQuantity }) => `${id}:${Number(surplusQuantity)}`).sort(),
];

/** Money or goods that the supplier grants for later orders, for both sides. Managers decide on it. */
export class RebateOrderInfoController extends DocumentScreen<Rebate> {
  private hidesGoods = false;

  override pageInit() {
    this.hidesGoods = false;
    super.pageInit();
  }

  protected read() {
    return this.readMoney(format(router.HTTP_REBATE_LOAD, this.page.query.oid));
  }

  private readonly toggleGoods = () => {
    this.hidesGoods = !this.hidesGoods;
    this.update();
  };

  /**
   * Relies on the document being there, which holds because view draws the buttons only with a
   * document.
   */
  private readonly run = oneAtATime(async (kind: RebateAction) => {
    const { rebateNo } = this.document!;
    const change = (page: string) =>
      open(`corpPages/${page}.html?cRebateNo=${encodeURIComponent(rebateNo)}`, {}, { replace: true });
    // Only confirm passes agreedTo, as it is the one action here that accepts the amounts on
    // display.
    const ask = (question: string, url: string, done: string, agreed?: typeof agreedTo) =>
      this.act({ question, url: format(url, rebateNo), params: {}, done, agreed });
    // The Record type makes the compiler demand an entry for each RebateAction, so a new kind
    // can't be forgotten here.
    const actions: Record<RebateAction, () => unknown> = {
      confirm: () => ask(t('是否要确认此返利单'), router.HTTP_REBATE_CONFIRM, t('确认成功'), agreedTo),
      del: () => ask(t('是否要删除此返利单？'), router.HTTP_REBATE_DEL, t('删除成功')),
      rebateAbandon: () => ask(t('是否要弃审此返利单？'), router.HTTP_REBATE_BACK, t('弃审成功!')),
      edit: () => change('rebateModify'),
      change: () => change('rebateChange'),
    };
    await actions[kind]();
  });

  view() {
    const { document, hidesGoods, toggleGoods } = this;
    return html`
      ${navbar({ title: t('返利单详情') })}
      <div class="page-content">
        ${this.content((rebate) => rebateView(rebate, { isOpen: !hidesGoods, toggle: toggleGoods }))}
      </div>
      ${when(document && actsForCompany(), () => actionBar(rebateButtons(document!, ownRights()), this.run))}`;
  }
}
publish({ RebateOrderInfoController });
