import { type Draft, unit } from './articles';

type Sample = Omit<Draft, 'id'>;

const sample = (
  classPath: string,
  brand: string,
  name: string,
  shape: string,
  unit: string,
  price: number,
  rest: Partial<Sample> = {},
): Sample => ({ classPath, brand, name: brand + name, shape, unit, price, sales: 9000, ...rest });

const juices = { 口味: ['橙子', '苹果', '西柚'], 规格: ['300ml', '1L'] };

/** Products that stand for a case each, so that it needn't be searched for. */
export const samples = {
  /** One SKU, one unit, one price. */
  plain: sample('休闲食品/坚果炒货/坚果', '松林记', '手剥山核桃 250g', 'bag', '袋', 32.8),
  oneSpec: sample('酒水饮料/水与茶/茶饮料', '茶见', '冷萃乌龙茶 500ml', 'bottle', '瓶', 4.5, {
    specs: { 口味: ['无糖', '低糖', '蜜桃'] },
  }),
  /** By the carton of 12 or by the piece. Grapefruit comes in the small size only. */
  twoSpecs: sample('酒水饮料/果汁汽水/果汁', '果悦源', '冷压复合果汁', 'carton', '盒', 6.8, {
    specs: juices,
    perCarton: 12,
    missing: ['口味:西柚;规格:1L'],
  }),
  threeSpecs: sample('礼盒团购/节庆礼盒', '果小满', '四季坚果礼盒', 'gift', '盒', 168, {
    specs: { 口味: ['原味', '蜂蜜黄油'], 规格: ['标准装', '尊享装'], 包装: ['纸盒', '铁盒'] },
    missing: ['口味:原味;规格:标准装;包装:铁盒', '口味:蜂蜜黄油;规格:尊享装;包装:纸盒'],
  }),
  tiers: sample('粮油调味/食用油/花生油', '金穗里', '古法小榨花生油 5L', 'jug', '桶', 129, {
    tiers: [
      [10, 49, 95],
      [50, 0, 90],
    ],
  }),
  /** The tier from 10 stands before the one from 1: the last that is reached counts. */
  tiersOutOfOrder: sample('酒水饮料/啤酒/拉格啤酒', '麦川', '原浆鲜啤 1L', 'can', '罐', 10, {
    tiers: [
      [10, 19, 80],
      [1, 0, 90],
    ],
  }),
  soldOut: sample('酒水饮料/白酒/酱香型', '青岚山', '封坛酱酒 2012年份 500ml', 'bottle', '瓶', 899, { stock: 0 }),
  /** Only its strawberry flavour is sold out. */
  soldOutSku: sample('乳品冲饮/乳制品/酸奶', '牧晨', '希腊式酸奶 205g', 'carton', '盒', 5.6, {
    specs: { 口味: ['原味', '草莓'] },
    skus: [{}, { lInventoryCount: 0 }],
  }),
  offShelf: sample('乳品冲饮/冲调/蜂蜜', '龙坞茶社', '土蜂蜜 500g', 'jar', '瓶', 58, {
    product: { iStatus: 0, productTip: 1 },
    sku: { iStatus: 0, productTip: 1 },
  }),
  /** Ordered in whole cartons of 12, where others hold 6; the minimum is 10 bottles. */
  cartonsOnly: sample('酒水饮料/白酒/清香型', '鹤溪', '高粱酒 56度500ml', 'bottle', '瓶', 38.5, {
    product: { isAuxUnitOrder: 'AUXUNIT', iMinOrderQuantity: 10 },
    sku: {
      iMinOrderQuantity: 10,
      iConversionRate: 12,
      oProductAuxUnit: { iConversionRate: 6, oUnit: { ...unit('箱'), unitPrecision: 0 } },
    },
  }),
  /** Cartons of 12 are shown, but only bottles are entered. */
  bottlesOnly: sample('酒水饮料/葡萄酒/干红', '贺岚庄园', '珍藏赤霞珠干红 750ml', 'wine', '瓶', 118, {
    perCarton: 12,
    product: { isAuxUnitOrder: 'ONLYUNIT' },
  }),
  /** By the bottle or by the carton of 12. */
  bottlesOrCartons: sample('粮油调味/调味品/酱油', '味见坊', '零添加头抽 500ml', 'bottle', '瓶', 16.8, {
    perCarton: 12,
  }),
  /** From half a kilogram. */
  byWeight: sample('生鲜冷冻/水果/时令水果', '临平果园', '阳光葡萄 特级果', 'fruit', '公斤', 36, {
    product: { iMinOrderQuantity: 0.5 },
    sku: { iMinOrderQuantity: 0.5 },
  }),
  /** At least 6, without a limit. */
  minimum: sample('休闲食品/饼干糕点/糕点', '南枣坊', '手作桂花糕 200g', 'box', '盒', 18.5, {
    product: { iMinOrderQuantity: 6 },
    sku: { iMinOrderQuantity: 6, iSkuLimitQuantity: '0.00' },
  }),
  /** 24 of 48 may still be ordered. */
  limited: sample('乳品冲饮/冲调/茶叶', '龙坞茶社', '明前龙井 头采 100g', 'can', '罐', 268, {
    product: { iProductLimitQuantity: 24, iProductLimitTotalQuantity: 48 },
    sku: { iSkuLimitQuantity: 24, iSkuLimitTotalQuantity: 48, iProductLimitQuantity: 24 },
  }),
  limitUsedUp: sample('酒水饮料/白酒/浓香型', '梁溪老窖', '开窖节纪念酒 52度500ml', 'bottle', '瓶', 218, {
    product: { iProductLimitQuantity: '0.00', iProductLimitTotalQuantity: 12 },
    sku: { iProductLimitQuantity: '0.00' },
  }),
  /** Both suppliers sell it, each at its own price. */
  shared: sample('粮油调味/米面/大米', '稻香垄', '五常稻花香米 5kg', 'bag', '袋', 59.9, { perCarton: 4 }),
  /** In one presale. */
  presale: sample('礼盒团购/节庆礼盒', '松林记', '中秋月饼礼盒 八枚装', 'gift', '盒', 138),
  /** In two presales. */
  twoPresales: sample('生鲜冷冻/水果/时令水果', '田野鲜', '赣南脐橙 产地直发 5kg', 'fruit', '件', 49.9),
  /** Its two SKUs carry one barcode. */
  sameBarcode: sample('休闲食品/糖果蜜饯/糖果', '乐嚼', '手工牛轧糖 500g', 'bag', '袋', 29.9, {
    specs: { 口味: ['原味', '抹茶'] },
    sku: { cBarCode: '6901234567892' },
  }),
  withoutPrice: sample('礼盒团购/企业福利', '禾满仓', '企业定制福利礼包', 'gift', '份', 0),
  trademark: sample('纸品清洁/家居清洁/洗衣液', '洁朗', '®深层洁净洗衣液 3kg', 'jug', '瓶', 39.9),
  longName: sample(
    '酒水饮料/白酒/酱香型',
    '九垣',
    '典藏大师级酱香型白酒三十年陈酿限量纪念版礼盒装（含原木酒架与手工酒具一套）53度1.5L',
    'gift',
    '套',
    128888.88,
  ),

  discounted: sample('休闲食品/膨化肉脯/薯片', '脆朵', '岩烧海苔薯片 135g', 'bag', '袋', 8.8, { perCarton: 24 }),
  reduced: sample('纸品清洁/纸品/抽纸', '棉语', '乳霜抽纸 4层120抽', 'box', '提', 26.9),
  withGift: sample('乳品冲饮/乳制品/牛奶', '澄湖牧场', '娟姗纯牛奶 250ml', 'carton', '盒', 5.2, { perCarton: 24 }),
  fixedPrice: sample('乳品冲饮/冲调/麦片', '麦田早餐', '冻干水果麦片 350g', 'bag', '袋', 32.9),
  /** In every kind of promotion at once. */
  manyPromotions: sample('休闲食品/坚果炒货/坚果', '果小满', '每日坚果 30包装', 'box', '盒', 88, { perCarton: 6 }),
  /** Ordered in cartons of 20, and nobody knows what of. */
  withoutMainUnit: sample('纸品清洁/纸品/抽纸', '竹里', '本色擦手纸 整箱', 'box', '', 4.8, {
    perCarton: 20,
    product: { isAuxUnitOrder: 'AUXUNIT', oUnit: undefined },
  }),
} satisfies Record<string, Sample>;

/** The only class with 13 products: one more than a page. */
export const classOfThirteen = '酒水饮料/黄酒/米酒';
export const thirteen = [
  '原味',
  '桂花',
  '玫瑰',
  '青梅',
  '杨梅',
  '荔枝',
  '蜜桃',
  '柚子',
  '红豆',
  '紫米',
  '茉莉',
  '椰子',
  '枸杞',
].map((flavour) => sample(classOfThirteen, '小满酿', `${flavour}米酒 330ml`, 'bottle', '瓶', 12.8, { perCarton: 12 }));
