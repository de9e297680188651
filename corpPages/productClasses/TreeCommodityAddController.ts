/*
 * Shows, adds, changes and deletes a class of products by filling in the hooks of RecordEditor.
 * The draft comes from begin or fetch, is altered through set, checked by problem and cut down by
 * saving to the fields that are sent. Parent and template each have an id to send and a name to
 * show, which the pickers set together.
 */
import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { session } from '../../app/session';
import type { KeptClass } from '../../records/product';
import { addPicture } from '../../services/device/pictures';
import { chooseOption } from '../../services/pickers/corpPages/options/chooseOption';
import { chooseNodes } from '../../services/pickers/corpPages/tree/chooseNodes';
import { classPicture } from '../../services/pickers/corpPages/tree/classLook';
import { RecordEditor } from '../../services/screens/RecordEditor';
import { choiceField, html, icon, oneAtATime, shownField, switchField, textField, texts } from '../../services/ui';

const t = texts('corpPages', 'treeCommodityAdd');

const MAX_NAME = 20;
const MAX_DEPTH = 3;
/**
 * The other status is 0. Whatever is not 0, undefined included, counts as on the shelf when the
 * class is shown, edited and saved.
 */
const ON_SHELF = 1;

/**
 * The field for iOrder hands back text, so the draft has to hold that as well as a number.
 */
type Draft = Partial<Omit<KeptClass, 'iOrder'>> & { iOrder?: number | string | null };

/** A class of products: to look at, to change, or a new one. */
export class TreeCommodityAddController extends RecordEditor<Draft> {
  protected words() {
    return {
      add: t('新增商品分类'),
      edit: t('编辑商品分类'),
      show: t('商品分类详情'),
      save: t('保存'),
      saved: t('保存成功'),
      remove: t('删除分类'),
    };
  }

  protected override get mayChange() {
    return !session.context?.isProductCenterEnv;
  }

  protected begin() {
    return { iStatus: ON_SHELF };
  }

  protected async fetch() {
    const { id, pid, pName } = this.page.query;
    const url = router.HTTP_PRODUCT_GETCLASS;
    const reply = await rest.getJSON<KeptClass | null>({ url, params: { id }, isAwaited: true, error: this.refused });
    // A missing reply is passed on as it came, and one without a class becomes null.
    if (!reply?.data) return reply && null;
    // A pid in the query replaces the parent that is shown, with the name that came along with it.
    // iParentId, which saving sends, stays as loaded. The query's pid is made a number to fit the
    // type of the id.
    return { ...reply.data, ...(pid && { oParentClass: { id: Number(pid), cName: pName } }) };
  }

  private changePicture = oneAtATime(async () => {
    const { data } = this;
    const file = await addPicture('mf/uploadImage', 'productclass');
    // data can become another object while the picture is being added. The picture was meant for
    // the former one and is then dropped.
    if (file && data === this.data) this.set({ cImgUrl: file.cUrl });
  });

  private chooseParent = oneAtATime(async () => {
    const selected = { id: this.data?.iParentId };
    // The parent may lie at depth 3 - 1 = 2 at most, which leaves the third level for the class
    // itself.
    const query = { key: 'parentId', finalSelection: false, maxDepth: MAX_DEPTH - 1, selected };
    const parent = await chooseNodes('productClass', query);
    // A tap on the present one keeps it; "无" is a choice of its own.
    if (!parent?.id) return;
    // An id of "0" is truthy as text and passes the check above, but as a number it is 0 and so
    // becomes undefined. That clears both the id and the parent shown.
    const id = Number(parent.id) || undefined;
    this.set({ iParentId: id, oParentClass: id ? { id, cName: parent.name } : undefined });
  });

  private chooseTemplate = oneAtATime(async () => {
    const current = this.data?.iSPTemplateId;
    const template = await chooseOption('productClassTemplate', { current, isOptional: true });
    // No template at all means that nothing was chosen, and the draft stays. A template with an
    // empty id is a choice too, and clears the id and the name.
    if (!template) return;
    const { id, text } = template;
    this.set({ iSPTemplateId: id ? Number(id) : undefined, speciTplName: id && text });
  });

  protected problem({ cName = '', cCode }: Draft): string | undefined {
    if (!cName.trim()) return t('分类名称不能为空');
    // Spreading the name counts code points, so a rare character or an emoji that takes up two
    // units of length counts as one.
    if ([...cName].length > MAX_NAME) return t('分类名称不能超过20位');
    return cCode?.trim() ? undefined : t('分类编码不能为空');
  }

  protected saving({ id, iParentId, cImgUrl, cName, cCode, iSPTemplateId, iOrder, iStatus }: Draft) {
    // oParentClass and speciTplName are for show and stay behind. An empty picture, parent or
    // template is sent as undefined. iOrder is tested more narrowly, because 0 is a valid place in
    // the order: only empty text, null and undefined are left out.
    const productClass = {
      id,
      iParentId: iParentId || undefined,
      cImgUrl: cImgUrl || undefined,
      cName,
      cCode,
      iSPTemplateId: iSPTemplateId || undefined,
      iOrder: iOrder === '' ? undefined : (iOrder ?? undefined),
      iStatus: iStatus === 0 ? 0 : ON_SHELF,
    };
    return { url: router.HTTP_PRODUCT_SAVEPRODUCTCLASS, params: { productClass } };
  }

  protected override deleting({ id }: Draft) {
    return { url: router.HTTP_PRODUCT_DELCLASS, params: { id } };
  }

  /**
   * Used by both shown and form; only the form puts it into a button that changes the picture.
   */
  private picture(address?: string) {
    return html`
      <span class="field-label">${t('分类图片')}</span>
      <span class="field-value"><span class="class-picture">${classPicture(address)}</span></span>`;
  }

  protected override shown({ cImgUrl, oParentClass, cName, cCode, speciTplName, iOrder, iStatus }: Draft) {
    return html`
      <section class="card">
        <div class="field">${this.picture(cImgUrl)}</div>
        ${shownField(t('上级分类'), oParentClass?.cName || t('无'))} ${shownField(t('分类名称'), cName)}
        ${shownField(t('分类编码'), cCode)}
        ${shownField(t('规格模版'), speciTplName)} ${shownField(t('排序号'), iOrder)}
        ${shownField(t('是否上架'), iStatus === 0 ? t('否') : t('是'))}
      </section>`;
  }

  protected form(one: Draft) {
    // The parent can be chosen only while the class is new. Once it has an id, the parent is shown
    // as plain text.
    const parent = { label: t('上级分类'), value: one.oParentClass?.cName ?? '' };
    return html`
      <section class="card">
        <button type="button" class="field" @click=${this.changePicture}>
          ${this.picture(one.cImgUrl)}${icon('camera')}
        </button>
        ${
          one.id
            ? shownField(parent.label, parent.value || t('无'))
            : choiceField({ ...parent, choose: this.chooseParent })
        }
        ${textField({
          ...this.required,
          label: t('分类名称'),
          name: 'cName',
          value: one.cName ?? '',
          long: true,
          changed: (cName) => this.set({ cName }),
        })}
        ${textField({
          ...this.required,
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
