/*
 * Holds one customer record while it is shown and edited, and draws it as cards of labelled rows.
 * `company`, `defined` and `login` build `Row` objects from the current record; `view()` draws
 * them and `problem()` checks the same rows, so a row that isn't shown can't block a save. Edits
 * go through `set`, which lays them over `record` and reports them to the owner by `changed`. For
 * a save the owner calls `problem()`, `confirm()` and `result()` in that order; for a stored
 * customer the last is called on a fresh form that holds the same changes.
 */
import { isPhone } from '../../app/login/countries';
import { isMultilingual } from '../../app/multilingual';
import { option, options } from '../../app/options';
import { seesOrganisations } from '../../app/organisations';
import { maskField } from '../../app/reply';
import { session } from '../../app/session';
import { phoneRow } from '../../pages/account/contacts/links';
import { picturesToSave } from '../../records/companyPicture';
import type { CustomerRecord, CustomerUser } from '../../records/customerRecord';
import { qzFormatDate } from '../../records/date';
import type { Numeric } from '../../records/decimal';
import { type Field, isAsked, textOnForm } from '../../records/defines';
import { withChanges } from '../../records/withChanges';
import { addLicence, licencesCard } from '../../services/business/licences';
import { dialCode, phoneField } from '../../services/business/phoneField';
import { money } from '../../services/goods/productView';
import { chooseMasterData, type MasterData } from '../../services/pickers/corpPages/masterData';
import { chooseOption, chooseOptions } from '../../services/pickers/corpPages/options/chooseOption';
import { chooseRegion } from '../../services/pickers/corpPages/region/chooseRegion';
import { chooseSalesman } from '../../services/pickers/people/chooseSalesman';
import { definedField } from '../../services/pickers/useDefines/definedField';
import { askOutsidePage } from '../../services/pickers/useDefines/outsidePage';
import {
  choiceField,
  confirm,
  dateField,
  html,
  oneAtATime,
  shownField,
  switchField,
  type TemplateResult,
  textField,
  texts,
  when,
} from '../../services/ui';
import { type FormRecord, PARTS, toForm, toSave } from './customerRules';

const t = texts('corpPages', 'customerForm');

interface Row {
  label: string;
  value: string;
  required?: boolean;
  /** What else is wrong with it. */
  problem?: string;
  draw: (row: {
    label: string;
    value: string;
    required?: boolean;
    isChecked: boolean;
    /**
     * Tells of `problem` alone, once the user has tried to save; an empty required row is left to
     * the field to find from `required` and `isChecked`.
     */
    isWrong: boolean;
    readOnly: boolean;
  }) => TemplateResult;
}

/** Answers with what was chosen, as the record has it; nothing when the user left without a choice. */
type Asking = () => Promise<Partial<FormRecord> | undefined>;

type Typing = Omit<Parameters<typeof textField>[0], 'label' | 'value' | 'changed'>;

/**
 * The rows come from a function, so nothing of a hidden row is worked out.
 */
const rowsIf = (isShown: unknown, rows: () => Row[]): Row[] => (isShown ? rows() : []);

/**
 * Null and undefined become empty text, but 0 stays “0”; `typedIn` below drops the 0 as well.
 */
const textIn = (value: unknown): string => String(value ?? '');

/** A number that has never been typed is kept as 0. */
const typedIn = (value: unknown): string => String(value || '');

/** A row that is only read. */
const asShown: Row['draw'] = ({ label, value }) => shownField(label, value);

/**
 * Being empty comes before any other problem, and spaces count as empty. An optional row can still
 * have a `problem`.
 */
const problemOf = ({ label, value, required, problem }: Row): string | undefined =>
  required && !value.trim() ? t('{0}不能为空！', label) : problem;

/** Whether the user's business unit, or else the tenant, holds customers to a credit line. */
function showsCredit(): boolean {
  // The unit's own settings decide alone once they exist: if they lack CREDITWORTHREMIND the
  // answer is no, even where the tenant's option is on.
  const ofUnit = options.biz[session.context?.bizId ?? ''];
  return !!(ofUnit ? ofUnit.CREDITWORTHREMIND : option('CREDITWORTHREMIND'));
}

/** How a business unit's staff see what a customer is in the supplier's channel: "EDIT", "ONLYSHOW" or not at all. */
const channelMode = () =>
  [1, 3].includes(session.context?.userType ?? 0) ? 'NOTSHOW' : option('IDENTIFYAGENTPUBPROPERTYS');

/** What a supplier keeps about a customer: shown first, and changed when the user wants to. */
export class CustomerForm {
  record: FormRecord;
  /** An address that has been saved belongs to the customer. */
  private readonly hasEmail: boolean;
  private readonly hasCredit = showsCredit();
  /** A stored credit line that the user may not see isn't his to change. */
  private readonly isLineHidden: boolean;
  /** The user has tried to save: what is missing shows. */
  private isChecked = false;
  /** The way to pay that was just chosen; else it is told in two kinds. */
  private payWay?: string;

  constructor(
    private readonly stored: CustomerRecord,
    private readonly fields: Field[],
    /** What the user has changed already. */
    changes: Partial<FormRecord>,
    private readonly changed: (form: CustomerForm, changes: Partial<FormRecord>) => void,
  ) {
    // The stored record is brought into the form's shape first, then the kept changes go on top,
    // so a reopened form shows what was typed before.
    this.record = withChanges(toForm(stored, session.context?.alias, fields), changes, PARTS);
    // Taken from the stored record, not from `record`: otherwise the field would turn into plain
    // text as soon as the first letter of a new address was typed.
    this.hasEmail = !!stored.user?.email;
    const line = stored.cusCreLine ?? '';
    // Hidden means that masking gives back something other than the line itself. A new customer
    // has no id, so his line can be typed even by a user for whom amounts are masked.
    this.isLineHidden = !!stored.id && maskField('cusCreLine', line, session.hidePrice) !== line;
  }

  /** Why it can't be saved, if so. */
  problem(): string | undefined {
    this.isChecked = true;
    // Rows are checked in the order in which they stand on the screen, so the problem told is the
    // topmost one. `isChecked` is set first and stays set, so later drawings show the marks too.
    const rows = [...this.company(), ...this.defined(), ...this.login()];
    return rows.map(problemOf).find((problem) => problem);
  }

  /** Asks once more when the customer may order beyond his credit line. Answers whether to go on. */
  async confirm(): Promise<boolean> {
    // An option that isn't set still asks; just an explicit false, or credit control that is on,
    // skips the question.
    if (this.record.cusCreCtl || option('CREDITWORTHREMIND') === false) return true;
    return confirm(t('该客户确实不控制信用？'));
  }

  result(): CustomerRecord {
    const { user, businessLicences: licences } = this.record;
    const businessLicences = licences && picturesToSave(licences, this.stored.businessLicences);
    // The country that stands before the number counts, also where the record had none.
    const countryCode = dialCode(user);
    return toSave({ ...this.record, businessLicences, user: { ...user, countryCode } }, this.hasCredit);
  }

  /**
   * The owner gets the changes alone, not the whole record, so that they can be laid over a newer
   * stored record at the time of saving.
   */
  private set(changes: Partial<FormRecord>) {
    this.record = withChanges(this.record, changes, PARTS);
    this.changed(this, changes);
  }

  /**
   * This setter and the two after it hand over just the inner fields that changed, such as `{
   * zipCode }`; keeping the others is left to `withChanges` with `PARTS`.
   */
  private setAddress = (address: FormRecord['address']) => this.set({ address });

  private setUser = (user: CustomerUser) => this.set({ user });

  private setDefined = (agentDefine: Record<string, string>) => this.set({ agentDefine });

  private readonly choose = oneAtATime(async (ask: Asking) => {
    const chosen = await ask();
    if (chosen) this.set(chosen);
  });

  private readonly addLicence = oneAtATime(async () => {
    const licence = await addLicence();
    if (licence) this.set({ businessLicences: [...(this.record.businessLicences ?? []), licence] });
  });

  view(isEditing: boolean): TemplateResult {
    const { isChecked } = this;
    const section = (title: string, rows: Row[]) => html`
      <section class="card">
        <h2 class="card-title">${title}</h2>
        ${rows.map((row) => row.draw({ ...row, readOnly: !isEditing, isChecked, isWrong: isChecked && !!row.problem }))}
      </section>`;
    const defined = this.defined();
    return html`
      ${section(t('客户信息'), this.company())}
      ${licencesCard(
        this.record.businessLicences ?? [],
        isEditing ? { add: this.addLicence, changed: (businessLicences) => this.set({ businessLicences }) } : undefined,
      )}
      ${when(defined.length > 0, () => section(t('自定义项'), defined))} ${section(t('账号信息'), this.login())}`;
  }

  private typed(label: string, value: string, changed: (text: string) => void, typing: Typing): Row {
    return { label, value, required: typing.required, draw: (row) => textField({ ...typing, ...row, changed }) };
  }

  /** A row whose value the user chooses on another page. */
  private chosen(label: string, value: string, ask: Asking, required = false): Row {
    // `ask` runs when the field is tapped; its answer goes to `set` through `choose`, and
    // undefined leaves the record alone.
    return { label, value, required, draw: (row) => choiceField({ ...row, choose: () => void this.choose(ask) }) };
  }

  private shown = (label: string, value: unknown): Row => ({ label, value: textIn(value), draw: asShown });

  private company(): Row[] {
    const { record } = this;
    const { address } = record;
    const text = (
      name: 'code' | 'name' | 'outSysKey' | 'erpCodeInBiz' | 'taxNo' | 'privateUserSize',
      label: string,
      typing?: Typing,
    ) => this.typed(label, textIn(record[name]), (typed) => this.set({ [name]: typed }), { name, ...typing });
    // Rows left out here aren't checked either: where the user sees no organisations, none is
    // demanded of him.
    return [
      text('code', t('客户编码'), { required: true, keyboard: 'code' }),
      text('name', t('客户名称'), { required: true, long: true }),
      text('outSysKey', t('ERP编码'), { keyboard: 'code' }),
      ...rowsIf(session.context?.isBiz, () => [text('erpCodeInBiz', t('商家ERP编码'), { keyboard: 'code' })]),
      ...rowsIf(this.hasCredit, () => this.credit()),
      ...rowsIf(seesOrganisations(), () => [this.organisation()]),
      ...rowsIf(option('OPENSTOCK'), () => [this.warehouses()]),
      ...this.channel(),
      this.entry('agentCategory', t('客户分类')),
      this.entry('agentArea', t('客户区域')),
      this.entry('agentLevel', t('客户级别')),
      this.entry('agentIndustry', t('客户行业')),
      this.salesman(),
      this.entry('settlementWay', t('结算方式')),
      this.payment(),
      this.entry('shippingChoice', t('发运方式')),
      text('taxNo', t('税号'), { keyboard: 'code', placeholder: t('请输入税号') }),
      this.region(),
      this.typed(t('详细地址'), textIn(address.address), (typed) => this.setAddress({ address: typed }), {
        name: 'address',
        placeholder: t('请输入详细地址'),
        long: true,
      }),
      this.typed(t('邮编'), typedIn(address.zipCode), (zipCode) => this.setAddress({ zipCode }), {
        name: 'zipCode',
        keyboard: 'integer',
        maxLength: 6,
      }),
      text('privateUserSize', t('子账户数'), { keyboard: 'integer' }),
      ...rowsIf(record.customerResourceType, () => [this.shown(t('客户来源'), record.customerResourceTypeName)]),
    ];
  }

  private credit(): Row[] {
    // The balance gets a row when it is a number other than 0: -50 shows, while 0, a missing value
    // or text that isn't a number doesn't.
    const { cusCreLine, cusCreCtl, creditValue } = this.record;
    const masked = (name: string, amount: Numeric = '') => maskField(name, amount, session.hidePrice);
    const line = textIn(cusCreLine);
    const isOn = !!cusCreCtl;
    return [
      {
        label: t('信用额度'),
        value: line,
        // A hidden line stays text while the rest is edited, so its masked form can't end up in
        // the record as the line.
        draw: (row) =>
          row.readOnly || this.isLineHidden
            ? shownField(row.label, money(masked('cusCreLine', line)))
            : textField({
                ...row,
                name: 'cusCreLine',
                keyboard: 'integer',
                changed: (typed) => this.set({ cusCreLine: typed }),
              }),
      },
      {
        label: t('信用控制'),
        value: isOn ? t('是') : t('否'),
        draw: (row) =>
          row.readOnly ? asShown(row) : switchField(row.label, isOn, (on) => this.set({ cusCreCtl: on })),
      },
      ...rowsIf(Number(creditValue), () => [this.shown(t('信用余额'), money(masked('creditValue', creditValue)))]),
    ];
  }

  private organisation(): Row {
    const { orgId, orgName } = this.record;
    const ask = async () => {
      const chosen = await chooseOption('saleOrgs', { current: orgId });
      if (!chosen) return undefined;
      // Each organisation has warehouses of its own.
      const isOther = Number(chosen.id) !== Number(orgId);
      // Choosing 110 again when it is 110 keeps the warehouses; choosing 120 empties both lists,
      // so the required warehouse row has to be filled anew. Both ids go through `Number`, so
      // “110” and 110 count as the same.
      const stocks = isOther && option('OPENSTOCK') ? { stocks: [], stockIds: [] } : {};
      return { orgId: Number(chosen.id), orgName: chosen.text, ...stocks };
    };
    // Without an id the value is empty and fails the check; an id whose name is missing shows as
    // the id itself.
    return this.chosen(t('默认交易组织'), orgId ? textIn(orgName) || String(orgId) : '', ask, true);
  }

  private warehouses(): Row {
    const { stocks, stockIds, orgId, orgName } = this.record;
    // Takes one id, a list or nothing: 5 becomes [5], [5, 6] stays so and a missing value becomes
    // [].
    const ids = [stockIds ?? []].flat();
    const ask = async () => {
      const answer = await chooseOptions('stocks', {
        current: ids.join(','),
        // The list lacks those that are closed, and those that he may not see.
        names: Object.fromEntries((stocks ?? []).map(({ id, name }, index) => [id ?? ids[index], name])),
        params: { saleOrgId: orgId },
      });
      if (!answer) return undefined;
      // Ids become numbers. The organisation goes along with them because the changes may be laid
      // over a stored record that has got another one since.
      const picked = answer.data.map(({ id, text }) => ({ id: Number(id), name: text }));
      // They are this organisation's.
      return { orgId, orgName, stocks: picked, stockIds: picked.map(({ id }) => id) };
    };
    // The ids stand in where the record has no `stocks`; an empty `stocks` counts as nothing
    // chosen, even if ids are there.
    const names = stocks?.map(({ name }) => name) ?? ids;
    const row = this.chosen(t('仓库'), names.join(','), ask, true);
    // Wraps the drawing to change the separator: “;” while reading, “,” while editing. The check
    // sees the version with commas.
    return { ...row, draw: (shown) => row.draw({ ...shown, value: names.join(shown.readOnly ? ';' : ',') }) };
  }

  private channel(): Row[] {
    const mode = channelMode();
    // Any other mode gives no rows, so the two required ones can't stop a save that the user
    // couldn't put right.
    if (mode !== 'EDIT' && mode !== 'ONLYSHOW') return [];
    const isEdited = mode === 'EDIT';
    const rows = [
      { ...this.entry('channelAgentCategory', t('渠道客户分类')), required: isEdited },
      { ...this.entry('channelAgentArea', t('渠道客户区域')), required: isEdited },
      this.entry('channelAgentIndustry', t('渠道客户行业')),
      this.entry('channelAgentLevel', t('渠道客户级别')),
    ];
    return isEdited ? rows : rows.map((row) => ({ ...row, draw: asShown }));
  }

  private entry(name: MasterData, label: string): Row {
    const { record } = this;
    const id = record[`${name}Id`];
    return this.chosen(label, textIn(record[name]?.name ?? id), async () => {
      const chosen = await chooseMasterData(name, id);
      // An answer without an id clears the choice: the entry becomes null along with it. Leaving
      // without an answer changes nothing.
      return chosen && { [`${name}Id`]: chosen.id, [name]: chosen.id ? chosen : null };
    });
  }

  private salesman(): Row {
    const { corprationContact: present, corprationContactsId } = this.record;
    // Missing parts leave no separators: name and mobile give “name;mobile”, a mobile alone just
    // itself, and an email goes on a line of its own.
    const person = [present?.fullName, present?.mobile].filter(Boolean).join(';');
    return this.chosen(t('专管业务员'), [person, present?.email].filter(Boolean).join('\n'), async () => {
      const chosen = await chooseSalesman(corprationContactsId);
      return chosen && { corprationContactsId: chosen.id, corprationContact: chosen };
    });
  }

  private payment(): Row {
    // A text chosen in this form wins; from the record only FIRSTPAY is told by name, and any
    // other code reads 其他.
    const way = this.payWay ?? (this.record.payway === 'FIRSTPAY' ? t('款到发货') : t('其他'));
    return this.chosen(t('支付方式'), way, async () => {
      const chosen = await chooseOption('payway');
      // Kept before `choose` calls `set`, so the redrawing that follows already shows the new
      // text. It lives in this form object alone and is gone with it.
      if (chosen) this.payWay = chosen.text;
      return chosen && { payway: chosen.code };
    });
  }

  private region(): Row {
    const { address } = this.record;
    const place = [address.province, address.city, address.area].filter(Boolean).join(' ');
    return this.chosen(t('所在地区'), place, async () => {
      const chosen = await chooseRegion();
      if (!chosen) return undefined;
      const [province, city, area] = chosen.names;
      const country = isMultilingual() ? '' : (chosen.country ?? '中国');
      return { address: { country, province, city, area } };
    });
  }

  private defined(): Row[] {
    const { agentDefine } = this.record;
    return this.fields.map((field) => {
      const value = field.isOperable ? textIn(agentDefine[field.name]) : textOnForm(field, agentDefine);
      return {
        label: field.showCaption,
        value,
        required: isAsked(field),
        draw: ({ isChecked, readOnly }) =>
          definedField(field, {
            value,
            isChecked,
            readOnly,
            changed: (text) => this.setDefined({ [field.name]: text }),
            openOutside: () => void this.askOutside(field),
          }),
      };
    });
  }

  /** A page of the tenant's own works on the record, and answers with the values that it has found. */
  private readonly askOutside = oneAtATime(async ({ name, outerDataUrl, showCaption }: Field) => {
    if (!outerDataUrl) return;
    // The outside page gets a copy, so it can't change `record` without going through `set`.
    const data = { data: structuredClone(this.record) };
    const answer = await askOutsidePage({ url: outerDataUrl, title: showCaption, data });
    // Only the value of the field that opened the page is taken; others in the answer are ignored,
    // and without one nothing changes.
    const value = (answer as Partial<CustomerRecord> | undefined)?.agentDefine?.[name];
    if (value !== undefined) this.setDefined({ [name]: String(value) });
  });

  private login(): Row[] {
    const { user, invalidDate } = this.record;
    const { alias, countryCode } = user;
    const mobile = textIn(user.mobile);
    // An empty number isn't called wrong, as `required` already reports it. The country code comes
    // from `dialCode`, as in `result()`, so the number is checked against the code that is saved
    // with it.
    const isWrong = !!mobile.trim() && !isPhone(mobile, dialCode(user));
    return [
      {
        label: t('登录账号'),
        value: textIn(user.userName),
        required: true,
        // The alias is put behind the name just for showing; `value` holds the bare name, which is
        // what the check sees. An empty name is shown without a lone “@”.
        draw: (row) =>
          row.readOnly
            ? shownField(row.label, row.value && `${row.value}@${alias}`)
            : textField({
                ...row,
                name: 'userName',
                placeholder: t('请输入登录账号'),
                keyboard: 'email',
                beside: html`<span class="login-alias">@${alias}</span>`,
                changed: (userName) => this.setUser({ userName }),
              }),
      },
      this.typed(t('姓名'), textIn(user.fullName), (fullName) => this.setUser({ fullName }), {
        name: 'fullName',
        required: true,
        placeholder: t('请输入姓名'),
      }),
      {
        label: t('手机'),
        value: mobile,
        required: true,
        problem: isWrong ? t('手机请输入正确的电话号码') : undefined,
        draw: (row) =>
          row.readOnly
            ? phoneRow(row.label, { countryCode, mobile })
            : phoneField({
                ...row,
                name: 'mobile',
                mobile,
                countryCode,
                placeholder: t('请输入手机号码'),
                changed: (phone) => this.setUser(phone),
              }),
      },
      this.hasEmail
        ? this.shown(t('邮箱'), user.email)
        : this.typed(t('邮箱'), textIn(user.email), (email) => this.setUser({ email }), {
            name: 'email',
            keyboard: 'email',
            placeholder: t('请输入邮箱'),
          }),
      this.typed(t('QQ'), typedIn(user.qq), (qq) => this.setUser({ qq }), {
        name: 'qq',
        keyboard: 'integer',
        placeholder: t('请输入QQ号码'),
      }),
      {
        label: t('失效日期'),
        value: qzFormatDate(invalidDate, 'yyyy-MM-dd') ?? '',
        // `readOnly` comes in with `row`, so one field serves both reading and editing.
        draw: (row) => dateField({ ...row, name: 'invalidDate', changed: (day) => this.set({ invalidDate: day }) }),
      },
    ];
  }
}
