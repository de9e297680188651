/*
 * Shows one withdrawal and offers the single step that its status leaves open to the viewer. The
 * record is read by the oid in the page's query and drawn by withdrawalView, while its status
 * picks the buttons of the action bar. A press comes back through run, which hands either the
 * confirmation or the payout to act.
 */
import { publish } from '../../app/pageLoader';
import { format, router } from '../../app/router';
import { isStaff } from '../../app/session';
import type { Withdrawal } from '../../records/withdrawal';
import { type ActionButton, actionBar } from '../../services/documents/actionBar';
import { DocumentScreen } from '../../services/documents/DocumentScreen';
import { html, navbar, oneAtATime, texts, when } from '../../services/ui';
import { withdrawalView } from './withdrawalView';

const t = texts('corpPages', 'withdrawalOrderInfo');

type Action = 'confirm' | 'pay';

/** Money that is paid out to a bank account. The supplier agrees to it, the customer has it carried out. */
export class WithdrawalOrderInfoController extends DocumentScreen<Withdrawal> {
  protected read() {
    return this.readMoney(format(router.HTTP_WITHDRAWAL_GETWITHDRAWALDETAIL, this.page.query.oid));
  }

  private buttons({ statusCode }: Withdrawal): ActionButton<Action>[] {
    // Number makes '0' and 0 compare alike below. Staff may act at 0 and everybody else at 1; with
    // any other status the bar gets an empty list.
    const status = Number(statusCode);
    if (isStaff()) return status === 0 ? [{ kind: 'confirm', text: t('审核'), strong: true }] : [];
    return status === 1 ? [{ kind: 'pay', text: t('提现'), strong: true }] : [];
  }

  private readonly run = oneAtATime(async (kind: Action) => {
    // The bar is drawn only once there is a document, so a press finds one here.
    const { withdrawalNo } = this.document!;
    const agreed = ({ amount }: Withdrawal) => amount;
    if (kind === 'confirm') {
      await this.act({
        question: t('是否要确认此提现单'),
        url: router.HTTP_WITHDRAWAL_CONFIRM,
        params: { withdrawalNo },
        done: t('确认成功！'),
        agreed,
      });
    } else {
      await this.act({
        question: t('是否要执行提现此提现单？'),
        url: format(router.HTTP_WITHDRAWAL_PAY, withdrawalNo),
        params: {},
        done: t('提现成功！'),
        agreed,
      });
    }
  });

  view() {
    const { document } = this;
    return html`
      ${navbar({ title: t('提现单详情') })}
      <div class="page-content">${this.content(withdrawalView)}</div>
      ${when(document, () => actionBar(this.buttons(document!), this.run))}`;
  }
}
publish({ WithdrawalOrderInfoController });
