/*
 * Holds what a manager types into an expense order, for a new one or for a saved one that is
 * changed. Each edit goes into a field and then calls `changed`, by which the owner hears of it
 * and can draw again. Customer and organisations live in BillParties, the rest here. Call
 * problem() first: result() and `names` rely on a customer and a type being there.
 */
import { session } from '../../../app/session';
import type { Attachment } from '../../../records/attachment';
import type { ExpenseOrder, WrittenExpense } from '../../../records/expenseOrder';
import { salesOrgsUrl } from '../../../services/business/sellers';
import { editAttachments } from '../../../services/pickers/attachments/editAttachments';
import { filesField } from '../../../services/pickers/attachments/filesField';
import { BillParties } from '../../../services/pickers/billParties/BillParties';
import { chooseOption } from '../../../services/pickers/corpPages/options/chooseOption';
import { chooseSalesman } from '../../../services/pickers/people/chooseSalesman';
import { choiceField, html, oneAtATime, textField, texts, toast } from '../../../services/ui';

const t = texts('pages', 'expenseForm');

interface Named {
  id: number | string;
  name: string;
}

/**
 * Without an id, or with id 0, there is no choice at all, even if a name is given. A missing name
 * becomes an empty text: named(7) gives { id: 7, name: '' }.
 */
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
  private readonly parties: BillParties;
  private type?: Named;
  private salesman?: Named;
  /**
   * Kept as the typed text so that the field shows exactly what was entered; result() turns it
   * into a number, '12.50' into 12.5.
   */
  private price = '';
  private remark = '';
  private papers: Attachment[] = [];

  constructor(
    private readonly changed: () => void,
    /** The one that is changed; absent for a new one. */
    readonly saved?: ExpenseOrder,
  ) {
    // The parties get the same callback as the form's own fields, so a choice made there is
    // announced in the same way.
    this.parties = new BillParties(changed, {
      salesOrgs: salesOrgsUrl(session.context?.bizId ?? ''),
      sellerFirst: t('请先选择销售组织'),
    });
    // A new form keeps its empty fields. What follows fills them from the saved order, where the
    // customer's id comes from `agent` if present and otherwise from `agentId`.
    if (!saved) return;
    const { agent, agentId, bizId } = saved;
    this.parties.restore({ id: agent?.id ?? agentId, bizId, cName: agent?.name ?? '' }, saved);
    this.type = named(saved.expenseOrderTypeId, saved.expenseOrderTypeName);
    this.salesman = named(saved.corpContactId, saved.corpContactUserName);
    this.price = String(saved.price ?? '');
    this.remark = saved.remark ?? '';
    // This is the array of the saved order itself, not a copy: a file added in the form is added
    // to `saved.attachments` too.
    this.papers = saved.attachments ?? [];
  }

  /** What is still missing, or wrong. */
  problem(): string | undefined {
    // The first problem found is the one returned, so the order of the checks is the order in
    // which the user is told. The organisations are asked for only when the parties have them, and
    // come before the customer.
    const { customer, hasOrgs, salesOrg, financeOrg } = this.parties;
    if (hasOrgs && !salesOrg) return t('请选则销售组织');
    if (hasOrgs && !financeOrg) return t('请选则财务组织');
    if (!customer) return t('请选择客户');
    if (!this.price) return t('请输入正确的金额');
    return this.type ? undefined : t('请选择费用类型');
  }

  /** What is saved, once there is no problem. */
  result(): WrittenExpense {
    // `customer` and `type` are read without a check, which holds only after problem() has
    // returned undefined. The salesman is optional: with none chosen, `corpContactId` is left out
    // of the result entirely and not sent as empty.
    const { parties, type, salesman, price, remark, papers } = this;
    return {
      bizId: parties.customer!.bizId,
      ...parties.organisationIds(),
      agentId: parties.customer!.id,
      price: Number(price),
      expenseOrderTypeId: Number(type!.id),
      attachments: papers.map(toStored),
      remark,
      ...(salesman && { corpContactId: Number(salesman.id) }),
    };
  }

  get names() {
    // Also needs a customer and a type. The controller uses both names when it looks for a twin of
    // a new order.
    return { customer: this.parties.customer!.cName, type: this.type!.name };
  }

  private readonly chooseType = oneAtATime(async () => {
    const chosen = await chooseOption('expenseType', { current: this.type?.id });
    // A choice without an id or a text is ignored and the former type stays.
    if (chosen?.id && chosen.text) this.type = { id: chosen.id, name: chosen.text };
    this.changed();
  });

  private readonly chooseSalesman = oneAtATime(async () => {
    const chosen = await chooseSalesman(this.salesman?.id);
    // No answer from the picker keeps the former salesman.
    if (chosen) this.salesman = { id: chosen.id, name: chosen.fullName ?? '' };
    this.changed();
  });

  private readonly changeFiles = oneAtATime(async () => {
    // The result is not used, so changes reach the form only through the `papers` array that is
    // passed in. For that reason the array must be handed over itself and not as a copy.
    await editAttachments(this.papers, 'expense');
    this.changed();
  });

  view(isChecked: boolean) {
    const { price } = this;
    // For a saved order this replaces the customer picker: a press on the field explains that the
    // customer cannot be changed.
    const isFixed = () => toast(t('客户信息不可变更'), 'tips');
    return html`
      <section class="card">
        ${this.parties.customerField({ isChecked, ...(this.saved && { choose: isFixed }) })}
        ${this.parties.organisationFields({ isChecked })}
        ${choiceField({
          label: t('费用类型'),
          value: this.type?.name ?? '',
          required: true,
          isChecked,
          choose: this.chooseType,
        })}
        ${textField({
          label: t('金额'),
          value: price,
          required: true,
          isChecked,
          keyboard: 'decimal',
          decimals: 2,
          changed: (text) => {
            this.price = text;
            this.changed();
          },
        })}
        ${choiceField({ label: t('业务员'), value: this.salesman?.name ?? '', choose: this.chooseSalesman })}
        ${this.files()}
        ${textField({
          label: t('备注'),
          value: this.remark,
          placeholder: t('请输入备注信息'),
          long: true,
          changed: (text) => {
            this.remark = text;
            this.changed();
          },
        })}
      </section>`;
  }

  private files() {
    // An uploaded file is kept as it came, with the names of the upload; toStored() translates
    // them only when the result is made.
    const add = (file: Attachment) => {
      this.papers.push(file);
      this.changed();
    };
    const count = this.papers.length;
    const hint = count > 0 ? t('添加/修改') : t('添加');
    return filesField({ count, hint, uploaded: add, open: this.changeFiles });
  }
}
