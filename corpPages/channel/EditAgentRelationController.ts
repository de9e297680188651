/*
 * Creates, changes and deletes the relation between a customer and a merchant. Every input runs
 * through set, which updates the form, notes the change as unsaved and redraws. Saving an existing
 * relation reads it from the server again and lays only the user's changes over it, so fields he
 * left alone keep their present values there. Choices depend on each other: department needs an
 * organisation, product group a merchant as well, and a tied merchant fixes the organisation.
 */
import { publish } from '../../app/pageLoader';
import { fetchRows } from '../../app/query';
import { format, router } from '../../app/router';
import { type Page, Screen } from '../../app/Screen';
import { ownRights } from '../../app/session';
import { currentPage, leave } from '../../app/views';
import type { AgentRelation } from '../../records/agentRelation';
import { chooseCustomer } from '../../services/pickers/people/chooseCustomer';
import { chooseEntry } from '../../services/pickers/smartSelect/chooseEntry';
import { deleteRecord } from '../../services/screens/deleteRecord';
import { RecordPost } from '../../services/screens/RecordPost';
import { readNow, rowIn } from '../../services/screens/readNow';
import {
  choiceField,
  confirm,
  editButton,
  html,
  navbar,
  oneAtATime,
  shownField,
  switchField,
  texts,
  toast,
  when,
} from '../../services/ui';
import {
  type Choice,
  changeOf,
  choiceOf,
  deletionUrl,
  fieldOf,
  formOf,
  type RelationForm,
  type RelationTab,
  relationConditions,
  withChoices,
} from './relations';

const t = texts('corpPages', 'editAgentRelation');

/** As the list has it now. With another merchant it may have changed its tab. */
async function fetchForm({ id, agentId }: AgentRelation): Promise<RelationForm | null | undefined> {
  // The conditions narrow the list to the customer, and rowIn then picks the one relation by its
  // id.
  const read = async (tab: RelationTab) =>
    rowIn(
      fetchRows<AgentRelation>({
        url: router.HTTP_AGENT_AGENTRELATIONS,
        conditions: relationConditions(tab, { agentId: { value: String(agentId) } }),
      }),
      id,
    );
  // Both tabs are asked at once, as the relation may stand in either.
  const found = await Promise.all([read('platform'), read('biz')]);
  const relation = found.find((one) => one);
  if (relation) return formOf(relation);
  // Null means that neither tab has it. A single undefined leaves that open and makes the whole
  // answer undefined: null and undefined give undefined, null twice gives null.
  return found.includes(undefined) ? undefined : null;
}

/** Under which terms a customer trades with a merchant of the channel. */
export class EditAgentRelationController extends Screen {
  private readonly unsaved = new RecordPost<RelationForm>();
  /** Absent while a new one is made. */
  private relation?: AgentRelation;
  private form = formOf({});
  private isEditing = false;
  /** The user has tried to save: what is missing shows. */
  private isChecked = false;

  pageInit({ query }: Page) {
    // isNew wins over a record that is handed in along with it.
    this.relation = query.isNew ? undefined : query.currentAgent;
    const { relation } = this;
    const left = this.unsaved.open(relation?.id);
    const stored = formOf(relation ?? {});
    // When changes are left from before, they are taken from the form that this controller still
    // holds and laid over the stored values. The old form must therefore not be reset before this
    // line.
    this.form = left ? withChoices(this.form, stored, left) : stored;
    // A stored relation opens read-only, unless unsaved changes wait in it; a new one can be
    // edited at once.
    this.isEditing = !relation || !!left;
    this.isChecked = false;
  }

  beforeRemove(page: Page) {
    // Only the page that the controller serves now may close the changes; one that was replaced by
    // another of its address no longer owns them.
    if (page === this.page) this.unsaved.close();
  }

  private set(form: Partial<RelationForm>) {
    // Makes a new object instead of changing the old one, so a save under way keeps the form it
    // started with.
    this.form = { ...this.form, ...form };
    this.unsaved.typed(form);
    this.update();
  }

  private readonly chooseCustomer = oneAtATime(async () => {
    const chosen = await chooseCustomer();
    // A customer without activate counts as active, and the relation's state follows the customer
    // chosen.
    if (chosen) this.set({ customer: { id: chosen.agentId, name: chosen.name }, isActive: chosen.activate !== false });
  });

  private readonly choose = oneAtATime(
    async (name: Choice, pageTitle: string, serverUrl: string, fieldName?: string) => {
      const selectValue = this.form[fieldOf(this.form, name)]?.id;
      // Merchant and organisation are asked for as choices that can't be left empty; the others
      // may be cleared.
      const isOptional = name !== 'merchant' && name !== 'organisation';
      const chosen = await chooseEntry({ pageTitle, serverUrl, fieldName, selectValue, isOptional });
      if (!chosen) return;
      // An empty value stands for a cleared choice and gives no entry, unlike leaving the chooser,
      // which changes nothing. "15" becomes id 15.
      const entry = chosen.value ? { id: Number(chosen.value), name: chosen.name } : undefined;
      this.set(choiceOf(this.form, name, entry));
      // Has to follow the set above, since isTied looks at the merchant now in the form. It holds
      // only with a relation, so the relation is there to take the organisation from.
      if (name === 'merchant' && this.isTied) {
        this.set(choiceOf(this.form, 'organisation', formOf(this.relation!).organisation));
      }
    },
  );

  /** A dealer who sells does so in the organisation that he belongs to. */
  private get isTied(): boolean {
    const { relation, form } = this;
    // With bizId 8, choosing merchant 8 ties the organisation and merchant 9 frees it. A new
    // relation is never tied.
    return relation?.bizType === 3 && form.merchant?.id === relation.bizId;
  }

  private readonly chooseOrganisation = () => {
    if (this.isTied) toast(t('商家不是平台'), 'tips');
    else void this.choose('organisation', t('选择销售组织'), router.HTTP_ORGANIZATION_GETSALESORGANIZATIONS);
  };

  private readonly chooseDepartment = () => {
    const { organisation } = this.form;
    if (!organisation) toast(t('请选择销售组织'), 'tips');
    else {
      // The departments are those of the chosen organisation, whose id is part of the address.
      const url = format(router.HTTP_ORGANIZATION_GETDEPARTMENT, organisation.id);
      void this.choose('department', t('选择主管销售部门'), url);
    }
  };

  private readonly chooseProductGroup = () => {
    const { merchant, organisation } = this.form;
    if (!merchant || !organisation) toast(t('请先选择销售组织'), 'tips');
    else {
      const url = format(router.HTTP_ORGANIZATION_GETPRODUCTGROUP, merchant.id, organisation.id);
      void this.choose('productGroup', t('选择商品分组'), url);
    }
  };

  private readonly save = oneAtATime(async () => {
    const { page, form, relation } = this;
    // Set before the checks, so that the fields left empty are marked even though the save stops
    // there.
    this.isChecked = true;
    this.update();
    if (!form.customer || !form.merchant) {
      toast(form.customer ? t('请选择商家') : t('请选择客户'), 'tips');
      return;
    }
    const { changes } = this.unsaved;
    // An existing relation is the base as the server has it now, a new one starts from an empty
    // form. If the reading gives nothing, nothing is written.
    const stored = relation ? await readNow(fetchForm(relation)) : formOf({});
    if (!stored) return;
    const saved = withChoices(form, stored, changes);
    const writing = {
      url: router.HTTP_AGENT_POSTAGENTRELATIONS,
      params: changeOf(saved, relation?.id),
      isNew: !relation,
    };
    const done = t('保存成功');
    if (!relation) {
      await this.unsaved.send(writing, done, page);
    } else if (await this.unsaved.post(writing, page)) {
      toast(done, 'success');
      // The user has gone elsewhere while it was saved: leave then goes back no page, but tells
      // the one on screen that it has come into view again.
      if (page !== currentPage()) void leave(page);
      // The controller serves another page by now, whose form and changes must stay untouched.
      if (page !== this.page) return;
      // What is changed from now on is another change.
      this.unsaved.open(relation.id);
      // Takes over what was posted, including values that others had changed on the server. The
      // page stays open and in editing.
      this.form = saved;
      this.update();
    }
  });

  private readonly delete = oneAtATime(async ({ id }: AgentRelation) => {
    const { page } = this;
    if (!(await confirm(t('确认要删除此交易关系么？')))) return;
    // Ends here when the deletion doesn't go through; the page is left only after a success.
    if (!(await deleteRecord((isSure) => deletionUrl(id, isSure)))) return;
    toast(t('删除成功'), 'success');
    await leave(page);
  });

  view() {
    const { relation, isEditing } = this;
    const edit = () => {
      this.isEditing = true;
      this.update();
    };
    return html`
      ${navbar({
        title: relation ? t('编辑交易关系') : t('新增交易关系'),
        right: editButton(isEditing, edit, this.save),
      })}
      <div class="page-content">
        ${this.fields()}
      </div>
      ${when(
        relation && isEditing && ownRights().channeltransactionDel,
        () => html`
          <footer class="bottom-bar">
            <button class="button wide danger" @click=${() => this.delete(relation!)}>${t('删除交易关系')}</button>
          </footer>`,
      )}`;
  }

  private fields() {
    const { relation, form, isEditing, isChecked } = this;
    const readOnly = !isEditing;
    // fieldOf finds the form's field for a choice, so one helper draws all five rows; an unset
    // choice shows as empty text.
    const row = (name: Choice, label: string, choose: () => void, required = false) =>
      choiceField({
        label,
        value: form[fieldOf(form, name)]?.name ?? '',
        readOnly,
        required,
        isChecked,
        choose,
      });
    const merchants = router.HTTP_ORGANIZATION_GETBIZORGANIZATIONS;
    const types = router.HTTP_ORGANIZATION_GETTRANSACTIONTYPES;
    // The customer can be picked only while there is none: once chosen, its row is read-only, in a
    // new relation too. The state is a switch while editing and plain text otherwise.
    return html`
      <section class="card">
        ${choiceField({
          label: t('客户名称'),
          value: form.customer?.name ?? '',
          required: !relation,
          isChecked,
          readOnly: !!form.customer,
          choose: this.chooseCustomer,
        })}
        ${row('merchant', t('商家名称'), () => this.choose('merchant', t('选择商家'), merchants, 'fullName'), true)}
        ${row('organisation', t('销售组织'), this.chooseOrganisation)}
        ${row('department', t('销售部门'), this.chooseDepartment)}
        ${row('productGroup', t('商品分组'), this.chooseProductGroup)}
        ${row('transactionType', t('交易类型'), () => this.choose('transactionType', t('选择交易类型'), types))}
        ${
          readOnly
            ? shownField(t('状态'), form.isActive ? t('启用') : t('停用'))
            : switchField(t('状态'), form.isActive, (isActive) => this.set({ isActive }))
        }
      </section>`;
  }
}
publish({ EditAgentRelationController });
