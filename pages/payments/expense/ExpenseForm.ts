import { session } from '../../../app/session';
import type { Attachment } from '../../../records/attachment';
import type { ExpenseOrder, WrittenExpense } from '../../../records/expenseOrder';
import { financeOrgsUrl, salesOrgsUrl } from '../../../services/business/sellers';
import { editAttachments } from '../../../services/pickers/attachments/editAttachments';
import { filesField } from '../../../services/pickers/attachments/filesField';
import { type BillCustomer, chooseBillCustomer } from '../../../services/pickers/chooseClient/chooseBillCustomer';
import { chooseOption } from '../../../services/pickers/corpPages/options/chooseOption';
import { chooseSalesman } from '../../../services/pickers/people/chooseSalesman';
import { chooseEntry } from '../../../services/pickers/smartSelect/chooseEntry';
import { choiceField, html, once, textField, texts, toast, when } from '../../../services/ui';

const t = texts('pages', 'expenseForm');

interface Named {
  id: number | string;
  name: string;
}

const named = (id?: number, name = ''): Named | undefined => (id ? { id, name } : undefined);

/** What the server keeps of a file: one that was just uploaded has other names for it. */
const toStored = (file: Attachment): Attachment => ({
  folder: file.cFolder ?? file.folder,
  originalName: file.cOriginalName ?? file.originalName,
  extName: file.cExtName ?? file.extName,
  fileName: file.cFileName ?? file.fileName,
  fileSize: file.cFileSize ?? file.fileSize,
  url: file.cUrl ?? file.url,
  createDate: file.dCreated ?? file.createDate,
});

/** An expense order as a manager writes it. */
export class ExpenseForm {
  private customer?: Pick<BillCustomer, 'id' | 'bizId' | 'cName'>;
  private salesOrg?: Named;
  private financeOrg?: Named;
  private type?: Named;
  private salesman?: Named;
  private price = '';
  private remark = '';
  private papers: Attachment[] = [];

  constructor(
    private readonly changed: () => void,
    /** The one that is changed; absent for a new one. */
    readonly saved?: ExpenseOrder,
  ) {
    if (!saved) return;
    this.customer = { id: saved.agent.id, bizId: saved.bizId, cName: saved.agent.name };
    this.salesOrg = named(saved.salesOrgId, saved.salesOrgName);
    this.financeOrg = named(saved.settlementOrgId, saved.settlementOrgName);
    this.type = named(saved.expenseOrderTypeId, saved.expenseOrderTypeName);
    this.salesman = named(saved.corpContactId, saved.corpContactUserName);
    this.price = String(saved.price);
    this.remark = saved.remark ?? '';
    this.papers = saved.attachments ?? [];
  }

  private get hasOrgs(): boolean {
    return !!session.context?.isShowOrgs;
  }

  /** What is still missing, or wrong. */
  problem(): string | undefined {
    if (this.hasOrgs && !this.salesOrg) return t('请选则销售组织');
    if (this.hasOrgs && !this.financeOrg) return t('请选则财务组织');
    if (!this.customer) return t('请选择客户');
    if (!this.price) return t('请输入正确的金额');
    return this.type ? undefined : t('请选择费用类型');
  }

  /** What is saved, once there is no problem. */
  result(): WrittenExpense {
    const { customer, salesOrg, financeOrg, type, salesman, price, remark, papers } = this;
    return {
      bizId: customer!.bizId,
      ...(this.hasOrgs && { salesOrgId: Number(salesOrg!.id), settlementOrgId: Number(financeOrg!.id) }),
      agentId: customer!.id,
      price: Number(price),
      expenseOrderTypeId: Number(type!.id),
      attachments: papers.map(toStored),
      remark,
      ...(salesman && { corpContactId: Number(salesman.id) }),
    };
  }

  private readonly chooseCustomer = once(async () => {
    if (this.saved) {
      toast(t('客户信息不可变更'), 'tips');
      return;
    }
    this.customer = (await chooseBillCustomer()) ?? this.customer;
    this.changed();
  });

  private async chooseOrg(pageTitle: string, serverUrl: string, current?: Named): Promise<Named | undefined> {
    const chosen = await chooseEntry({ pageTitle, serverUrl, fieldName: 'name', selectValue: current?.id });
    return chosen ? { id: chosen.value, name: chosen.name } : current;
  }

  private readonly chooseSalesOrg = once(async () => {
    const url = salesOrgsUrl(session.context?.bizId ?? '');
    this.salesOrg = await this.chooseOrg(t('选择销售组织'), url, this.salesOrg);
    this.changed();
  });

  private readonly chooseFinanceOrg = once(async () => {
    if (!this.salesOrg) {
      toast(t('请先选择销售组织'), 'tips');
      return;
    }
    const url = financeOrgsUrl(this.salesOrg.id);
    this.financeOrg = await this.chooseOrg(t('选择财务组织'), url, this.financeOrg);
    this.changed();
  });

  private readonly chooseType = once(async () => {
    const chosen = await chooseOption('expenseType', { current: this.type?.id });
    if (chosen?.id && chosen.text) this.type = { id: chosen.id, name: chosen.text };
    this.changed();
  });

  private readonly chooseSalesman = once(async () => {
    const chosen = await chooseSalesman(this.salesman?.id);
    if (chosen) this.salesman = { id: chosen.id, name: chosen.fullName ?? '' };
    this.changed();
  });

  private readonly changeFiles = once(async () => {
    await editAttachments(this.papers, 'expense');
    this.changed();
  });

  view() {
    const field = (label: string, value: string | undefined, choose: () => void, required = true) =>
      choiceField({ label, value: value ?? '', choose, required });
    return html`
      <section class="card">
        ${field(t('客户名称'), this.customer?.cName, this.chooseCustomer)}
        ${when(
          this.hasOrgs,
          () => html`
            ${field(t('销售组织'), this.salesOrg?.name, this.chooseSalesOrg)}
            ${field(t('财务组织'), this.financeOrg?.name, this.chooseFinanceOrg)}`,
        )}
        ${field(t('费用类型'), this.type?.name, this.chooseType)}
        ${textField({
          label: t('金额'),
          value: this.price,
          required: true,
          keyboard: 'decimal',
          decimals: 2,
          changed: (text) => {
            this.price = text;
          },
        })}
        ${field(t('业务员'), this.salesman?.name, this.chooseSalesman, false)} ${this.files()}
        ${textField({
          label: t('备注'),
          value: this.remark,
          placeholder: t('请输入备注信息'),
          long: true,
          changed: (text) => {
            this.remark = text;
          },
        })}
      </section>`;
  }

  private files() {
    const add = (file: Attachment) => {
      this.papers.push(file);
      this.changed();
    };
    const count = this.papers.length;
    const hint = count > 0 ? t('添加/修改') : t('添加');
    return filesField({ count, hint, uploaded: add, open: this.changeFiles });
  }
}
