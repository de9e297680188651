import { daysAgo } from '../dates';
import type { Customer } from '../people/company';
import { type Article, classes } from './articles';

/** By what customers are told apart when prices are made. */
export const dimensions = [
  { value: 1, cName: '客户', of: ({ name }: Customer) => name },
  { value: 2, cName: '客户分类', of: ({ category }: Customer) => category },
  { value: 3, cName: '客户级别', of: ({ level }: Customer) => level },
  { value: 4, cName: '客户区域', of: ({ area }: Customer) => area },
];

/** What a company has agreed on with a customer, or grants several who have something in common. */
export interface CustomerTerms {
  corpId: number;
  dimension: (typeof dimensions)[number];
  /** The customer's, or of what they have in common. */
  name: string;
  /** The name of a product, or the path of a class. */
  goods: string;
  isForProduct: boolean;
  /** Of the list price. */
  percent: number;
  author: string;
  memo?: string;
  since: string;
  until?: string;
}

function read(table: string): CustomerTerms[] {
  const rows = table.trim().split('\n');
  return rows.map((row, index) => {
    const [corpId, dimension, name, goods, percent, author, memo] = row.split(' | ') as string[];
    return {
      corpId: Number(corpId),
      dimension: dimensions.find(({ cName }) => cName === dimension)!,
      name: name!,
      goods: goods!,
      isForProduct: !classes.has(goods!),
      percent: Number(percent),
      author: author!,
      memo,
      since: daysAgo(20 + index * 17, '15:20:36'),
      until: index % 2 ? undefined : daysAgo(-120).slice(0, 10),
    };
  });
}

const discounts = read(`
1001 | 客户 | 宁波江北醉江南酒业 | 酒水饮料/白酒 | 95 | 顾明哲 | 年度框架协议
1001 | 客户 | 浙江省农业科技创新与乡村振兴产业发展联合促进会后勤服务中心 | 粮油调味 | 90.5 | 顾明哲 | 2026年度集中采购，合同到期后按新一轮询价结果执行，期间不参加其他促销
1001 | 客户 | 苏州姑苏采芝里糖酒副食 | 休闲食品 | 92.55 | 方小满
1001 | 客户分类 | 中餐酒楼 | 酒水饮料/啤酒 | 96 | 顾明哲 | 旺季餐饮渠道支持
1001 | 客户级别 | 银牌 | 纸品清洁/个人洗护 | 98 | 方小满
1001 | 客户区域 | 南京 | 酒水饮料 | 97 | 顾明哲 | 新开区域
1001 | 客户 | 杭州钱塘湾海鲜酒楼 | 鹤溪高粱酒 56度500ml | 93 | 顾明哲
1001 | 客户分类 | 火锅店 | 味见坊零添加头抽 500ml | 94 | 方小满 | 与调料包同购
1002 | 客户 | 嘉兴市南湖区万家惠连锁超市有限公司 | 生鲜冷冻/冷冻食品 | 95 | 罗嘉宁`);

const customerPrices = read(`
1001 | 客户 | 上海浦东金杨新村果蔬生鲜超市 | 临平果园阳光葡萄 特级果 | 91 | 顾明哲
1001 | 客户 | 中瑞工程机械职工食堂 | 金穗里古法小榨花生油 5L | 88 | 顾明哲
1001 | 客户 | 杭州滨江星光里便利店管理有限公司第三分公司 | 果悦源冷压复合果汁 | 95 | 方小满
1001 | 客户 | 苏州姑苏采芝里糖酒副食 | 九垣典藏大师级酱香型白酒三十年陈酿限量纪念版礼盒装（含原木酒架与手工酒具一套）53度1.5L | 92.5 | 顾明哲
1001 | 客户分类 | 酒类专营店 | 青岚山封坛酱酒 2012年份 500ml | 90 | 顾明哲
1001 | 客户级别 | 银牌 | 龙坞茶社土蜂蜜 500g | 94 | 方小满
1001 | 客户区域 | 广州 | 贺岚庄园珍藏赤霞珠干红 750ml | 96 | 方小满
1002 | 客户 | 嘉兴市南湖区万家惠连锁超市有限公司 | 棉语乳霜抽纸 4层120抽 | 97 | 罗嘉宁`);

export const holdsFor = ({ goods, isForProduct }: CustomerTerms, { cName, classIds }: Article): boolean =>
  isForProduct ? cName === goods : classIds.includes(classes.get(goods)!.id);

/** The discounts and the customer prices that a company gives. */
export const termsOf = (corpId?: number) => {
  const own = (all: CustomerTerms[]) => all.filter((terms) => terms.corpId === corpId);
  return { discounts: own(discounts), prices: own(customerPrices) };
};

/**
 * Answers how much of the list price the customer pays for a product: what his own price is, else what his best
 * discount leaves; nothing for the whole price.
 */
export function percentsFor(customer?: Customer): (article: Article) => number | undefined {
  if (!customer) return () => undefined;
  const { discounts, prices } = termsOf(customer.corpId);
  const own = (all: CustomerTerms[]) => all.filter(({ dimension, name }) => name === dimension.of(customer));
  const [ownPrices, ownDiscounts] = [own(prices), own(discounts)];
  const best = (all: CustomerTerms[], article: Article) =>
    all
      .filter((terms) => holdsFor(terms, article))
      .map(({ percent }) => percent)
      .sort((one, other) => one - other)[0];
  return (article) => best(ownPrices, article) ?? best(ownDiscounts, article);
}
