import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { ask, open } from '../../../../app/views';
import { askReason } from '../../../../services/documents/askReason';
import { chooseOwnStock } from '../../../../services/documents/chooseOwnStock';
import { confirm, once, showError, texts, toast } from '../../../../services/ui';
import type { OpenedReturn } from './openedReturn';
import type { ReturnAction } from './returnButtons';

const t = texts('pages', 'returnActions');

interface ReturnScreen {
  readonly opened: OpenedReturn;
  update(): void;
  /** Reads the return anew: somebody else may have worked on it. */
  reload(): Promise<void>;
  /** Goes back, unless the user has moved on himself. */
  leave(): void;
}

/** What a tap on the buttons of a return does. */
export class ReturnActions {
  /** What a tap has started, and is still going on. */
  running?: ReturnAction;

  constructor(private readonly screen: ReturnScreen) {}

  readonly run = once(async (kind: ReturnAction) => {
    this.running = kind;
    this.screen.update();
    await this.start(kind);
    this.running = undefined;
    this.screen.update();
  });

  private start(kind: ReturnAction): Promise<unknown> {
    const { cSaleReturnNo, bizId = '' } = this.screen.opened.saleReturn;
    const actions: Record<ReturnAction, () => Promise<unknown>> = {
      reject: async () => this.reject(),
      check: () => this.send(router.HTTP_SALERETURN_APPROVE, t('审批成功'), { feedbackMemo: '' }),
      edit: () =>
        open(`pages/newReturnOrder.html?type=edit&cSaleReturnNo=${cSaleReturnNo}`, undefined, { replace: true }),
      delete: () => this.remove(),
      confirmBack: () => this.send(router.HTTP_SALERETURN_CONFIRMBACK, t('回退成功')),
      logistics: () =>
        ask(`pages/addLogisticsInfo.html?type=saleReturn&cSaleReturnNo=${cSaleReturnNo}&bizId=${bizId}`, {
          orderDetail: this.screen.opened.realReturn,
        }),
      return: () => this.sendBack(),
      confirm: () => this.send(router.HTTP_SALERETURN_CONFIRM, t('确认收货成功')),
    };
    return actions[kind]();
  }

  /** Asks the server to lead the return on. Who is refused is told why, and sees the return as it is now. */
  private async send(url: string, done: string, said: object = {}): Promise<boolean> {
    const { cSaleReturnNo } = this.screen.opened.saleReturn;
    const params = { cSaleReturnNo, ...said };
    const reply = await rest.postData({ url, params, showPreloader: true, error: showError });
    if (reply) {
      toast(done, 'success');
      this.screen.leave();
    } else await this.screen.reload();
    return !!reply;
  }

  private reject() {
    askReason({
      title: t('驳回理由'),
      hint: t('请输入驳回理由'),
      send: (opposeMemo) => this.send(router.HTTP_SALERETURN_OPPOSE, t('驳回成功'), { opposeMemo }),
    });
  }

  private async remove() {
    if (!(await confirm(t('是否确定要删除此条退货单信息？'), { title: t('提示信息') }))) return;
    await this.send(router.HTTP_SALERETURN_DEL, t('删除成功'));
  }

  /** The goods leave. A customer with a stock of his own says from where. */
  private async sendBack() {
    const { agent, oAgent } = this.screen.opened.saleReturn;
    const stock = await chooseOwnStock(agent ?? oAgent?.id ?? 0);
    if (stock) await this.send(router.HTTP_SALERETURN_BACK, t('退货成功'), stock);
  }
}
