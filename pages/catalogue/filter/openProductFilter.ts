/*
 * Opens the side panel in which a product list is narrowed by brand, class, specification and
 * parameter values. New choices gather in `chosen`, while `inForce` holds what applied before;
 * "完成" merges the two, hands the result to `change` and then calls `done`. Another class makes
 * `loadFilters` fetch rows and brands anew, after which `keepOffered` drops choices that the class
 * doesn't have. The panel draws from these local variables, so handlers call `panel.update()` once
 * they have changed them.
 */
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { Brand, BrandGroup, SpecItem } from '../../../records/product';
import { FoldingChips, filterRow } from '../../../services/filters/FoldingChips';
import { fetchBrandGroups, fetchClassBrands, fetchClassTree } from '../../../services/goods/catalogueRequests';
import {
  chips,
  html,
  icon,
  loadFailed,
  nothing,
  openSidePanel,
  openTreePanel,
  pickCell,
  showError,
  skeletonRows,
  texts,
  toast,
} from '../../../services/ui';
import { addChoices, emptyFilter, offeredOf, type ProductFilter } from './productFilter';

const t = texts('pages', 'openProductFilter');

interface ClassFilters {
  specs: { cName: string; lsSpecItem: SpecItem[] }[];
  params: { cName: string; lsParamValues: string[] }[];
}

/** Two rows may have one name, such as "规格": they are told apart by which of them they are. */
const withKeys = <Row extends { cName: string }>(rows: Row[]) =>
  rows.map((row, index) => {
    // Rows named "规格", "颜色", "规格" get the keys "规格 0", "颜色 0" and "规格 1". Choices are stored under
    // these keys, so they fit only while rows of one name keep their order.
    const earlier = rows.slice(0, index).filter(({ cName }) => cName === row.cName);
    return { ...row, key: `${row.cName} ${earlier.length}` };
  });

interface ProductFilterOptions {
  filter: ProductFilter;
  /** Takes over the filter; the list goes on as it is. */
  change: (filter: ProductFilter) => void;
  /** The filter is to be used now. */
  done: () => void;
}

/**
 * The `undefined` of a failed request is taken out, since the panel notes that case as 'failed'.
 */
type Offered = NonNullable<Awaited<ReturnType<typeof fetchClassFilters>>>;

/** More brands than this stand on a screen of their own. */
const FEW_BRANDS = 6;

/**
 * The value of the "全部品牌" chip, which stands among real brand ids and so mustn't be one of them.
 */
const ALL_BRANDS = -1;

async function fetchClassFilters(id?: number | string) {
  const reply = await rest.getJSON<Partial<ClassFilters> | null>({
    url: router.HTTP_PRODUCT_GETCLASSFILTERS,
    params: { id },
    error: showError,
  });
  // No reply is a failure and shows as such; a reply without data merely gives no rows.
  if (!reply) return undefined;
  const { specs = [], params = [] } = reply.data ?? {};
  return {
    specs: withKeys(specs.filter(({ lsSpecItem }) => lsSpecItem)),
    params: withKeys(params.filter(({ lsParamValues }) => lsParamValues)),
  };
}

/** These brands, and those of the others that aren't among them. */
const withOthers = (brands: Brand[], others: Brand[]): Brand[] => [
  ...brands,
  ...others.filter(({ id }) => !brands.some((brand) => brand.id === id)),
];

/** Opens the filter of a product list. Nothing changes before "完成", but for "清空". */
export function openProductFilter({ filter, change, done }: ProductFilterOptions): void {
  // The filter that applied when the panel opened. Tapping a chip leaves it alone; only clearing
  // and a change of class alter it.
  let inForce = filter;
  let offered: Offered | 'failed' | undefined;
  let brands: Brand[] = [];
  /** What has been chosen since the panel opened. */
  let chosen: ProductFilter = { ...emptyFilter(), category: filter.category, brands: filter.brands };

  // `panel` is assigned further down, so it may be read only inside functions that run later, as
  // here.
  const foldingChips = new FoldingChips(() => panel.update());

  // Gives a new array and leaves the old one as it was: [3, 5] with 5 becomes [3], with 7 it
  // becomes [3, 5, 7].
  const toggle = <Value>(values: Value[] = [], value: Value) =>
    values.includes(value) ? values.filter((one) => one !== value) : [...values, value];

  /** Earlier choices are named beside the title: they hold until all are cleared. */
  function choiceRow<Value extends number | string>(
    kind: 'specItems' | 'paramValues',
    { key, cName }: { key: string; cName: string },
    items: { value: Value; text: string }[],
  ) {
    // `kept` only feeds the note beside the title, while `marked` lights the chips. An earlier
    // choice therefore shows as an unlit chip and can't be taken back singly.
    const kept = (inForce[kind][key] ?? []) as Value[];
    const marked = (chosen[kind][key] ?? []) as Value[];
    const tapped = (value: Value) => {
      chosen = { ...chosen, [kind]: { ...chosen[kind], [key]: toggle(marked, value) } };
      panel.update();
    };
    const earlier = items.filter(({ value }) => kept.includes(value)).map(({ text }) => text);
    return foldingChips.row({
      title: cName,
      note: earlier.length > 0 ? `${t('已选')} ${earlier.join('、')}` : undefined,
      items,
      isOn: (value) => marked.includes(value),
      tapped,
    });
  }

  function brandRow() {
    if (brands.length === 0) return nothing;
    const brandIds = chosen.brands.map(({ id }) => id);
    const isFew = brands.length <= FEW_BRANDS;
    // Of 8 brands the first 5 are shown, and the "全部品牌" chip makes six. A chosen brand further
    // down is added, or its choice couldn't be seen.
    const shown = isFew ? brands : brands.filter(({ id }, index) => index < FEW_BRANDS - 1 || brandIds.includes(id));
    const items = shown.map(({ id, name }) => ({ value: id, text: name }));
    if (!isFew) items.push({ value: ALL_BRANDS, text: t('全部品牌') });
    const tapped = (id: number) => {
      if (id === ALL_BRANDS) {
        chooseBrands(brandIds, (picked) => {
          // The full list may bring brands that this class didn't offer. They have to join
          // `brands`, because the next tap on a chip rebuilds the choice from that list and would
          // lose them.
          brands = withOthers(brands, picked);
          chosen.brands = picked;
          panel.update();
        });
        return;
      }
      const marked = toggle(brandIds, id);
      chosen.brands = brands.filter((brand) => marked.includes(brand.id));
      panel.update();
    };
    return filterRow(t('品牌'), chips({ items, isOn: (id) => brandIds.includes(id), tapped }));
  }

  const offeredRows = ({ specs, params }: Offered) => [
    ...specs.map((row) =>
      choiceRow(
        'specItems',
        row,
        row.lsSpecItem.map(({ id, cSpecItemName }) => ({ value: id, text: cSpecItemName })),
      ),
    ),
    ...params.map((row) =>
      choiceRow(
        'paramValues',
        row,
        row.lsParamValues.map((value) => ({ value, text: value })),
      ),
    ),
  ];

  const openClasses = () =>
    openTreePanel({
      title: t('选择商品分类'),
      all: t('全部分类'),
      current: chosen.category?.id,
      load: fetchClassTree,
      choose: (node) => chooseClass(node && { id: node.item.id, name: node.name }),
    });

  function chooseClass(category: ProductFilter['category']) {
    // The same class again, or none again, needs no new request.
    if (category?.id === chosen.category?.id) return;
    chosen.category = category;
    void loadFilters();
  }

  /** With what only another class has, nothing would be found. */
  function keepOffered({ specs, params }: Offered) {
    // Lists what is on offer by row key. A row that is missing here loses all its choices in
    // `offeredOf`.
    const items = Object.fromEntries(specs.map(({ key, lsSpecItem }) => [key, lsSpecItem.map(({ id }) => id)]));
    const values = Object.fromEntries(params.map(({ key, lsParamValues }) => [key, lsParamValues]));
    const kept = (before: ProductFilter): ProductFilter => ({
      ...before,
      specItems: offeredOf(before.specItems, items),
      paramValues: offeredOf(before.paramValues, values),
    });
    // Both have to be cut down, as `finish` merges them and an old value would otherwise return
    // with `inForce`.
    chosen = kept(chosen);
    inForce = kept(inForce);
  }

  // `offered` has three states: undefined while loading, 'failed' with a way to try again, or the
  // rows themselves.
  const content = () => html`
    ${brandRow()}
    <button class="cell filter-class" @click=${openClasses}>
      <span class="cell-text">${t('商品分类')}</span>
      <span class="cell-value">${chosen.category?.name ?? t('全部')}</span>${icon('chevron-right')}
    </button>
    ${offered === 'failed' ? loadFailed(loadFilters) : offered ? offeredRows(offered) : skeletonRows(4)}`;

  async function loadFilters() {
    // Remembered so that the answer can be matched with the class that is chosen when it arrives.
    const classId = chosen.category?.id;
    offered = undefined;
    panel.update();
    // Without a class no brands are requested, and only those already chosen appear.
    const [filters, found] = await Promise.all([
      fetchClassFilters(classId),
      classId ? fetchClassBrands([classId]) : [],
    ]);
    // Another class was picked meanwhile; its own call fills the panel, and this late answer
    // mustn't overwrite it.
    if (classId !== chosen.category?.id) return;
    offered = filters ?? 'failed';
    // After a failure the choices stay as they are, since nothing is known about what is on offer.
    if (filters) keepOffered(filters);
    brands = withOthers(found, chosen.brands);
    panel.update();
  }

  // The list's filter is emptied at once, but `done` isn't called and the panel stays open.
  const clear = () => {
    change(emptyFilter());
    inForce = emptyFilter();
    // The class is kept for a moment so that `chooseClass` sees a difference and loads the rows
    // for all classes; with no class chosen it does nothing.
    chosen = { ...emptyFilter(), category: chosen.category };
    chooseClass(undefined);
    panel.update();
  };

  // Specification and parameter values add to the earlier ones: 3 in force and 5 chosen give [3,
  // 5]. Brands and class replace theirs, which is why `chosen` began with them.
  const finish = () => {
    change({
      specItems: addChoices(inForce.specItems, chosen.specItems),
      paramValues: addChoices(inForce.paramValues, chosen.paramValues),
      brands: chosen.brands,
      category: chosen.category,
    });
    panel.close();
    done();
  };

  const panel = openSidePanel({
    title: t('筛选'),
    content,
    buttons: () => html`
      <button class="button soft" @click=${clear}>${t('清空')}</button>
      <button class="button" @click=${finish}>${t('完成')}</button>`,
  });

  // Must come after `panel` is assigned, because `loadFilters` calls `panel.update()` before it
  // first waits.
  void loadFilters();
}

/** Shows all brands by their first letter over the filter. */
function chooseBrands(current: number[], choose: (brands: Brand[]) => void): void {
  let groups: BrandGroup[] | undefined;
  const picked = new Set(current);
  const toggle = ({ id }: Brand) => {
    // `delete` tells whether the id was there, so a single call both tests and removes it.
    if (!picked.delete(id)) picked.add(id);
    panel.update();
  };
  const finish = () => {
    // The result follows the order of the groups. A current brand that no group lists isn't handed
    // back.
    const brands = (groups ?? []).flatMap(({ brandList }) => brandList).filter(({ id }) => picked.has(id));
    if (brands.length === 0) {
      toast(t('请选择品牌信息'), 'tips');
      return;
    }
    panel.close();
    choose(brands);
  };
  const group = ({ initialLetter, brandList }: BrandGroup) => html`
    <h3 class="letter">${initialLetter}</h3>
    <div class="card">
      ${brandList.map((brand) =>
        pickCell({ key: brand.id, name: brand.name, chosen: picked.has(brand.id) }, () => toggle(brand), true),
      )}
    </div>`;
  const panel = openSidePanel({
    title: t('品牌列表'),
    content: () => (groups ? html`${groups.map(group)}` : skeletonRows()),
    buttons: () => html`<button class="button" ?disabled=${!groups} @click=${finish}>${t('确定')}</button>`,
  });
  // If the brands can't be loaded, the panel closes without calling `choose`, and the earlier
  // choice stands.
  void fetchBrandGroups().then((found) => {
    if (!found) {
      panel.close();
      return;
    }
    groups = found;
    panel.update();
  });
}
