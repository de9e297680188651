import { session } from '../../../app/session';
import { financeOrgsUrl, salesOrgsUrl } from '../../business/sellers';
import { choiceField, html, oneAtATime, type TemplateResult, texts, toast } from '../../ui';
import { type BillCustomer, chooseBillCustomer } from '../chooseClient/chooseBillCustomer';
import { chooseEntry } from '../smartSelect/chooseEntry';

const t = texts('services', 'billParties');

interface Organisation {
  id: number | string;
  name: string;
}

/** What a saved bill says of the organisations. */
interface SavedOrganisations {
  salesOrgId?: number;
  salesOrgName?: string;
  settlementOrgId?: number;
  settlementOrgName?: string;
}

const organisation = (id?: number, name = ''): Organisation | undefined => (id ? { id, name } : undefined);

interface Ways {
  /** Where the organisations that sell are found, unless all of them may be chosen. */
  salesOrgs?: string;
  /** Said to who looks for the one that keeps the books before he has said which one sells. */
  sellerFirst?: string;
}

type Look = Partial<Pick<Parameters<typeof choiceField>[0], 'isChecked' | 'readOnly' | 'choose'>>;

/** The customer of a bill that a manager writes, and the two organisations behind it: one sells, one keeps the books. */
export class BillParties {
  customer?: Pick<BillCustomer, 'id' | 'bizId' | 'cName'>;
  salesOrg?: Organisation;
  financeOrg?: Organisation;
  readonly hasOrgs = !!session.context?.isShowOrgs;

  constructor(
    private readonly changed: () => void,
    private readonly ways: Ways = {},
  ) {}

  restore(customer: BillParties['customer'], saved: SavedOrganisations): void {
    this.customer = customer;
    this.salesOrg = organisation(saved.salesOrgId, saved.salesOrgName);
    this.financeOrg = organisation(saved.settlementOrgId, saved.settlementOrgName);
  }

  /** What is still missing. */
  problem(): string | undefined {
    if (!this.customer) return t('请选择客户');
    if (this.hasOrgs && !this.salesOrg) return t('请选择销售组织');
    return this.hasOrgs && !this.financeOrg ? t('请选择财务组织') : undefined;
  }

  /** As they are sent, once there is no problem; nothing for who sees no organisations. */
  organisationIds(): Pick<SavedOrganisations, 'salesOrgId' | 'settlementOrgId'> {
    if (!this.hasOrgs) return {};
    return { salesOrgId: Number(this.salesOrg!.id), settlementOrgId: Number(this.financeOrg!.id) };
  }

  private readonly chooseCustomer = oneAtATime(async () => {
    const chosen = await chooseBillCustomer();
    if (!chosen) return;
    this.customer = chosen;
    this.changed();
  });

  private async choose(pageTitle: string, serverUrl: string, current?: Organisation) {
    const chosen = await chooseEntry({ pageTitle, serverUrl, fieldName: 'name', selectValue: current?.id });
    return chosen ? { id: chosen.value, name: chosen.name } : current;
  }

  private readonly chooseSalesOrg = oneAtATime(async () => {
    this.salesOrg = await this.choose(t('选择销售组织'), this.ways.salesOrgs ?? salesOrgsUrl(), this.salesOrg);
    this.changed();
  });

  private readonly chooseFinanceOrg = oneAtATime(async () => {
    if (!this.salesOrg) {
      toast(this.ways.sellerFirst ?? t('请选择销售组织'), 'tips');
      return;
    }
    this.financeOrg = await this.choose(t('选择财务组织'), financeOrgsUrl(this.salesOrg.id), this.financeOrg);
    this.changed();
  });

  customerField(look: Look = {}): TemplateResult {
    return choiceField({
      label: t('客户名称'),
      value: this.customer?.cName ?? '',
      placeholder: t('请选择客户名称'),
      required: true,
      choose: this.chooseCustomer,
      ...look,
    });
  }

  /** Nothing for who sees no organisations. */
  organisationFields(look: Look = {}, financeLabel = t('财务组织')) {
    if (!this.hasOrgs) return undefined;
    return html`
      ${choiceField({
        label: t('销售组织'),
        value: this.salesOrg?.name ?? '',
        placeholder: t('请选择销售组织'),
        required: true,
        choose: this.chooseSalesOrg,
        ...look,
      })}
      ${choiceField({
        label: financeLabel,
        value: this.financeOrg?.name ?? '',
        placeholder: t('请选择财务组织'),
        required: true,
        choose: this.chooseFinanceOrg,
        ...look,
      })}`;
  }
}
