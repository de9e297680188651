import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { Screen } from '../../app/Screen';
import { session } from '../../app/session';
import { open } from '../../app/views';
import type { KeptClass } from '../../records/product';
import { classLook } from '../../services/pickers/corpPages/tree/classLook';
import {
  empty,
  flatten,
  html,
  icon,
  navbar,
  PagedList,
  pagedContent,
  showError,
  texts,
  toTree,
  treeList,
  when,
} from '../../services/ui';

const t = texts('corpPages', 'treeCommodityList');

const openClass = (query: Record<string, string>) =>
  open(`corpPages/treeCommodityAdd.html?${new URLSearchParams(query)}`);

/** The classes of the supplier's products, for those who keep them. */
export class TreeCommodityListController extends Screen {
  private opened = new Set<string>();
  /** The whole tree is its only page. */
  private readonly list = new PagedList<KeptClass>(
    async () => {
      const url = router.HTTP_PRODUCT_GETCLASSES;
      const reply = await rest.getJSON<KeptClass[] | null>({ url, isAwaited: true, error: showError });
      return reply && { rows: reply.data ?? [], total: reply.data?.length ?? 0 };
    },
    () => this.update(),
  );

  pageInit() {
    this.opened.clear();
    this.list.rows = undefined;
  }

  /** Shows the classes as they are now. */
  afterFromPageBack() {
    void this.list.renew();
  }

  view() {
    const add = () => html`
      <button class="navbar-link" aria-label=${t('新增')} @click=${() => openClass({ action: 'add' })}>
        ${icon('plus')}
      </button>`;
    return html`
      ${navbar({
        title: t('商品分类'),
        right: html`${when(!session.context?.isProductCenterEnv, add)}`,
      })}
      ${pagedContent({
        list: this.list,
        rows: (classes) => this.tree(classes),
        empty: empty({ icon: icon('layout-grid'), text: t('还没有商品分类') }),
        end: '',
      })}`;
  }

  private tree(classes: KeptClass[]) {
    const nodes = toTree(classes, 'lsChildClass');
    return treeList({
      nodes,
      opened: this.opened,
      update: () => this.update(),
      look: ({ item }) => classLook(item, item.cCode),
      choose: ({ id, item }) => {
        const parent = flatten(nodes).find((node) => node.item.id === item.iParentId);
        void openClass({ action: 'view', id, pid: parent?.id ?? '', pName: parent?.name ?? '' });
      },
    });
  }
}
publish({ TreeCommodityListController });
