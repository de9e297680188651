/*
 * Shows and edits the extra fields of one document or line. preprocess reads the address and loads
 * the definitions and sections before the page may open; pageInit then copies the opener's values
 * and lays unsaved entries over them. Each edit goes through set, which keeps the values, the
 * record of unsaved changes and the view in step. The page closes with either the resulting values
 * or, after an outside page has answered, a whole order.
 */
import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { actsForCompany, sideInUse } from '../../../app/session';
import { getGUID, isPlainObject } from '../../../app/utils';
import { back } from '../../../app/views';
import { qzFormatDate } from '../../../records/date';
import {
  archive,
  type Field,
  type FieldDefinition,
  fieldsOnForm,
  missingOnForm,
  textOnForm,
} from '../../../records/defines';
import { UnsavedChanges } from '../../screens/UnsavedChanges';
import { documentBelow } from '../../screens/UnsavedForm';
import {
  bottomButton,
  busy,
  choiceField,
  dateField,
  empty,
  html,
  icon,
  navbar,
  oneAtATime,
  showProblem,
  type TemplateResult,
  texts,
  when,
} from '../../ui';
import {
  ahead,
  chooseRow,
  type List,
  loadOrganisations,
  loadStocks,
  loadTransactionTypes,
  type SalesOrganisation,
  stockText,
  type TransactionType,
} from './choices';
import { definedField } from './definedField';
import {
  type BusinessDocument,
  type DefineValues,
  type DocumentType,
  isNumberField,
  isOfOrder,
  lineOf,
  orderWith,
  resultOf,
  type Sections,
  type StockRow,
  sectionsFor,
  withStock,
} from './fields';
import { askOutsidePage } from './outsidePage';

const t = texts('services', 'useDefines');

/**
 * Ids meet here as numbers and as text: resultOf turns a warehouse's 601 into '601', and a
 * reopened screen must still find it among the server's rows.
 */
const isSame = (one: unknown, other: unknown) => String(one) === String(other);

/** An outside page may also close itself with an empty answer. */
const isOrder = (answer: unknown): answer is BusinessDocument =>
  isPlainObject(answer) && Object.keys(answer).length > 0;

/** The fields that a tenant has defined for a document or one of its lines, with what else is set beside them. */
export class UseDefinesController extends Screen {
  private archiveType = '';
  private readOnly = false;
  private fields: Field[] = [];
  private sections!: Sections;
  private document: BusinessDocument = {};
  private values: DefineValues = {};
  /** What has been entered here. */
  private readonly unsaved = new UnsavedChanges<DefineValues>();
  /** The user has asked to go on: what is missing shows. */
  private checked = false;
  private transactionTypes?: List<TransactionType>;
  private organisations?: List<SalesOrganisation>;

  async preprocess(content: HTMLElement, url: string, next: (content: HTMLElement) => void) {
    // An address without a query gives empty parameters, so archiveType becomes '' and preprocess
    // stops before any request.
    const address = new URLSearchParams(url.split('?')[1]);
    this.archiveType = address.get('archiveType') ?? '';
    this.readOnly = address.get('readOnly') === 'true';
    if (!this.archiveType) return;
    const [definitions, organisations] = await busy(
      Promise.all([
        rest.getJSON<FieldDefinition[] | null>({
          url: format(router.HTTP_ORDER_GETDEFINES, this.archiveType),
          isAwaited: true,
        }),
        rest.getJSON<boolean>({ url: router.HTTP_ORGANIZATION_ISMANYORGAN, isAwaited: true }),
      ]),
    );
    // next isn't called unless both requests succeed, since the form can't be built from half of
    // the answers. A successful reply with null definitions does go on, with no fields.
    if (definitions?.code !== 200 || organisations?.code !== 200) return;

    this.fields = fieldsOnForm(definitions.data ?? [], actsForCompany());
    this.sections = sectionsFor({
      side: sideInUse(),
      archiveType: Number(this.archiveType),
      orderType: address.get('orderType'),
      isManyOrgan: organisations.data === true,
      option,
    });
    // Comes last because pageInit and view read sections, which has no initial value.
    next(content);
  }

  pageInit(page: Page) {
    const { query } = page;
    this.document = query.order ?? {};
    // A deep copy keeps edits away from the opener's own values until the screen answers.
    this.values = structuredClone(query.useDefines ?? {});
    // A line brings one of these two keys, depending on its kind of document; a header brings
    // neither. Together with the document below, the key tells apart whose unsaved entries are
    // meant.
    const { idKey, idkey } = this.values;
    Object.assign(this.values, this.unsaved.open([documentBelow(page), idKey || idkey]));
    this.checked = false;
    if (this.readOnly) return;
    // The lists are requested now so that the wheel can open without a wait. They are loaded just
    // for the sections offered, and not at all for a reader.
    if (this.sections.transaction) this.transactionTypes = ahead(loadTransactionTypes);
    if (this.sections.organisation) this.organisations = ahead(loadOrganisations);
  }

  beforeRemove(page: Page) {
    // The hook may be told of another page than this screen's own, whose removal must not close
    // the entries here.
    if (page === this.page) this.unsaved.close();
  }

  private set(values: DefineValues) {
    // The merge is shallow: a new stock or transaction replaces the old one as a whole, so no part
    // of the earlier choice remains.
    this.values = { ...this.values, ...values };
    this.unsaved.typed(values);
    this.update();
  }

  private chooseStock = oneAtATime(async () => {
    const { iSKUId, type = 'order' } = this.page.query;
    const { iAgentId, bizId } = this.document;
    // The line's sales organisation goes into the request. For a header, or a line that isn't
    // found, it stays undefined.
    const saleOrgId = lineOf(this.document, type as DocumentType, this.values)?.salesOrgId ?? undefined;
    const stocks = () => loadStocks({ iSkuId: iSKUId, iAgentId, bizId, saleOrgId });
    const isChosen = ({ iStockId }: StockRow) => isSame(iStockId, this.values.stock?.id);
    const row = await chooseRow(t('选择仓库'), stocks, stockText, isChosen);
    // Starting from {} passes on the choice alone: warehouse 601 of organisation 110 gives stock
    // and stockOrgId and nothing else. With this.values in its place, untouched fields would also
    // be recorded as typed.
    if (row) this.set(withStock({}, row));
  });

  private chooseTransaction = oneAtATime(async () => {
    const isChosen = ({ id }: TransactionType) => isSame(id, this.values.transaction?.id);
    // The list exists whenever this row can be edited, as pageInit sets it under the same two
    // conditions: section offered, screen not read-only.
    const type = await chooseRow(t('交易类型'), this.transactionTypes!, ({ name }) => name, isChosen);
    if (type) this.set({ transaction: { id: type.id, name: type.name } });
  });

  private chooseOrganisation = oneAtATime(async () => {
    const isChosen = ({ id }: SalesOrganisation) => isSame(id, this.values.simpleOrg?.iSaleOrgId);
    const chosen = await chooseRow(t('组织'), this.organisations!, ({ saleorgName }) => saleorgName, isChosen);
    if (chosen) this.set({ simpleOrg: { iSaleOrgId: chosen.id, cSaleOrgName: chosen.saleorgName } });
  });

  private result = () => resultOf(this.fields, this.values, this.sections);

  /** The outside page works on the whole order and answers with it. */
  private openOutside = oneAtATime(async ({ outerDataUrl, showCaption }: Field) => {
    if (!outerDataUrl) return;
    // The order is sent with what has been entered so far, even if required fields are still
    // empty. orderWith works on a copy, so an outside page that is left without an answer changes
    // nothing here.
    const data = orderWith(this.document, this.result());
    const order = await askOutsidePage({ url: outerDataUrl, title: showCaption, data });
    if (!isOrder(order)) return;
    // Lines added outside may lack a key, and lineOf finds a line by its key. Existing keys stay,
    // so known lines keep their identity.
    for (const line of order.oOrderDetails ?? []) line.idKey ||= getGUID();
    await back({ archiveType: this.archiveType, isOutUrl: true, order });
  });

  private submit() {
    // Set before the update, so that the rows are drawn with their marks. It stays set until
    // pageInit runs again, and the marks follow further typing.
    this.checked = true;
    this.update();
    if (missingOnForm(this.fields, this.values).length > 0) {
      showProblem(t('请输入必输项！'), this.page.container);
      return;
    }
    const { container } = this.page.query;
    // Looks for the field's name among the changes, not at its value, so a number field that was
    // emptied counts too.
    const isChangeNum = this.fields.some((field) => isNumberField(field) && field.fieldName in this.unsaved.changes);
    void back({ useDefine: this.result(), archiveType: this.archiveType, container, isChangeNum });
  }

  /** Who reads a line, or gives it back, can't choose its warehouse, but finds it here. */
  private get showsStock(): boolean {
    // sectionsFor never offers stock for a return's line. If that line names a warehouse and
    // OPENSTOCK is on, its row appears all the same, and stockRow locks it because sections.stock
    // is false.
    const isRead = this.readOnly || Number(this.archiveType) === archive.returnLine;
    return this.sections.stock || (isRead && !!option('OPENSTOCK') && !!this.values.stock?.name);
  }

  view() {
    const { sections, readOnly, fields, showsStock } = this;
    // Decides between the confirm button and the empty notice. sendDateOpen needn't be asked, as
    // it is never true without sendDate.
    const hasRows =
      fields.length > 0 || showsStock || sections.organisation || sections.transaction || sections.sendDate;
    return html`
      ${navbar({ title: t('单据扩展项') })}
      <div class="page-content">
        ${when(fields.length > 0, () => this.section(t('自定义项'), html`${fields.map((field) => this.row(field))}`))}
        ${when(showsStock, () => this.section(t('仓库信息'), this.stockRow()))}
        ${when(sections.organisation, () => this.section(t('组织信息'), this.organisationRow()))}
        ${when(sections.transaction, () => this.section(t('交易信息'), this.transactionRow()))}
        ${when(sections.sendDate, () => this.section(t('发货信息'), this.sendDateRow()))}
        ${when(!hasRows, () => empty({ icon: icon('list-plus'), text: t('暂无扩展项') }))}
      </div>
      ${when(!readOnly && hasRows, () => bottomButton(t('确定'), () => this.submit()))}`;
  }

  private section(title: string, rows: TemplateResult) {
    return html`<section class="card"><h2 class="card-title">${title}</h2>${rows}</section>`;
  }

  private row(field: Field) {
    // Outside pages know nothing but orders: elsewhere what they would answer is typed.
    const openOutside = isOfOrder(Number(this.archiveType)) ? () => this.openOutside(field) : undefined;
    return definedField(field, {
      value: textOnForm(field, this.values),
      isChecked: this.checked,
      readOnly: this.readOnly,
      changed: (text) => this.set({ [field.fieldName]: text }),
      openOutside,
    });
  }

  private stockRow() {
    const { stock, iStockId } = this.values;
    // Some documents name the warehouse in the place of its id.
    const value = stock?.name ?? String(iStockId ?? '');
    const readOnly = this.readOnly || !this.sections.stock;
    return choiceField({ label: t('选择仓库'), value, readOnly, choose: this.chooseStock });
  }

  private organisationRow() {
    return choiceField({
      label: t('组织'),
      value: this.values.simpleOrg?.cSaleOrgName ?? '',
      placeholder: t('请选择'),
      readOnly: this.readOnly,
      choose: this.chooseOrganisation,
    });
  }

  private transactionRow() {
    return choiceField({
      label: t('交易类型'),
      value: this.values.transaction?.name ?? '',
      readOnly: this.readOnly,
      choose: this.chooseTransaction,
    });
  }

  /**
   * The date is shown wherever the section is offered, but sendDateOpen unlocks it for the
   * company's side alone.
   */
  private sendDateRow() {
    return dateField({
      label: t('预计发货日期'),
      value: qzFormatDate(this.values.dSendDate, 'yyyy-MM-dd') ?? '',
      name: 'dSendDate',
      placeholder: t('请选择'),
      readOnly: this.readOnly || !this.sections.sendDateOpen,
      changed: (dSendDate) => this.set({ dSendDate }),
    });
  }
}
publish({ UseDefinesController });
