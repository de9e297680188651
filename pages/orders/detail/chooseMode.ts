/*
 * Asks in a dialog whether to switch an order to the other of two modes, describing both and
 * tagging the one in use. The buttons answer the mode to use next, not whether the user agreed,
 * and nothing is stored here.
 */
import { dialog, html, texts, when } from '../../../services/ui';

const t = texts('pages', 'chooseMode');

/** Asks whether this order's deliveries and receipts shall take one tap from now on, or a screen each. */
export function chooseMode(isSimple: boolean): Promise<boolean | undefined> {
  const modes = [
    {
      name: t('精简模式'),
      isCurrent: isSimple,
      about: t(
        '适用于订单一次收款/一次发货情况下的快捷操作，支持无界面一键收款确认、一键发货（创建发货单、审核并打印发货单）',
      ),
    },
    {
      name: t('标准模式'),
      isCurrent: !isSimple,
      about: t(
        '适用于需要进入收款/发货详情查看或调整、以及订单多次收款/多次发货的情况，切换后将进入发货单详情创建【发货】',
      ),
    },
  ];
  // The title names the target, so it is the reverse of the current mode. With isSimple true it
  // asks about 标准, 取消 answers true and 确定 false.
  return dialog({
    title: t('确定切换到{0}模式吗？', isSimple ? t('标准') : t('精简')),
    note: t('温馨提示：该操作只针对本订单'),
    content: () => html`
      ${modes.map(
        ({ name, isCurrent, about }) => html`
          <p class="order-mode">
            <b>${name}</b> ${when(isCurrent, () => html`<span class="tag">${t('当前')}</span>`)}
            <span class="cell-note order-note">${about}</span>
          </p>`,
      )}`,
    buttons: [
      { text: t('取消'), value: isSimple },
      { text: t('确定'), value: !isSimple, strong: true },
    ],
  });
}
