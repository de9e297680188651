import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { type Page, Screen } from '../../app/Screen';
import { session } from '../../app/session';
import { back, currentPage, leave } from '../../app/views';
import type { KeptClass } from '../../records/product';
import { UnsavedForm } from '../../services/business/UnsavedForm';
import { addPicture } from '../../services/device/pictures';
import { chooseOption } from '../../services/pickers/corpPages/options/chooseOption';
import { chooseNodes } from '../../services/pickers/corpPages/tree/chooseNodes';
import { classPicture } from '../../services/pickers/corpPages/tree/classLook';
import {
  choiceField,
  html,
  icon,
  loadFailed,
  navbar,
  once,
  showError,
  showMissing,
  shownField,
  skeletonRows,
  switchField,
  textField,
  texts,
  toast,
  when,
} from '../../services/ui';

const t = texts('corpPages', 'treeCommodityAdd');

const MAX_NAME = 20;
const MAX_DEPTH = 3;
const ON_SHELF = 1;

type Draft = Partial<Omit<KeptClass, 'iOrder'>> & { iOrder?: number | string };

/** A class of products: to look at, to change, or a new one. */
export class TreeCommodityAddController extends Screen {
  /** Absent until it has been read. */
  private one?: Draft;
  private readonly unsaved = new UnsavedForm<Draft>();
  private hasFailed = false;
  private isEditing = false;
  /** The user has tried to save: what is missing shows. */
  private isChecked = false;

  pageInit({ query: { id, action } }: Page) {
    const unsaved = this.unsaved.open(id);
    this.one = unsaved ?? (id ? undefined : { iStatus: ON_SHELF });
    this.isEditing = action !== 'view' || !!unsaved;
    this.isChecked = false;
    if (!this.one) void this.load();
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  protected async load() {
    const { page } = this;
    const { id, pid, pName } = page.query;
    this.hasFailed = false;
    this.update();
    const reply = await rest.getJSON<KeptClass>({
      url: router.HTTP_PRODUCT_GETCLASS,
      params: { id },
      isAwaited: true,
      error: (failure) => {
        showError(failure);
        if (page === currentPage()) void back();
      },
    });
    if (page !== this.page) return;
    this.one = reply?.data;
    this.hasFailed = !reply;
    if (this.one && pid) this.one.oParentClass = { id: Number(pid), cName: pName };
    this.update();
  }

  private set(part: Draft) {
    Object.assign(this.one!, part);
    this.unsaved.typed(this.one!);
    this.update();
  }

  private changePicture = once(async () => {
    const { one } = this;
    const file = await addPicture('mf/uploadImage', 'productclass');
    if (file && one === this.one) this.set({ cImgUrl: file.cUrl });
  });

  private chooseParent = once(async () => {
    const selected = { id: this.one?.iParentId };
    const query = { key: 'parentId', finalSelection: false, maxDepth: MAX_DEPTH - 1, selected };
    const parent = await chooseNodes('productClass', query);
    if (!parent) return;
    const id = Number(parent.id) || undefined;
    this.set({ iParentId: id, oParentClass: id ? { id, cName: parent.name } : undefined });
  });

  private chooseTemplate = once(async () => {
    const template = await chooseOption('productClassTemplate', { current: this.one?.iSPTemplateId });
    if (template) this.set({ iSPTemplateId: Number(template.id), speciTplName: template.text });
  });

  private problem({ cName = '', cCode }: Draft): string | undefined {
    if (!cName) return t('分类名称不能为空');
    if ([...cName].length > MAX_NAME) return t('分类名称不能超过20位');
    return cCode ? undefined : t('分类编码不能为空');
  }

  private save = once(async () => {
    const { page, one } = this;
    if (!one) return;
    this.isChecked = true;
    this.update();
    const problem = this.problem(one);
    if (problem) {
      toast(problem, 'error');
      showMissing(page.container);
      return;
    }
    const { id, iParentId, cImgUrl, cName, cCode, iSPTemplateId, iOrder, iStatus } = one;
    const saved = await rest.postData({
      url: router.HTTP_PRODUCT_SAVEPRODUCTCLASS,
      params: {
        productClass: {
          id,
          iParentId: iParentId || undefined,
          cImgUrl: cImgUrl || undefined,
          cName,
          cCode,
          iSPTemplateId,
          iOrder: iOrder === '' ? undefined : iOrder,
          iStatus: iStatus === 0 ? 0 : ON_SHELF,
        },
      },
      showPreloader: true,
      error: showError,
    });
    if (!saved) return;
    toast(t('保存成功'), 'success');
    await leave(page);
  });

  private remove = once(async () => {
    const { page, one } = this;
    const url = router.HTTP_PRODUCT_DELCLASS;
    if (!(await rest.postData({ url, params: { id: one?.id }, showPreloader: true, error: showError }))) return;
    toast(t('删除成功'), 'success');
    await leave(page);
  });

  protected edit = () => {
    this.isEditing = true;
    this.update();
  };

  private get title(): string {
    if (!this.isEditing) return t('商品分类详情');
    return this.page.query.id ? t('编辑商品分类') : t('新增商品分类');
  }

  view() {
    const { one, isEditing } = this;
    const mayChange = one && !isEditing && !session.context?.isProductCenterEnv;
    const content = () => {
      if (this.hasFailed) return loadFailed(() => this.load());
      if (!one) return skeletonRows();
      return isEditing ? this.form(one) : this.shown(one);
    };
    const edit = () => html`<button class="navbar-link" @click=${this.edit}>${t('编辑')}</button>`;
    return html`
      ${navbar({ title: this.title, right: html`${when(mayChange, edit)}` })}
      <div class="page-content">
        ${content()}
        ${when(
          mayChange,
          () => html`
            <div class="card"><button class="button danger wide" @click=${this.remove}>${t('删除分类')}</button></div>`,
        )}
      </div>
      ${when(
        one && isEditing,
        () => html`
          <div class="bottom-bar"><button class="button wide" @click=${this.save}>${t('保存')}</button></div>`,
      )}`;
  }

  private picture(address?: string) {
    return html`
      <span class="field-label">${t('分类图片')}</span>
      <span class="field-value"><span class="class-picture">${classPicture(address)}</span></span>`;
  }

  private shown({ cImgUrl, oParentClass, cName, cCode, speciTplName, iOrder, iStatus }: Draft) {
    const row = (label: string, value: number | string = '') => shownField({ label, value: String(value) });
    return html`
      <section class="card">
        <div class="field">${this.picture(cImgUrl)}</div>
        ${row(t('上级分类'), oParentClass?.cName || t('无'))} ${row(t('分类名称'), cName)} ${row(t('分类编码'), cCode)}
        ${row(t('规格模版'), speciTplName)} ${row(t('排序号'), iOrder)}
        ${row(t('是否上架'), iStatus === 0 ? t('否') : t('是'))}
      </section>`;
  }

  private form(one: Draft) {
    const required = (value?: string) => ({ required: true, missing: this.isChecked && !value });
    const parent = { label: t('上级分类'), value: one.oParentClass?.cName ?? '' };
    return html`
      <section class="card">
        <button type="button" class="field" @click=${this.changePicture}>
          ${this.picture(one.cImgUrl)}${icon('camera')}
        </button>
        ${
          one.id
            ? shownField({ ...parent, value: parent.value || t('无') })
            : choiceField({ ...parent, choose: this.chooseParent })
        }
        ${textField({
          ...required(one.cName),
          label: t('分类名称'),
          name: 'cName',
          value: one.cName ?? '',
          long: true,
          changed: (cName) => this.set({ cName }),
        })}
        ${textField({
          ...required(one.cCode),
          label: t('分类编码'),
          name: 'cCode',
          value: one.cCode ?? '',
          keyboard: 'code',
          changed: (cCode) => this.set({ cCode }),
        })}
        ${choiceField({ label: t('规格模版'), value: one.speciTplName ?? '', choose: this.chooseTemplate })}
        ${textField({
          label: t('排序号'),
          name: 'iOrder',
          value: String(one.iOrder ?? ''),
          keyboard: 'integer',
          changed: (iOrder) => this.set({ iOrder }),
        })}
        ${switchField(t('是否上架'), one.iStatus !== 0, (on) => this.set({ iStatus: on ? ON_SHELF : 0 }))}
      </section>`;
  }
}
publish({ treeCommodityAddController: TreeCommodityAddController });
