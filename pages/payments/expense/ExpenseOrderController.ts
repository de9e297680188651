/*
 * Shows one expense order and lets managers write, change and audit it. `form` decides which:
 * while it is set, view() draws the form, otherwise the loaded document with its buttons.
 * pageInit() takes up an unsaved form, begins a new one or loads the document, and edit() later
 * turns a document into a form. Saving goes from problem() through result() to DocumentSaving,
 * while the other actions pass through run().
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import type { Page } from '../../../app/Screen';
import { actsForCompany, isStaff, ownRights, session } from '../../../app/session';
import { currentPage, open } from '../../../app/views';
import type { ExpenseOrder } from '../../../records/expenseOrder';
import { actionBar } from '../../../services/documents/actionBar';
import { DocumentSaving } from '../../../services/documents/DocumentSaving';
import { DocumentScreen } from '../../../services/documents/DocumentScreen';
import { StoredDocument } from '../../../services/documents/StoredDocument';
import { storedKinds } from '../../../services/documents/storedKinds';
import { UnsavedDocument } from '../../../services/documents/UnsavedDocument';
import { busy, html, navbar, oneAtATime, showProblem, texts, when } from '../../../services/ui';
import { reader } from '../reader';
import { ExpenseForm } from './ExpenseForm';
import { type ExpenseAction, expenseButtons } from './expenseButtons';
import { type Balance, fetchBalance } from './expenseMoney';
import { expenseView } from './expenseView';
import { findTwin } from './findTwin';

const t = texts('pages', 'expenseOrder');

/** A charge that the supplier raises against a customer, who pays it like an order. Managers also write it here. */
export class ExpenseOrderController extends DocumentScreen<ExpenseOrder> {
  private form?: ExpenseForm;
  /**
   * Stays undefined until the balance has arrived; the document is drawn without it meanwhile.
   */
  private balance?: Balance | null;
  private readonly unsaved = new UnsavedDocument<ExpenseForm>();
  private readonly stored = new StoredDocument(storedKinds.expenseOrder);
  private saving = new DocumentSaving();
  /** The user has tried to save it: what is missing shows. */
  private isChecked = false;

  override pageInit() {
    this.balance = undefined;
    this.isChecked = false;
    // The form that `unsaved` gives back, if any, is shown as it is. Nothing is loaded then, and
    // the DocumentSaving from before stays in use, as a new one is made only below.
    this.form = this.unsaved.open();
    if (this.form) return;
    this.saving = new DocumentSaving();
    // Both conditions are needed for a new order. Someone who does not act for the company gets
    // the ordinary loading of a document, even with `state=add`.
    if (this.page.query.state === 'add' && actsForCompany()) this.write();
    else super.pageInit();
  }

  beforeRemove(page: Page) {
    // The event may concern another page than this one, whose removal must not close the unsaved
    // form.
    if (page === this.page) this.unsaved.close();
  }

  /** It may have been paid meanwhile. */
  afterFromPageBack() {
    // Renewal is skipped while a form is open, as that form is what the user sees and works on.
    if (this.document && !this.form) void this.renew();
  }

  protected async read() {
    const { oid, orgId } = this.page.query;
    // Without a number there is nothing to ask for, and no request is sent.
    if (!oid) return null;
    const url = format(router.HTTP_EXPENSEORDER_LOAD, oid);
    const reply = await rest.getJSON<ExpenseOrder | null>({ url, isAwaited: true, error: this.refused });
    const expense = reply?.data;
    // Keeps two cases apart: a reply without data gives null, while a missing reply is passed on
    // as it is, undefined.
    if (!expense) return reply && null;
    // The organisation from the address of the page wins over the one in the reply; fetchBalance()
    // sends it along.
    if (orgId) expense.orgId = orgId;
    // Not awaited, so a slow or failed balance does not hold up the document.
    if (isStaff()) void this.readBalance(expense);
    return expense;
  }

  private async readBalance(expense: ExpenseOrder) {
    const balance = await fetchBalance(expense);
    // The comparison is by object, not by number: a balance that belongs to an order object no
    // longer on the screen is dropped, even if the same order was loaded again.
    if (expense !== this.document) return;
    this.balance = balance;
    this.update();
  }

  protected override async restart() {
    await super.restart();
    // Has to come after the base class has finished, because `isEditable` reads the status of the
    // loaded document.
    if (this.unsaved.left && this.isEditable) await this.edit();
  }

  private get isEditable(): boolean {
    // Three things must hold together: the order is not yet confirmed, the user acts for the
    // company, and has the right to modify. Without a document the answer is false.
    return this.document?.statusCode === 'NOTCONFIRM' && actsForCompany() && !!ownRights().expenseOrderModify;
  }

  /**
   * An arrow function, since it is handed to the form as a bare callback and still needs `this`.
   */
  private readonly changed = () => {
    if (this.form) this.unsaved.typed(this.form);
    this.update();
  };

  private write(saved?: ExpenseOrder) {
    // For a saved order, a form from `unsaved.begin` is preferred; a fresh one is made if it
    // returns none. For a new order `saved` is undefined, so a fresh one is made at once.
    this.form = (saved && this.unsaved.begin(saved)) ?? new ExpenseForm(this.changed, saved);
    this.update();
  }

  /** Begins with what the server has now, and with the true price: it is sent back. */
  private readonly edit = oneAtATime(async () => {
    // Remembered before the wait. If the user has gone to another page by the time the order
    // arrives, no form is opened.
    const { page } = this;
    const expense = await busy(
      this.stored.read<ExpenseOrder>(format(router.HTTP_EXPENSEORDER_LOAD, this.document!.expenseOrderNo)),
    );
    if (expense && currentPage() === page) this.write(expense);
  });

  private readonly save = oneAtATime(async () => {
    const { page } = this;
    const form = this.form!;
    const problem = form.problem();
    // Set even when there is no problem. From here on the required fields are drawn as checked,
    // until pageInit() sets it back.
    this.isChecked = true;
    this.update();
    if (problem) {
      showProblem(problem, page.container);
      return;
    }
    // Possible only now: result() and `names` read the customer and the type that problem() has
    // just made sure of.
    const written = form.result();
    const { customer, type } = form.names;
    // Undefined for a new order. This one value decides the address, the extra parameters and
    // whether a twin is looked for; spreading undefined adds nothing.
    const number = form.saved && { _method: 'PUT', expenseOrderNo: form.saved.expenseOrderNo };
    // A refusal ends the saving before anything is sent, and the form stays open with its
    // contents.
    if (!(await this.stored.mayBecome(written))) return;
    await this.saving.send(
      {
        url: number ? router.HTTP_EXPENSEORDER_MODIFY : router.HTTP_EXPENSEORDER_ADD,
        params: { ...written, ...number },
        done: t('保存成功!'),
        findTwin: number ? undefined : () => findTwin(written, customer, type),
      },
      page,
    );
  });

  private readonly run = oneAtATime(async (kind: ExpenseAction) => {
    const { expenseOrderNo } = this.document!;
    // The record has one entry for each ExpenseAction, so the type checker demands a new entry
    // when a kind is added. The entries are functions: building the record starts nothing.
    const actions: Record<ExpenseAction, () => unknown> = {
      payfor: () => this.pay(this.document!),
      check: () =>
        this.act({
          url: router.HTTP_EXPENSEORDER_CONFIRM,
          params: { _data: [expenseOrderNo], _method: 'PUT' },
          done: t('审核通过！'),
          agreed: ({ price }) => price,
        }),
      giveup: () =>
        this.act({
          url: format(router.HTTP_EXPENSEORDER_ABANDON, expenseOrderNo),
          params: { _method: 'PUT' },
          done: t('弃审成功！'),
        }),
      // The request is built by a function because the memo is known only once reject() passes it
      // in.
      reject: () =>
        this.reject((rejectMemo) => ({
          url: router.HTTP_EXPENSEORDER_OPPOSE,
          params: { _method: 'PUT', expenseOrderNo, rejectMemo },
        })),
      delete: () =>
        this.act({
          question: t('是否确定要删除此条费用单信息？'),
          url: format(router.HTTP_EXPENSEORDER_DEL, expenseOrderNo),
          params: { _method: 'DELETE' },
          done: t('删除成功！'),
        }),
    };
    // Waiting here keeps run() unfinished until the action is done.
    await actions[kind]();
  });

  /**
   * The payment page gets the sales organisation under the name `orgId`. The fallback to ''
   * matters: String(undefined) would put the word "undefined" into the address.
   */
  private pay({ expenseOrderNo, salesOrgId, bizId, agent }: ExpenseOrder) {
    const query = new URLSearchParams({
      orderType: 'expense',
      orderNo: expenseOrderNo,
      orgId: String(salesOrgId ?? ''),
      bizId: String(bizId ?? ''),
    });
    return open(`pages/newpaybill.html?${query}`, { orderType: 'expense', agent });
  }

  view() {
    return this.form ? this.formView(this.form) : this.documentView();
  }

  private formView(form: ExpenseForm) {
    return html`
      ${navbar({
        title: form.saved ? t('编辑费用单详情') : t('新增费用单'),
        right: html`<button class="navbar-link" @click=${this.save}>${t('保存')}</button>`,
      })}
      <div class="page-content">${form.view(this.isChecked)}</div>`;
  }

  private documentView() {
    // The edit button depends on isEditable, the action bar on expenseButtons(); the bar is left
    // out while no document is loaded and when the session is an agent order.
    const { document, isEditable } = this;
    return html`
      ${navbar({
        title: t('费用单详情'),
        right: when(isEditable, () => html`<button class="navbar-link" @click=${this.edit}>${t('编辑')}</button>`),
      })}
      <div class="page-content">${this.content((expense) => expenseView(expense, this.balance))}</div>
      ${when(document && !session.isAgentOrder, () => actionBar(expenseButtons(document!, reader()), this.run))}`;
  }
}
publish({ ExpenseOrderController });
