/*
 * Shows, adds, changes and deletes a unit of measure by filling in the hooks of RecordEditor. The
 * unit is fetched along with the names of the roundings, the fields and the picker write into one
 * draft through set, problem checks that draft, and saving turns it into the request.
 */
import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { session } from '../../app/session';
import type { Numeric } from '../../records/decimal';
import { regs } from '../../records/patterns';
import { getByteLength } from '../../records/textWidth';
import type { KeptUnit } from '../../records/unit';
import { chooseOption } from '../../services/pickers/corpPages/options/chooseOption';
import { RecordEditor } from '../../services/screens/RecordEditor';
import { choiceField, html, oneAtATime, shownField, textField, texts } from '../../services/ui';

const t = texts('corpPages', 'adUnits');

/** Half-width characters. */
const MAX_NAME = 8;

/**
 * The field for the precision hands back text, so the draft holds it as Numeric. unitRoundTypeStr
 * is the name to show and is not sent.
 */
interface Draft extends Partial<Omit<KeptUnit, 'unitPrecision' | 'unitRoundType'>> {
  unitPrecision?: Numeric;
  unitRoundType?: Numeric;
  unitRoundTypeStr?: string;
}

/** A unit in which products are counted: to look at, to change, or a new one. */
export class AdUnitsController extends RecordEditor<Draft> {
  protected words() {
    // The word for deleting depends on the loaded unit: without isShowDel, or before there are
    // data, it is undefined.
    return {
      add: t('新增计量单位'),
      edit: t('编辑计量单位'),
      show: t('计量单位详情'),
      save: t('保存'),
      saved: t('保存成功'),
      remove: this.data?.isShowDel ? t('删除计量单位') : undefined,
    };
  }

  /**
   * False in the product centre's environment. A session without a context counts as outside it.
   */
  protected override get mayChange() {
    return !session.context?.isProductCenterEnv;
  }

  protected begin(): Draft {
    return {};
  }

  /**
   * Gives undefined if either request brings no reply, null if the reply holds no unit, and
   * otherwise the unit with the name of its rounding.
   */
  protected async fetch() {
    const { id } = this.page.query;
    // Both requests run at the same time. The unit carries its rounding as a number only, so the
    // name has to come from the second reply.
    const [unit, roundings] = await Promise.all([
      rest.getJSON<KeptUnit | null>({
        url: router.HTTP_PRODUCT_GETUNIT,
        params: { id },
        isAwaited: true,
        error: this.refused,
      }),
      rest.getJSON<{ val: number; name: string }[] | null>({ url: router.HTTP_AGENT_GETROUNDTYPE, isAwaited: true }),
    ]);
    if (!unit || !roundings) return undefined;
    const { data } = unit;
    if (!data) return null;
    // If no rounding matches, the name stays undefined and the unit is still returned.
    const rounding = roundings.data?.find(({ val }) => val === data.unitRoundType);
    return { ...data, unitRoundTypeStr: rounding?.name };
  }

  private readonly chooseRounding = oneAtATime(async () => {
    const chosen = await chooseOption('productUnitRoundType', { current: this.data?.unitRoundType });
    // Number and name are set together, because the form shows the one and saving sends the other.
    if (chosen) this.set({ unitRoundType: chosen.id, unitRoundTypeStr: chosen.text });
  });

  protected problem({ name = '', unitPrecision = '' }: Draft) {
    if (!name.trim()) return t('名称不能为空');
    // Measured on the trimmed name, which is also what saving sends.
    if (getByteLength(name.trim()) > MAX_NAME) return t('名称中文不能超过4位，英文不能超过8位');
    // The precision may be left empty. Otherwise it is made text first, since a loaded one can be
    // a number.
    return unitPrecision === '' || regs.signlessInt.test(String(unitPrecision)) ? undefined : t('精度为整数');
  }

  protected saving({ id, name, code, outSysKey, unitPrecision, unitRoundType }: Draft) {
    // Null and undefined become empty text, and what is empty is dropped. A precision of 0 stays,
    // because the filter sees the text "0", which is truthy. Within this method the name texts
    // hides the imported function.
    const texts = Object.entries({ name, code, outSysKey, unitPrecision, unitRoundType })
      .map(([field, value]) => [field, String(value ?? '').trim()])
      .filter(([, text]) => text);
    // The id stays apart from the texts and so keeps its type. A new unit has none.
    return { url: router.HTTP_PRODUCT_SAVEUNIT, params: { unit: { id, ...Object.fromEntries(texts) } } };
  }

  protected override deleting({ id }: Draft) {
    return { url: router.HTTP_PRODUCT_DELUNIT, params: { id } };
  }

  protected override shown({ name, code, outSysKey, unitPrecision, unitRoundTypeStr }: Draft) {
    return html`
      <section class="card">
        ${shownField(t('名称'), name)} ${shownField(t('编码'), code)} ${shownField(t('ERP编码'), outSysKey)}
        ${shownField(t('精确度'), unitPrecision)} ${shownField(t('舍入方式'), unitRoundTypeStr)}
      </section>`;
  }

  protected form({ name = '', code = '', outSysKey = '', unitPrecision = '', unitRoundTypeStr = '' }: Draft) {
    return html`
      <section class="card">
        ${textField({
          ...this.required,
          label: t('名称'),
          value: name,
          placeholder: t('中文不能超过4位，英文不能超过8位'),
          long: true,
          changed: (text) => this.set({ name: text }),
        })}
        ${textField({ label: t('编码'), value: code, keyboard: 'code', changed: (text) => this.set({ code: text }) })}
        ${textField({
          label: t('ERP编码'),
          value: outSysKey,
          keyboard: 'code',
          changed: (text) => this.set({ outSysKey: text }),
        })}
        ${textField({
          label: t('精确度'),
          value: String(unitPrecision),
          keyboard: 'integer',
          changed: (text) => this.set({ unitPrecision: text }),
        })}
        ${choiceField({ label: t('舍入方式'), value: unitRoundTypeStr, choose: this.chooseRounding })}
      </section>`;
  }
}
publish({ AdUnitsController });
