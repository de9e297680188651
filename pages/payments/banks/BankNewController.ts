import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { format, router } from '../../../app/router';
import type { Page } from '../../../app/Screen';
import { actsForCompany, isStaff, orderingFor, ownAgentId, ownUserId } from '../../../app/session';
import { settings } from '../../../app/settings';
import { leave } from '../../../app/views';
import type { BankAccount } from '../../../records/bankAccount';
import type { Numeric } from '../../../records/decimal';
import { chooseRegion } from '../../../services/pickers/corpPages/region/chooseRegion';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { RecordPost } from '../../../services/screens/RecordPost';
import { readNow } from '../../../services/screens/readNow';
import {
  bottomButton,
  choiceField,
  confirm,
  html,
  navbar,
  oneAtATime,
  shownField,
  showProblem,
  switchField,
  textField,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { enableAccount, fetchAccount } from './accountRequests';
import { problemOf } from './accountRules';
import { chooseBank, chooseBranch } from './chooseBank';

const t = texts('pages', 'bankNew');

const regionOf = ({ province = '', city = '', area = '' }: Partial<BankAccount>) => [province, city, area].join(' ');

/** An account while it is written. A branch can only be looked for once its bank and its region have been chosen. */
interface Draft extends Partial<BankAccount> {
  bankNo?: Numeric;
  regionCode?: Numeric;
}

/** Shows, corrects or adds a bank account of a customer. */
export class BankNewController extends LoadedScreen<Draft> {
  private readonly unsaved = new RecordPost<Draft>();
  /** The user has tried to save: what is missing shows. */
  private isChecked = false;

  override pageInit(page: Page) {
    const { id, agentId } = page.query;
    this.isChecked = false;
    this.unsaved.open([id, agentId]);
    super.pageInit(page);
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  protected read() {
    return this.unsaved.over(this.fetch());
  }

  private async fetch(): Promise<Draft | null | undefined> {
    const { id } = this.page.query;
    const account: Draft | null | undefined = id ? await fetchAccount(id) : {};
    return account && { ...account, region: account.region || regionOf(account).trim() };
  }

  private get mayEdit(): boolean {
    return isStaff() || (!option('AGENTMAINTAIN') && settings.runtime.env !== 'q9x');
  }

  private set(part: Draft) {
    Object.assign(this.data!, part);
    this.unsaved.typed(part);
    this.update();
  }

  private chooseBank = oneAtATime(async () => {
    const chosen = await chooseBank('outSysKey', this.data?.bankId);
    if (!chosen) return;
    const { bankNo, id } = chosen._data;
    this.set({ bankId: chosen.value, bankEntity: { name: chosen.name }, bankNo: bankNo || id });
  });

  private chooseRegion = oneAtATime(async () => {
    const region = await chooseRegion();
    if (!region) return;
    const [province, city, area] = region.names;
    const { country, code: regionCode } = region;
    this.set({ region: region.name.trim(), country, province, city, area, regionCode });
  });

  private chooseBranch = oneAtATime(async () => {
    const bankName = await chooseBranch(this.data?.bankNo, this.data?.regionCode);
    if (bankName) this.set({ bankName });
  });

  private get changed() {
    return { agentId: this.page.query.agentId, changed: true };
  }

  private save = oneAtATime(async () => {
    const { page, changed, data } = this;
    this.isChecked = true;
    this.update();
    const problem = problemOf(data!);
    if (problem) {
      showProblem(problem, page.container);
      return;
    }
    const saved = data!.id ? await readNow(this.read()) : data;
    if (!saved) return;
    const { bank, bankEntity, bankNo, regionCode, ...account } = saved;
    // For who acts for his company, the page's query or the account says whose it is.
    const own = actsForCompany() ? account : { agentId: ownAgentId(), userId: ownUserId() };
    const { agentId, userId } = page.query;
    const writing = {
      url: router.HTTP_AGENT_SAVEAGENTFINANCIAL,
      params: {
        ...account,
        isEnabled: account.isEnabled ?? true,
        bankEntity: { name: account.bankName },
        isDefault: !!account.isDefault,
        agentId: agentId || own.agentId,
        userId: userId || own.userId,
      },
      isNew: !account.id,
    };
    if (!(await this.unsaved.post(writing, page))) return;
    toast(t('保存银行信息成功'), 'success');
    await leave(page, changed);
  });

  private enable = oneAtATime(async () => {
    const { page, changed } = this;
    const { id, isEnabled } = this.data!;
    const account = await enableAccount(id!, page.query.agentId, !isEnabled);
    if (!account) return;
    toast(account.isEnabled ? t('启用成功') : t('停用成功'), 'success');
    await leave(page, changed);
  });

  private remove = oneAtATime(async () => {
    const { page } = this;
    if (!(await confirm(t('确定要删除该项吗？')))) return;
    const url = format(router.HTTP_AGENT_DELETEAGENTFINANCIAL, this.data!.id!);
    await this.unsaved.send({ url, params: { _method: 'DELETE' } }, t('删除银行信息成功！'), page);
  });

  private get title(): string {
    if (!this.mayEdit) return t('查看银行信息');
    return this.page.query.id ? t('修改银行信息') : t('新增银行信息');
  }

  view() {
    return html`
      ${navbar({ title: this.title, note: this.page.query.customerName ?? orderingFor() })}
      <div class="page-content">${this.content((account) => this.form(account))}</div>
      ${when(this.data && this.mayEdit, () => bottomButton(t('保存'), this.save))}`;
  }

  private form(account: Partial<BankAccount>) {
    const { mayEdit } = this;
    const row = (label: string, value = '', required = false) => ({
      label,
      value,
      required,
      isChecked: this.isChecked,
      readOnly: !mayEdit,
    });
    const isDefault = !!account.isDefault;
    const defaultLabel = t('默认银行信息');
    return html`
      <section class="card">
        ${choiceField({
          ...row(t('选择银行'), account.bankEntity?.name, true),
          placeholder: t('请选择银行'),
          choose: this.chooseBank,
        })}
        ${choiceField({
          ...row(t('所在地区'), account.region, !account.id),
          placeholder: t('请选择所在地区'),
          choose: this.chooseRegion,
        })}
        ${choiceField({
          ...row(t('开户支行'), account.bankName, true),
          placeholder: t('请选择开户支行'),
          choose: this.chooseBranch,
        })}
        ${textField({
          ...row(t('银行账号'), account.bankAccount, true),
          name: 'bankAccount',
          placeholder: t('请输入银行账号'),
          keyboard: 'integer',
          changed: (bankAccount) => this.set({ bankAccount }),
        })}
      </section>
      <section class="card">
        ${
          mayEdit
            ? switchField(defaultLabel, isDefault, (on) => this.set({ isDefault: on }))
            : shownField(defaultLabel, isDefault ? t('是') : t('否'))
        }
      </section>
      ${when(mayEdit && account.id, () => this.tools(account))}`;
  }

  private tools({ isEnabled }: Partial<BankAccount>) {
    return html`
      <div class="card">
        <button class="button soft wide" @click=${this.enable}>
          ${isEnabled ? t('停用银行信息') : t('启用银行信息')}
        </button>
      </div>
      <div class="card">
        <button class="button danger wide" @click=${this.remove}>${t('删除银行信息')}</button>
      </div>`;
  }
}
publish({ BankNewController });
