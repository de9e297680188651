/*
 * Adds or edits a warehouse with its codes, organisation, keeper and address. Text fields and
 * pickers write into one draft through set, problem checks it, and saving reshapes it for the
 * server. Some choices bear on others: another organisation drops the department, and a keeper
 * brings his own mobile number and email address.
 */
import { seesOrganisations } from '../../app/organisations';
import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { session } from '../../app/session';
import { settings } from '../../app/settings';
import { orgFunction } from '../../records/organisation';
import type { Warehouse, WrittenWarehouse } from '../../records/warehouse';
import { chooseRegion } from '../../services/pickers/corpPages/region/chooseRegion';
import { chooseSalesman } from '../../services/pickers/people/chooseSalesman';
import { chooseEntry } from '../../services/pickers/smartSelect/chooseEntry';
import { RecordEditor } from '../../services/screens/RecordEditor';
import { choiceField, html, oneAtATime, textField, texts, toast, when } from '../../services/ui';

const t = texts('corpPages', 'stockManage');

type Draft = Partial<Warehouse>;

/** What is typed, not chosen. */
type TextName =
  | 'cCode'
  | 'cName'
  | 'cOutSysKey'
  | 'cOrgan'
  | 'cMobilePhone'
  | 'cTelephone'
  | 'cEmail'
  | 'addressDetail'
  | 'iLongitude'
  | 'iLatitude'
  | 'cRemark';

/** A warehouse of the supplier. */
export class StockManageController extends RecordEditor<Draft> {
  protected override readonly problemKind = 'tips';

  /**
   * There are no words for deleting here, as that is done from the list of warehouses.
   */
  protected words() {
    return { add: t('新增仓库'), edit: t('编辑仓库'), save: t('确定'), saved: t('保存成功！') };
  }

  protected begin(): Draft {
    return {};
  }

  protected async fetch() {
    const { id } = this.page.query;
    const url = router.HTTP_AGENT_GETSTOCK;
    const reply = await rest.getJSON<Warehouse | null>({ url, params: { id }, isAwaited: true, error: this.refused });
    // A missing reply is passed on as it came. One that holds no warehouse becomes null, never
    // undefined.
    return reply && (reply.data ?? null);
  }

  private readonly chooseOrganisation = oneAtATime(async () => {
    const { stockOrgId } = this.data!;
    const chosen = await chooseEntry({
      pageTitle: t('选择库存组织'),
      serverUrl: format(router.HTTP_ORGINAZATION_GETORGINAZATION, orgFunction.stock),
      fieldName: 'name',
      selectValue: stockOrgId,
    });
    // The picker's value is made a number before it is compared. With organisation 7 in the draft,
    // choosing "7" again ends here, and the department is kept.
    if (!chosen || Number(chosen.value) === stockOrgId) return;
    // Its departments are others.
    const department = { departmentId: undefined, departmentName: undefined };
    // Everything goes into one call, so that the new organisation never stands beside a department
    // of the former one.
    this.set({ stockOrgId: Number(chosen.value), stockOrgName: chosen.name, ...department });
  });

  private readonly chooseDepartment = oneAtATime(async () => {
    // Read once, before the picker opens. The same organisation is written back with the
    // department below, so the two match whatever has become of the draft in the meantime.
    const { stockOrgId, stockOrgName, departmentId } = this.data!;
    // The organisation's id is part of the address that the departments are fetched from, so
    // without one there is nothing to choose from.
    if (!stockOrgId) {
      toast(t('请选择库存组织！'), 'tips');
      return;
    }
    const chosen = await chooseEntry({
      pageTitle: t('选择管理部门'),
      serverUrl: format(router.HTTP_ORGINAZATION_GETDEPARTMENTLIST, stockOrgId),
      fieldName: 'name',
      selectValue: departmentId,
    });
    if (!chosen) return;
    // It is this organisation's.
    this.set({ stockOrgId, stockOrgName, departmentId: Number(chosen.value), departmentName: chosen.name });
  });

  private readonly chooseKeeper = oneAtATime(async () => {
    const chosen = await chooseSalesman(this.data!.iCorprationContactsId);
    if (!chosen) return;
    const { id, fullName, email, mobile } = chosen;
    // What was typed as email address and mobile number gives way to the keeper's. Both remain
    // text fields and can be changed afterwards; cTelephone is left alone.
    this.set({ iCorprationContactsId: id, cContactName: fullName, cEmail: email, cMobilePhone: mobile });
  });

  private readonly chooseRegion = oneAtATime(async () => {
    // A picker closed without a choice gives no names, so cProvince is undefined and the draft
    // stays as it is. Otherwise all three are set at once, and a county that is missing is set to
    // undefined rather than kept from the region before.
    const [cProvince, cCity, cArea] = (await chooseRegion())?.names ?? [];
    if (cProvince) this.set({ cProvince, cCity, cArea });
  });

  protected problem({ stockOrgId, cCode, cName }: Draft) {
    // Asked for only where the form shows the field, since nobody else could fill it in.
    if (seesOrganisations() && !stockOrgId) return t('请选择库存组织！');
    if (!cCode?.trim()) return t('请输入仓库编码！');
    return cName?.trim() ? undefined : t('请输入仓库名称！');
  }

  /** What is empty is left out. Some cities have no counties. */
  protected saving({ cProvince, cCity, cArea, bUsed, cERPCode, ...warehouse }: Draft) {
    // It is sent only as part of oAddress, and is an empty string where several languages are in
    // use.
    const country = settings.runtime.isOpenMultilingual ? '' : '中国';
    // bUsed and cERPCode were split off in the parameters and are not among these entries. The
    // filter drops empty strings only, so 0 and null stay.
    const filled = Object.entries(warehouse).filter(([, value]) => value !== '');
    // Spreading false or undefined adds nothing. So bizId goes along only for those who see
    // organisations, and oAddress only once there is a province.
    const data: Partial<WrittenWarehouse> = {
      ...Object.fromEntries(filled),
      ...(seesOrganisations() && { bizId: session.context?.bizId }),
      ...(cProvince && { oAddress: { country, province: cProvince, city: cCity, area: cArea } }),
    };
    return { url: router.HTTP_AGENT_SAVESTOCK, params: { data } };
  }

  protected form(warehouse: Draft) {
    const { stockOrgName = '', departmentName = '', cContactName = '', cProvince, cCity, cArea } = warehouse;
    // Ties a text field to one key of the draft: typing writes back under the name that the value
    // was read from. TextName keeps out what has to be chosen, such as the organisation, whose id
    // and name must change together.
    const field = (name: TextName, label: string) => ({
      name,
      label,
      value: warehouse[name] ?? '',
      changed: (text: string) => this.set({ [name]: text }),
    });
    const organisation = () => html`
      ${choiceField({
        ...this.required,
        label: t('库存组织'),
        value: stockOrgName,
        choose: this.chooseOrganisation,
      })}
      ${choiceField({ label: t('所属部门'), value: departmentName, choose: this.chooseDepartment })}`;
    return html`
      <section class="card">
        ${when(seesOrganisations(), organisation)}
        ${textField({ ...field('cCode', t('仓库编码')), ...this.required, keyboard: 'code' })}
        ${textField({ ...field('cName', t('仓库名称')), ...this.required, long: true })}
        ${textField({ ...field('cOutSysKey', t('仓库ERP编码')), keyboard: 'code' })}
        ${textField({ ...field('cOrgan', t('所属机构')), long: true })}
      </section>
      <section class="card">
        ${choiceField({ label: t('负责人'), value: cContactName, choose: this.chooseKeeper })}
        ${textField({ ...field('cMobilePhone', t('手机号码')), keyboard: 'tel' })}
        ${textField({ ...field('cTelephone', t('仓库电话')), keyboard: 'tel' })}
        ${textField({ ...field('cEmail', t('电子邮箱')), keyboard: 'email' })}
      </section>
      <section class="card">
        ${choiceField({
          label: t('所在地区'),
          value: [cProvince, cCity, cArea].filter(Boolean).join(' '),
          choose: this.chooseRegion,
        })}
        ${textField({ ...field('addressDetail', t('详细地址')), long: true })}
        ${textField({ ...field('iLongitude', t('经度')), keyboard: 'code' })}
        ${textField({ ...field('iLatitude', t('纬度')), keyboard: 'code' })}
        ${textField({ ...field('cRemark', t('备注')), long: true })}
      </section>`;
  }
}
publish({ StockManageController });
