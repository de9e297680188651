/*
 * Shows the product classes as a tree built from one flat list. The list is fetched whole through
 * PagedList, rows turns it into nodes by their child classes, and a tap on a node opens the class
 * page with the class and its parent in the query.
 */
import { publish } from '../../app/pageLoader';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { open } from '../../app/views';
import type { KeptClass } from '../../records/product';
import { classLook } from '../../services/pickers/corpPages/tree/classLook';
import { fetchWhole, RecordListScreen } from '../../services/screens/RecordListScreen';
import { flatten, icon, PagedList, texts, toTree, treeList } from '../../services/ui';

const t = texts('corpPages', 'treeCommodityList');

const openClass = (query: Record<string, string>) =>
  open(`corpPages/treeCommodityAdd.html?${new URLSearchParams(query)}`);

/** The classes of the supplier's products, for those who keep them. */
export class TreeCommodityListController extends RecordListScreen<KeptClass> {
  /**
   * Shared with treeList across redraws, so it must stay the same set; pageInit empties it instead
   * of replacing it.
   */
  private opened = new Set<string>();
  protected readonly list = new PagedList<KeptClass>(
    () => fetchWhole(router.HTTP_PRODUCT_GETCLASSES),
    () => this.update(),
  );

  override pageInit() {
    super.pageInit();
    this.opened.clear();
  }

  protected words() {
    return { title: t('商品分类'), icon: icon('layout-grid'), none: t('还没有商品分类') };
  }

  protected override get mayAdd() {
    // Without a session context this is true as well, since undefined is negated.
    return !session.context?.isProductCenterEnv;
  }

  protected add() {
    void openClass({ action: 'add' });
  }

  protected rows(classes: KeptClass[]) {
    const nodes = toTree(classes, 'lsChildClass');
    return treeList({
      nodes,
      opened: this.opened,
      update: () => this.update(),
      look: ({ item }) => classLook(item),
      choose: ({ id, item }) => {
        // A class whose iParentId matches no node goes out with an empty pid and pName.
        const parent = flatten(nodes).find((node) => node.item.id === item.iParentId);
        void openClass({ action: 'view', id, pid: parent?.id ?? '', pName: parent?.name ?? '' });
      },
    });
  }
}
publish({ TreeCommodityListController });
