/*
 * Lists, reads, saves and deletes the units kept in world.units. One save serves new and existing
 * units, told apart by whether an id is sent. isUsed ties the list to the articles: a unit that
 * one of them counts in, as main or auxiliary unit, can't be deleted, nor changed in name,
 * precision or rounding.
 */
import { router } from '../../app/router';
import { regs } from '../../records/patterns';
import type { KeptUnit } from '../../records/unit';
import { checkRight } from '../asker';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import type { World } from '../world';
import { allArticles } from './allArticles';
import { unit } from './articles';
import { assortments } from './assortment';

/** The units in which the catalogue counts. */
export function seed(): KeptUnit[] {
  // The carton unit comes in only through an assortment with perCarton, and the Set drops repeated
  // names.
  const names = new Set(assortments.flatMap(({ unit: name, perCarton }) => (perCarton ? [name, '箱'] : [name])));
  return [...names].map((name) => {
    const { id = 0, cName, ...precision } = unit(name);
    return { id, code: `DW${String(id).padStart(2, '0')}`, name: cName, ...precision };
  });
}

const isUsed = (world: World, id: number): boolean =>
  allArticles(world).some(
    ({ oUnit, lsProductSkus }) =>
      oUnit?.id === id || lsProductSkus.some(({ oProductAuxUnit }) => oProductAuxUnit?.oUnit.id === id),
  );

export function findUnit({ units }: World, id: unknown): KeptUnit {
  const found = units.find((one) => one.id === Number(id));
  if (!found) throw refuse('计量单位不存在');
  return found;
}

type Written = Record<keyof KeptUnit, string | undefined>;

function save({ world, asker, body }: Call<{ unit: Written }>): number {
  checkRight(asker, 'manager', 'measurementUnit');
  const { units } = world;
  const { id, name, code, outSysKey, unitPrecision = '', unitRoundType = '0' } = body.unit;
  const saved = id ? findUnit(world, id) : undefined;
  if (!name) throw refuse('名称不能为空');
  if (unitPrecision && !regs.signlessInt.test(unitPrecision)) throw refuse('精度为整数');
  // The unit being saved is left out, else it would clash with its own name. For a new one saved
  // is undefined, so all units are compared.
  if (units.some((one) => one !== saved && one.name === name)) throw refuse('计量单位名称已存在');
  // The form sends strings, but the kept unit holds numbers. Without the conversion the comparison
  // below would find '2' different from 2 and refuse a harmless save.
  const written = { name, unitPrecision: Number(unitPrecision), unitRoundType: Number(unitRoundType) };
  // The code and outSysKey aren't compared, so they can still be changed while the unit is in use.
  const isSame = saved && Object.entries(written).every(([field, value]) => saved[field as keyof KeptUnit] === value);
  if (saved && !isSame && isUsed(world, saved.id)) throw refuse('该计量单位已被商品使用，只能修改编码');
  const unit: KeptUnit = { id: saved?.id ?? nextId(units), code, outSysKey, ...written };
  // The new object takes the old one's place, so the order of the list stays.
  if (saved) units[units.indexOf(saved)] = unit;
  else units.push(unit);
  return unit.id;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_PRODUCT_GETUNITS, ({ world }) => world.units),
  get(router.HTTP_PRODUCT_GETUNIT, ({ world, query }) => {
    const found = findUnit(world, query.id);
    // Uses the same test as the deletion below, so the button is offered only where deleting would
    // pass.
    return { ...found, isShowDel: !isUsed(world, found.id) };
  }),
  post(router.HTTP_PRODUCT_SAVEUNIT, save),
  post(router.HTTP_PRODUCT_DELUNIT, ({ world, asker, body }: Call<{ id: number }>) => {
    checkRight(asker, 'manager', 'measurementUnit');
    const found = findUnit(world, body.id);
    if (isUsed(world, found.id)) throw refuse('该计量单位已被商品使用，不能删除');
    world.units.splice(world.units.indexOf(found), 1);
  }),
];
