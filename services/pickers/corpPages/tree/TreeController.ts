/*
 * Shows a tree of master data, lets nodes be ticked and hands back what `toResult` makes of the
 * ticks. `pageInit` settles the query and resets the state, then `load` fills `nodes`; until then
 * the view shows a skeleton or, after a failure, a retry. In a single choice the first tap hands
 * back at once, otherwise a button does. Ticks are kept as ids apart from the nodes, so a search
 * that hides a node doesn't lose its tick.
 */
import { publish } from '../../../../app/pageLoader';
import { rest } from '../../../../app/rest';
import { type Page, Screen } from '../../../../app/Screen';
import { back } from '../../../../app/views';
import {
  bottomButton,
  empty,
  flatten,
  html,
  icon,
  loadFailed,
  navbar,
  nothing,
  pickCell,
  searchBar,
  searchTree,
  skeletonRows,
  texts,
  treeList,
} from '../../../ui';
import { anything, toSearch } from '../../keyword';
import {
  type Item,
  NONE,
  type Node,
  readSelected,
  readTree,
  type TreeQuery,
  tick,
  toResult,
  treeKinds,
} from './choice';
import { classLook } from './classLook';

const t = texts('services', 'tree');

/** One node or several of a tree of master data. */
export class TreeController extends Screen {
  private query: TreeQuery = {};
  private nodes?: Node[];
  private ticks = new Set<string>();
  private hasFailed = false;
  private opened = new Set<string>();
  private keyword = '';
  private finds = anything;
  /**
   * Set once a result is on its way, so that a second tap can't change the ticks or go back twice.
   */
  private isDone = false;

  pageInit(page: Page) {
    // The defaults replace just what is undefined; an explicit false stays.
    const { finalSelection = true, singleSelection = true, showNone = true } = page.query;
    this.query = { ...page.query, finalSelection, singleSelection, showNone };
    this.nodes = undefined;
    this.ticks = readSelected(this.query.selected);
    this.opened = new Set();
    this.keyword = '';
    this.finds = anything;
    this.isDone = false;
    void this.load(page);
  }

  private async load(page: Page) {
    const kind = treeKinds()[this.query.type ?? ''];
    // An unknown type requests nothing, and the view leaves out search field and tree.
    if (!kind) return;
    this.hasFailed = false;
    const reply = await rest.getJSON<Item[] | null>({ url: kind.url, params: kind.params, isAwaited: true });
    // The screen may show another page by now, whose nodes this reply must not replace.
    if (page !== this.page) return;
    this.hasFailed = !reply;
    if (reply) this.nodes = readTree(this.query, reply.data);
    this.update();
  }

  private retry() {
    // `load` clears `hasFailed` before it first waits, so the update that follows already draws
    // the skeleton. The other way round the failure would be drawn again.
    void this.load(this.page);
    this.update();
  }

  /**
   * In a single choice a tap on the node already ticked unticks it and hands back an empty result.
   */
  private choose(id: string) {
    if (this.isDone) return;
    this.ticks = tick(this.ticks, id, Boolean(this.query.singleSelection));
    this.update();
    if (this.query.singleSelection) this.handBack();
  }

  private handBack() {
    this.isDone = true;
    // `nodes` is there by now: both the rows and the button are drawn only after it has been read.
    void back(toResult(this.query, this.nodes!, this.ticks));
  }

  private typed(text: string) {
    this.keyword = text;
    // The present search is passed along because it stays in force while the keyword is no valid
    // expression.
    this.finds = toSearch(text, this.finds);
    this.opened.clear();
    this.update();
  }

  view() {
    const kind = treeKinds()[this.query.type ?? ''];
    const confirm = () => bottomButton(t('确定'), () => this.handBack());
    return html`
      ${navbar({ title: kind?.title ?? '' })}
      ${kind ? searchBar({ value: this.keyword, typed: (text) => this.typed(text) }) : nothing}
      <div class="page-content">${kind ? this.tree() : nothing}</div>
      ${this.nodes && !this.query.singleSelection ? confirm() : nothing}`;
  }

  private tree() {
    if (this.hasFailed) return loadFailed(() => this.retry());
    if (!this.nodes) return skeletonRows();
    const isSearch = this.keyword.trim() !== '';
    const nodes = isSearch ? searchTree(this.nodes, ({ name }) => this.finds(name)) : this.nodes;
    // The row "无" is no node, so a search leaves it out. Without a search it keeps the list on
    // screen even when the tree is empty.
    const hasNone = this.query.showNone && !isSearch;
    if (nodes.length === 0 && !hasNone) {
      return empty({ icon: icon('search-x'), text: t('没有找到相关信息,请您重新搜索!') });
    }
    const several = !this.query.singleSelection;
    const none = () =>
      pickCell({ key: NONE, name: t('无'), chosen: this.ticks.has(NONE) }, () => this.choose(NONE), several);
    return treeList({
      nodes,
      choose: ({ id }) => this.choose(id),
      look: (node) => this.look(node),
      opened: isSearch ? undefined : this.opened,
      update: () => this.update(),
      several,
      head: hasNone ? none() : nothing,
    });
  }

  /**
   * By default nodes with children are marked as fixed. Their summary names the ticked nodes at
   * any depth below: with 11 and 12 ticked under 1, row 1 gets both names.
   */
  private look({ id, isLeaf, children, item }: Node) {
    return {
      ...(this.query.type === 'productClass' ? classLook(item) : undefined),
      chosen: this.ticks.has(id),
      isFixed: this.query.finalSelection && !isLeaf,
      summary: flatten(children)
        .filter((below) => this.ticks.has(below.id))
        .map(({ name }) => name)
        .join(','),
    };
  }
}
publish({ TreeController });
