/*
 * Keeps the tree of product classes and lets managers change it. The world holds a flat list in
 * which each class knows only its parent; classTree and toReply work out depth, children and
 * parent names on every read. Both save and remove check everything first and touch the list last,
 * so a refused request leaves it as it was.
 */
import { router } from '../../app/router';
import type { KeptClass } from '../../records/product';
import { checkRight } from '../asker';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import type { World } from '../world';
import { allArticles } from './allArticles';
import { classes } from './articles';
import { templates } from './specTemplates';

/** Where it stands in the tree follows from its parent. */
type StoredClass = Omit<KeptClass, 'iDepth' | 'lsChildClass' | 'speciTplName' | 'oParentClass'>;

/**
 * Counted from the top: a class may go below one whose path has 2 ids, but not below one whose
 * path has 3.
 */
const MAX_DEPTH = 3;

/**
 * Top classes must have undefined as their parent, not 0, because classTree looks for exactly that
 * when it starts. Id 7 gets the code FL007.
 */
export const seed = (): StoredClass[] =>
  [...classes.values()].map(({ id, cName, cImgUrl, iParentId }) => ({
    id,
    cName,
    cCode: `FL${String(id).padStart(3, '0')}`,
    cImgUrl,
    iParentId: iParentId || undefined,
    iOrder: id,
    iStatus: 1,
  }));

/** The classes below one of them; without one, the whole tree. */
export const classTree = (world: World, parentId?: number, iDepth = 1): KeptClass[] =>
  world.classes
    .filter(({ iParentId }) => iParentId === parentId)
    .sort((one, other) => (one.iOrder ?? 0) - (other.iOrder ?? 0))
    .map((one) => ({ ...one, iDepth, lsChildClass: classTree(world, one.id, iDepth + 1) }));

/**
 * Takes ids as text or number. It returns the stored object itself, which save and remove need to
 * find its place with indexOf.
 */
function findClass(world: World, id: unknown): StoredClass {
  const found = world.classes.find((one) => one.id === Number(id));
  if (!found) throw refuse('商品分类不存在');
  return found;
}

/** The ids of the classes that lead to this one, itself the last. */
export function classPath(world: World, id: unknown): number[] {
  // Climbs parent by parent. It comes to an end because save never moves a class, so no loop can
  // arise.
  const { id: own, iParentId } = findClass(world, id);
  return iParentId ? [...classPath(world, iParentId), own] : [own];
}

function toReply(world: World, one: StoredClass): KeptClass {
  const parent = one.iParentId ? findClass(world, one.iParentId) : undefined;
  return {
    ...one,
    iDepth: classPath(world, one.id).length,
    speciTplName: templates.find(({ id }) => id === one.iSPTemplateId)?.cName,
    oParentClass: parent && { id: parent.id, cName: parent.cName },
  };
}

/** Numbers come as they were typed. */
type SentClass = Omit<StoredClass, 'id' | 'iOrder'> & { id?: number; iOrder?: string };

function save({ world, asker, body }: Call<{ productClass: SentClass }>): void {
  checkRight(asker, 'manager', 'commodityCategory');
  const { productClass: sent } = body;
  const before = sent.id ? findClass(world, sent.id) : undefined;
  if (before && before.iParentId !== sent.iParentId) throw refuse('上级分类不能修改');
  if (sent.iParentId && classPath(world, sent.iParentId).length >= MAX_DEPTH) throw refuse('商品分类不能超过3级');
  if (!sent.cName || !sent.cCode) throw refuse('请填写分类名称和编码');
  // Leaves out the class being saved, whose unchanged code would otherwise clash with itself.
  const others = world.classes.filter((one) => one !== before);
  if (others.some(({ cCode }) => cCode === sent.cCode)) throw refuse(`分类编码${sent.cCode}已存在`);
  // Replaces the old entry as a whole, so a field that isn't sent is gone. An empty or zero iOrder
  // becomes undefined, which classTree sorts as 0.
  const saved = { ...sent, id: before?.id ?? nextId(world.classes), iOrder: Number(sent.iOrder) || undefined };
  if (before) world.classes.splice(world.classes.indexOf(before), 1, saved);
  else world.classes.push(saved);
  // Held coupons carry a copy of the class name, which would go stale after a renaming.
  for (const coupon of world.coupons.held) if (coupon.classId === saved.id) coupon.scopeName = saved.cName;
}

function remove({ world, asker, body }: Call<{ id: number }>): void {
  checkRight(asker, 'manager', 'commodityCategory');
  const found = findClass(world, body.id);
  // Looking at direct children is enough, as anything deeper hangs on one of them.
  if (world.classes.some(({ iParentId }) => iParentId === found.id)) throw refuse('请先删除下级分类');
  if (allArticles(world).some(({ classIds }) => classIds.includes(found.id))) throw refuse('该分类下有商品，不能删除');
  world.classes.splice(world.classes.indexOf(found), 1);
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_PRODUCT_GETCLASSES, ({ world }) => classTree(world)),
  get(router.HTTP_PRODUCT_GETCLASS, ({ world, query }) => toReply(world, findClass(world, query.id))),
  post(router.HTTP_PRODUCT_SAVEPRODUCTCLASS, save),
  post(router.HTTP_PRODUCT_DELCLASS, remove),
];
