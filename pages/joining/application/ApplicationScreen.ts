/*
 * Builds the rows of a company's application and keeps them in step with one shared form. Each row
 * reads its value from `form`, and a change is written there first and then reported through
 * `changed`, which redraws. What the supplier asks, his own fields and the lists to choose from,
 * comes from the loaded `data`, so the rows that use it can be drawn only after loading.
 * Subclasses supply the form, arrange the rows and pass their first problem to `mayGo` before
 * sending.
 */
import { missingOnForm, textOnForm } from '../../../records/defines';
import { phoneField } from '../../../services/business/phoneField';
import { chooseRegion } from '../../../services/pickers/corpPages/region/chooseRegion';
import { definedField } from '../../../services/pickers/useDefines/definedField';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import {
  choiceField,
  chooseFromWheel,
  dateField,
  html,
  showProblem,
  type TemplateResult,
  textField,
  texts,
} from '../../../services/ui';
import { type Entries, type JoinField, type JoinForm, type Problem, plainTitle } from './joinForm';
import type { Questions } from './joinRequests';

const t = texts('pages', 'applicationScreen');

type Row = Partial<Parameters<typeof textField>[0]>;

/** A form about a company that wants to buy from a supplier. It waits for what he asks. */
export abstract class ApplicationScreen<Asked extends Questions = Questions> extends LoadedScreen<Asked> {
  /**
   * The single store of what was typed: rows hold no copies, so whatever is put here shows with
   * the next redraw.
   */
  protected abstract readonly form: JoinForm;
  /** The user has tried to send the form: what is missing shows. */
  protected isChecked = false;
  /** The row whose text was wrong then. */
  private wrong?: JoinField;
  protected readOnly = false;
  /** It has been filled in by somebody else. */
  protected readonly isReview: boolean = false;

  /** Called with every change, which stands in the form already. */
  protected changed(_entries: Entries) {
    // An override has to see to the redraw itself or call this one, as nothing else here does it
    // after a change.
    this.update();
  }

  /**
   * The values are merged before `changed` runs, because the redraw reads them from the form.
   */
  protected set(values: Entries['values']) {
    Object.assign(this.form.values, values);
    this.changed({ values });
  }

  protected get lacksDefined(): boolean {
    return missingOnForm(this.data!.fields, this.form.defines).length > 0;
  }

  /** Says what keeps the form from being sent, and leads the user there. Answers whether it may go. */
  protected mayGo(problem: Problem | undefined): boolean {
    // Stays set even when nothing is wrong. A problem without a field marks no single row, and a
    // later check without a problem clears the earlier mark.
    this.isChecked = true;
    this.wrong = problem?.field;
    this.update();
    if (!problem) return true;
    showProblem(problem.text, this.page.container);
    return false;
  }

  /**
   * What every kind of row has in common. `isWrong` stays with the row while its text is
   * corrected, until the form is checked again or `isChecked` is reset.
   */
  protected row(name: JoinField, label: string, required?: boolean) {
    const value = this.form.values[name];
    const { readOnly, isChecked, wrong } = this;
    return { name, label, value, required, readOnly, isChecked, isWrong: isChecked && name === wrong };
  }

  /**
   * Options in `rest` win over those of the row, but `changed` comes last, so that no caller can
   * cut the tie to the form.
   */
  protected text(name: JoinField, label: string, { required, ...rest }: Row = {}): TemplateResult {
    return textField({ ...this.row(name, label, required), ...rest, changed: (text) => this.set({ [name]: text }) });
  }

  /**
   * The form keeps an option's `name`, while the user sees its `title`.
   */
  protected choice(name: JoinField, label: string, type: string): TemplateResult {
    const options = this.data!.options[type] ?? [];
    const row = this.row(name, label);
    // A value that is not among the options is shown as it stands, as happens when the list for
    // this type is absent.
    const titleOf = (value: string) => plainTitle(options.find((option) => option.name === value)?.title ?? value);
    const choose = async () => {
      const items = options.map(({ name: value, title: text }) => ({ value, text }));
      const chosen = await chooseFromWheel({ title: label, items, value: row.value });
      // Only `undefined` means that nothing was picked; an empty value would be taken as a choice.
      if (chosen !== undefined) this.set({ [name]: chosen });
    };
    // The title replaces the value for display only: the wheel above still gets the stored one
    // from `row`.
    return choiceField({ ...row, value: titleOf(row.value), choose });
  }

  protected founding = (): TemplateResult =>
    dateField({ ...this.row('buildDate', t('成立时间')), changed: (buildDate) => this.set({ buildDate }) });

  /** Answers whether the user has chosen one. */
  protected async chooseRegion(): Promise<boolean> {
    // Taken before the wait, so the region goes into the form it was chosen for, even if the
    // screen has another one by then.
    const { form } = this;
    const region = await chooseRegion();
    if (!region) return false;
    // `RegisterAddress` with a capital is the name of the region; `registerAddress` is the
    // detailed address in a row of its own. Mixing them up overwrites one with the other.
    const values = { RegisterAddress: region.name };
    form.region = region;
    Object.assign(form.values, values);
    // Reported once with both parts, instead of through `set`, which knows only values.
    this.changed({ region, values });
    return true;
  }

  protected region(required?: boolean): TemplateResult {
    return choiceField({
      ...this.row('RegisterAddress', t('注册地区'), required),
      choose: () => void this.chooseRegion(),
    });
  }

  /**
   * Meant to be called twice, with `true` beside the required rows and with `false` beside the
   * optional ones.
   */
  protected definedRows(areRequired: boolean): TemplateResult[] {
    const { readOnly, isChecked } = this;
    const { fields } = this.data!;
    const { defines } = this.form;
    return fields
      .filter(({ isRequired }) => isRequired === areRequired)
      .map((field) =>
        definedField(field, {
          value: textOnForm(field, defines),
          isChecked,
          readOnly,
          opensFile: this.isReview,
          changed: (value) => {
            // Kept under `fieldName`, apart from the form's fixed values, and reported alone
            // rather than with all the other defined fields.
            defines[field.fieldName] = value;
            this.changed({ defines: { [field.fieldName]: value } });
          },
        }),
      );
  }

  /** Whom the supplier talks to. */
  protected contactRows(): TemplateResult {
    // The phone row covers two values, number and country code. It reports a set of form values,
    // which goes to `set` as it is.
    const { mobile, countryCode } = this.form.values;
    return html`
      ${this.text('corpName', t('企业名称'), { required: true, placeholder: t('请输入企业名称'), long: true })}
      ${this.text('contact', t('联系人'), { required: true, placeholder: t('请输入联系人') })}
      ${phoneField({
        ...this.row('mobile', t('手机号码'), true),
        placeholder: t('请输入手机号码'),
        mobile,
        countryCode,
        changed: (phone) => this.set(phone),
      })}`;
  }

  /**
   * The capital is asked for in units of 10,000, so its six decimals reach down to 0.01: 0.000001
   * × 10,000.
   */
  protected companyRows(): TemplateResult {
    return html`
      ${this.text('legalRepresent', t('法人代表'))} ${this.text('contactPosition', t('联系人职务'))}
      ${this.text('contactEmail', t('联系人邮箱'), { keyboard: 'email' })}
      ${this.choice('corpType', t('企业类型'), 'CorpType')} ${this.text('creditCode', t('统一社会信用代码'), { keyboard: 'code' })}
      ${this.text('taxNo', t('税号'), { keyboard: 'code' })} ${this.founding()}
      ${this.text('registerFund', t('注册资本'), { placeholder: t('请输入(万)'), keyboard: 'decimal', decimals: 6 })}
      ${this.region()}
      ${this.text('registerAddress', t('详细地址'), { placeholder: t('街道/小区/房间号'), long: true })}
      ${this.text('staffCount', t('员工人数'), { keyboard: 'integer', maxLength: 8 })}
      ${this.choice('businessType', t('经营模式'), 'BusinessType')}
      ${this.choice('turnover', t('年营业额'), 'TurnoverType')} ${this.text('businessScope', t('经营范围'), { long: true })}`;
  }
}
