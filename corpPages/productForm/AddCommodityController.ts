/*
 * Builds the form for a new product around a single draft. Fields and pickers change it through
 * set, which also hands it to the unsaved post and redraws. Pickers wait for another page and
 * touch the draft only once that page answers, while the album and file editors work directly on
 * the draft's arrays. Saving checks the draft with problemOf, turns it into a record with
 * toProduct and sends it with status 0 or 1.
 */
import { option } from '../../app/options';
import { seesOrganisations } from '../../app/organisations';
import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { type Page, Screen } from '../../app/Screen';
import { ownRights, session } from '../../app/session';
import { waitHere } from '../../app/views';
import type { Attachment } from '../../records/attachment';
import type { NewProduct, SpecTemplate } from '../../records/newProduct';
import { decimalsOf } from '../../records/unit';
import { filesField } from '../../services/pickers/attachments/filesField';
import { chooseOption, type Option } from '../../services/pickers/corpPages/options/chooseOption';
import { chooseNodes } from '../../services/pickers/corpPages/tree/chooseNodes';
import { RecordPost } from '../../services/screens/RecordPost';
import {
  choiceField,
  html,
  navbar,
  oneAtATime,
  showProblem,
  switchField,
  textField,
  texts,
  toast,
  when,
} from '../../services/ui';
import { editAlbum, editDescription, editFiles } from './openEditors';
import { type Choice, emptyDraft, type ProductDraft, problemOf, rounded, toProduct } from './productDraft';

const t = texts('corpPages', 'addCommodity');

/**
 * Picks the keys of the draft whose values are plain strings, so typed can read and write them
 * without a cast. The -? keeps undefined from optional fields out of the resulting union.
 */
type TextName = {
  [Name in keyof ProductDraft]-?: ProductDraft[Name] extends string ? Name : never;
}[keyof ProductDraft];

/**
 * An option without an id stands for no choice and becomes undefined; an id of '12' becomes the
 * number 12.
 */
const toChoice = (option?: Option): Choice | undefined =>
  option?.id ? { id: Number(option.id), text: option.text ?? '' } : undefined;

/** Where a manager adds a product to what is sold. */
export class AddCommodityController extends Screen {
  private draft = emptyDraft();
  private readonly unsaved = new RecordPost<ProductDraft>();
  /** The user has tried to save: what is missing shows. */
  private isChecked = false;

  pageInit({ query }: Page) {
    // The empty draft comes first so that each list and text exists even if open returns nothing
    // or only some fields.
    this.draft = { ...emptyDraft(), ...this.unsaved.open(query.commodity?.id) };
    this.isChecked = false;
  }

  beforeRemove(page: Page) {
    // The removal of some other page must not close the unsaved draft of this one.
    if (page === this.page) this.unsaved.close();
  }

  /**
   * Merges into the existing draft object, so a reference taken before an await still sees later
   * changes. A key given as undefined clears its field, and an empty part changes nothing but
   * still records the draft and redraws.
   */
  private set(part: Partial<ProductDraft>) {
    Object.assign(this.draft, part);
    this.unsaved.typed(this.draft);
    this.update();
  }

  private chooseOrganisation = oneAtATime(async () => {
    const current = this.draft.organisation?.id;
    // When the picker gives no option, toChoice returns undefined and the present organisation
    // stays.
    const organisation = toChoice(await chooseOption('organization', { current }));
    if (organisation) this.set({ organisation });
  });

  private chooseClass = oneAtATime(async () => {
    const selected = this.draft.productClass?.data;
    const productClass = await chooseNodes('productClass', { key: 'iProductClassId', showNone: false, selected });
    // There is always one: a tap on the present class keeps it.
    if (productClass?.id) this.set({ productClass });
  });

  private chooseSecondaryClasses = oneAtATime(async () => {
    const selected = this.draft.secondaryClasses?.data;
    const query = { key: 'lsSecondaryClasses', singleSelection: false, selected };
    const secondaryClasses = await chooseNodes('productClass', query);
    // An answer that holds no real class is stored too, which lets the user empty this choice;
    // classesIn later drops entries without an id.
    if (secondaryClasses) this.set({ secondaryClasses });
  });

  /** A template comes with its parameters, or not at all. */
  private chooseTemplate = oneAtATime(async () => {
    const option = await chooseOption('productClassTemplate', { current: this.draft.template?.id, isOptional: true });
    // No option at all leaves the template as it is, whereas an option without an id, handled
    // below, removes it.
    if (!option) return;
    const chosen = toChoice(option);
    if (!chosen) {
      this.set({ template: undefined });
      return;
    }
    const reply = await waitHere(
      rest.getJSON<Partial<SpecTemplate> | null>({
        url: router.HTTP_AGENT_GETTEMPLATE,
        params: { id: chosen.id },
        isAwaited: true,
      }),
    );
    // A failed request that yields no reply keeps the former template. The id and name are written
    // after the loaded data, so those of the chosen option win.
    if (reply) this.set({ template: { ...reply.data, id: chosen.id, cName: chosen.text } });
  });

  /** The quantity that was typed may not be one in another unit. */
  private chooseUnit = oneAtATime(async () => {
    const option = await chooseOption('productUnit', { current: this.draft.unit?.id });
    const unit = toChoice(option);
    // Choosing the present unit again changes nothing, so the typed minimum survives. For another
    // unit the JSON in ext is merged into the choice, from where terms takes the rounding; an
    // absent or empty ext counts as an empty object.
    if (unit && unit.id !== this.draft.unit?.id)
      this.set({ unit: { ...unit, ...JSON.parse(option?.ext || '{}') }, minimum: '' });
  });

  private chooseAuxUnit = oneAtATime(async () => {
    const option = await chooseOption('productAuxUnit', { current: this.draft.auxUnit?.id, isOptional: true });
    // Unlike the pricing unit this one may be removed: an option without an id sets it to
    // undefined, and only a missing option leaves it alone.
    if (option) this.set({ auxUnit: toChoice(option) });
  });

  private describe = oneAtATime(async () => {
    const { draft } = this;
    // While the editor is open, its text goes to the unsaved post as part of a copy, and the draft
    // itself stays unchanged until the editor submits.
    const description = await editDescription(draft.description, (written) =>
      this.unsaved.typed({ ...draft, description: written }),
    );
    // Undefined means the user left without submitting. The empty set then records the old draft
    // again, replacing the copy with the abandoned text; an empty string is a real answer and
    // clears the description.
    this.set(description === undefined ? {} : { description });
  });

  private changeAlbum = oneAtATime(async () => {
    // The login may end while pictures are being added.
    this.set({});
    // The editor adds to and removes from this very array, so there is no result to take over; the
    // set that follows records the new state and redraws the count.
    await editAlbum(this.draft.album);
    this.set({});
  });

  private changeFiles = oneAtATime(async () => {
    // As with the album, the array is changed in place and only needs recording afterwards.
    await editFiles(this.draft.files);
    this.set({});
  });

  private addFirstFile = (file: Attachment) => {
    // The new list has to be in the draft before changeFiles runs, because that passes on whatever
    // array the draft holds at that moment.
    this.set({ files: [file] });
    void this.changeFiles();
  };

  /**
   * Takes 0 from the button that stores the product and 1 from the one that publishes it. The
   * missing fields are marked before the check, so they show even when the save stops at the first
   * problem.
   */
  private save = oneAtATime(async (iStatus: NewProduct['iStatus']) => {
    const { page, draft } = this;
    this.isChecked = true;
    this.update();
    const problem = problemOf(draft, seesOrganisations());
    if (problem) {
      showProblem(problem, page.container, 'error');
      return;
    }
    // Without an id the record counts as new, both for the request and for what send is told about
    // the outcome.
    const id = page.query.commodity?.id;
    const newProduct = JSON.stringify(toProduct(draft, iStatus, id));
    const writing = { url: router.HTTP_PRODUCT_UPDATEPRODUCT, params: { newProduct }, isNew: !id };
    await this.unsaved.send(writing, t('保存成功'), page, { isAdded: !id });
  });

  view() {
    // Without corpAutData there is no right to check and publishing is offered. Otherwise the
    // right decides, and when it is lacking the store button loses its soft look, being the only
    // one left.
    const mayPublish = !session.corpAutData || ownRights().productPulish;
    return html`
      ${navbar({ title: t('新增商品') })}
      <div class="page-content">
        <section class="card">${this.identity()} ${this.classification()} ${this.units()} ${this.terms()}</section>
        ${this.parameters()} ${this.presentation()}
      </div>
      <div class="bottom-bar">
        <button class="button wide ${mayPublish ? 'soft' : ''}" @click=${() => this.save(0)}>${t('放入仓库')}</button>
        ${when(
          mayPublish,
          () => html`<button class="button wide" @click=${() => this.save(1)}>${t('立即发布')}</button>`,
        )}
      </div>`;
  }

  /**
   * Binds a text field to the draft key of the same name. What is in rest is spread last and can
   * therefore replace the defaults.
   */
  private typed(name: TextName, label: string, rest: Partial<Parameters<typeof textField>[0]> = {}) {
    const value = this.draft[name];
    const changed = (text: string) => this.set({ [name]: text });
    return textField({ name, label, value, changed, isChecked: this.isChecked, ...rest });
  }

  private chosen(label: string, value: string | undefined, choose: () => void, required = false) {
    // A choice not yet made is shown as an empty text, and isChecked is passed along so that a
    // required one can be marked after a try to save.
    return choiceField({ label, value: value ?? '', choose, required, isChecked: this.isChecked });
  }

  private identity() {
    const organisation = () => this.chosen(t('所属组织'), this.draft.organisation?.text, this.chooseOrganisation, true);
    return html`
      ${when(seesOrganisations(), organisation)} ${this.typed('cCode', t('商品编码'), { required: true, keyboard: 'code' })}
      ${this.typed('cName', t('商品名称'), { required: true, long: true })}
      ${this.typed('cBarCode', t('商品条形码'), { keyboard: 'code' })}
      ${this.typed('titleMemo', t('卖点'), { long: true })}`;
  }

  private classification() {
    const { productClass, template, secondaryClasses } = this.draft;
    return html`
      ${this.chosen(t('商品分类'), productClass?.name, this.chooseClass, true)}
      ${this.chosen(t('规格模版'), template?.cName, this.chooseTemplate)}
      ${choiceField({
        label: t('辅助商品分类'),
        value: secondaryClasses?.name ?? '',
        placeholder: t('请选择(可多选)'),
        choose: this.chooseSecondaryClasses,
      })}`;
  }

  private units() {
    const auxiliary = () => html`
      ${this.chosen(t('销售数量单位'), this.draft.auxUnit?.text, this.chooseAuxUnit)}
      ${this.typed('conversionRate', t('销售数量换算率'), { keyboard: 'decimal', decimals: 6 })}`;
    return html`
      ${this.chosen(t('计价数量单位'), this.draft.unit?.text, this.chooseUnit, true)}
      ${when(option('OPENAUXUNIT'), auxiliary)}`;
  }

  private terms() {
    const { unit, isRecommended } = this.draft;
    // Without a price precision both values are undefined, and rounded then returns the price as
    // typed.
    const { unitPricePrecision, unitPriceRoundType } = session.pricePrecision ?? {};
    const number = (name: 'price' | 'minimum', label: string, precision?: number, roundType?: number) =>
      this.typed(name, label, {
        keyboard: 'decimal',
        // What is rounded has more decimals first.
        decimals: Number.POSITIVE_INFINITY,
        // Rounding waits until the field is left. With precision 2 and round type 1, a price of
        // 1.239 becomes 1.23 and a toast names the new value; a text that needs no rounding
        // returns early, without redraw or toast.
        left: () => {
          const right = rounded(this.draft[name], precision, roundType);
          if (right === this.draft[name]) return;
          this.set({ [name]: right });
          toast(t('{0}已改为{1}', label, right), 'tips');
        },
      });
    return html`
      ${this.typed('cERPCode', t('ERP产品编码'), { keyboard: 'code' })}
      ${number('price', t('销售价格'), unitPricePrecision, unitPriceRoundType)}
      ${number('minimum', t('起订量'), unit && decimalsOf(unit), unit?.unitRoundType)}
      ${this.typed('order', t('排序号'), { keyboard: 'integer' })}
      ${switchField(t('是否推荐商品'), isRecommended, (on) => this.set({ isRecommended: on }))}`;
  }

  private parameters() {
    const { template, parameters } = this.draft;
    // Groups without parameters are left out so that no bare heading appears; without a template
    // the list is empty and the whole card is omitted.
    const groups = template?.lsParamGroups?.filter(({ lsParams }) => lsParams?.length) ?? [];
    const row = ({ id, cName }: { id: number; cName: string }) =>
      textField({
        label: cName,
        value: parameters[id] ?? '',
        // Texts are kept by parameter id and stay in the draft when the template changes, but
        // toProduct reads only the ids of the template then chosen.
        changed: (text) => this.set({ parameters: { ...parameters, [id]: text } }),
      });
    return when(
      groups.length > 0,
      () => html`
        <section class="card">
          <h2 class="card-title">${t('商品参数')}</h2>
          ${groups.map(({ cName, lsParams = [] }) => html`<h3 class="parameter-group">${cName}</h3>${lsParams.map(row)}`)}
        </section>`,
    );
  }

  private presentation() {
    const { description, album, files } = this.draft;
    // An empty description stays an empty value here, which leaves room for the placeholder.
    const written = description && t('已添加');
    return html`
      <section class="card">
        ${choiceField({ label: t('商品描述'), value: written, placeholder: t('添加'), choose: this.describe })}
      </section>
      <section class="card">
        ${choiceField({ label: t('商品图册({0})', album.length), value: '', placeholder: t('上传'), choose: this.changeAlbum })}
      </section>
      <section class="card">
        ${filesField({ count: files.length, hint: t('上传'), uploaded: this.addFirstFile, open: this.changeFiles })}
      </section>`;
  }
}
publish({ AddCommodityController });
