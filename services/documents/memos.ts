import { rest } from '../../app/rest';
import { router } from '../../app/router';
import type { Page } from '../../app/Screen';
import { open } from '../../app/views';
import type { OrderMemo } from '../../records/order';
import { getByteLength } from '../../records/textWidth';
import { busy, html, personBadge, requiredHint, showError, type TemplateResult, textArea, texts, when } from '../ui';
import type { OneTimePost } from './OneTimePost';

const t = texts('services', 'memos');

/** How many characters a memo may have. */
export const LENGTH = 255;

/** Who wrote a memo, and what. */
export function memoText({ id, iUserId, oUser, cRemark }: OrderMemo, note?: string): TemplateResult {
  const name = oUser?.cFullName ?? oUser?.cUserName ?? '';
  const picture = oUser?.userAvatar || oUser?.oUserAvatar?.cUrl;
  return html`
    ${picture ? html`<img class="person-badge" src=${picture} alt="" />` : personBadge(name.slice(0, 1), Number(iUserId) || id)}
    <span class="cell-text">
      ${name} ${when(note, () => html`<span class="cell-note">${note}</span>`)}
      <span class="order-note memo-text">${cRemark}</span>
    </span>`;
}

/** All memos of an order, the latest first; nothing when the server refused or didn't answer. */
export async function loadMemos(
  cOrderNo: string,
  isAwaited?: boolean,
  refused?: () => void,
): Promise<OrderMemo[] | undefined> {
  const reply = await rest.getJSON<OrderMemo[] | null>({
    url: router.HTTP_ORDER_FINDORDERMEMOS,
    params: { cOrderNo, pageSize: 999 },
    isAwaited,
    refused,
  });
  return reply && (reply.data || []);
}

const writerOf = ({ iUserId, oUser }: OrderMemo) => iUserId ?? oUser?.cFullName;

/**
 * Whether an order has this memo already, as the last word of its writer and besides those that were there `earlier`;
 * nothing when the server didn't say, which the user has been told.
 */
export async function hasMemo(cOrderNo: string, text: string, earlier: OrderMemo[] = []): Promise<boolean | undefined> {
  const memos = await busy(loadMemos(cOrderNo, true));
  const known = earlier.map(({ id }) => id);
  const isLast = (memo: OrderMemo) => !memos!.some((one) => one.id > memo.id && writerOf(one) === writerOf(memo));
  return memos?.some((memo) => memo.cRemark?.trim() === text.trim() && !known.includes(memo.id) && isLast(memo));
}

/** Adds a memo, which nobody can take back. Answers whether the order has it; if not, the user has been told. */
export async function addMemo(
  cOrderNo: string,
  cRemark: string,
  post: OneTimePost,
  earlier?: OrderMemo[],
): Promise<boolean> {
  const isThere = post.mayBeDone && (await hasMemo(cOrderNo, cRemark, earlier));
  if (isThere !== false) return isThere === true;
  return !!(await post.send(router.HTTP_ORDER_ADDORDERMEMO, { cOrderNo, cRemark }));
}

/** Answers whether the server has taken the new text. */
export async function reviseMemo(cOrderNo: string, cRemark: string, iMemoId: number): Promise<boolean> {
  const url = router.HTTP_ORDER_MODIFYORDERMEMO;
  const reply = await rest.postData({
    url,
    params: { cOrderNo, cRemark, iMemoId },
    showPreloader: true,
    error: showError,
  });
  return !!reply;
}

interface RemarkOptions {
  /** What is written, unless it is a word to the supplier. */
  label?: string;
  text: string;
  changed: (text: string) => void;
  /** Absent while the remark goes with the order. */
  send?: () => void;
  /** Chinese characters count twice. */
  isWide?: boolean;
  required?: boolean;
  /** The user has tried to save the document without it. */
  missing?: boolean;
}

/** Where the first memo of an order is written, or the reason of another document. */
export function remarkField(options: RemarkOptions): TemplateResult {
  const { label = t('给商家留言'), text, changed, send, isWide, required, missing } = options;
  const field = textArea({
    value: text,
    label,
    name: 'cRemark',
    placeholder: required ? requiredHint(label) : label,
    maxLength: LENGTH,
    ...(isWide && { lengthOf: getByteLength, tooLong: t('超过最大字符数') }),
    changed,
  });
  const left = LENGTH - (isWide ? getByteLength(text) : text.length);
  return html`
    <div class="order-remark ${missing ? 'missing' : ''}">
      ${field}
      <div class="order-remark-foot">
        <span class="cell-note">${t('您还能输入{0}个字符', left)}</span>
        ${when(send, () => html`<button class="button soft small" @click=${send}>${t('确定')}</button>`)}
      </div>
    </div>`;
}

interface MemosOptions {
  cOrderNo: string;
  memos: OrderMemo[];
  /** Nothing can be said to a customer who has been disabled. */
  isClosed?: boolean;
  /** Shows the latest memo alone. */
  isFolded?: boolean;
}

/** Whether the user comes back from where memos are written. */
export const mayHaveMemos = ({ fromPage }: Page): boolean =>
  ['addMessage', 'allMessage'].includes(fromPage?.name ?? '');

/** The latest memo of an order, and the ways to all others and to a new one. */
export function memosView({ cOrderNo, memos, isClosed, isFolded }: MemosOptions): TemplateResult {
  const show = () => open('pages/allMessage.html', { cOrderNo });
  const add = () => open('pages/addMessage.html', { type: 'add', cOrderNo });
  const buttons = () => html`
    <div class="order-memo-buttons">
      <button class="button soft small" @click=${show}>${t('查看全部留言')}</button>
      ${when(!isClosed, () => html`<button class="button soft small" @click=${add}>${t('添加留言')}</button>`)}
    </div>`;
  return html`
    <h2 class="card-title">${t('留言({0})', memos.length)}</h2>
    <div class="cell">${memoText(memos[0]!)}</div>
    ${when(!isFolded, buttons)}`;
}
