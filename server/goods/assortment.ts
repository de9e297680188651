/** What the suppliers of the catalogue sell: the tables from which its products are made. */

/** By the goods they stand for. Every brand follows the letter under which people look for it. */
export const brandNames = {
  spirits: 'Q青岚山 L梁溪老窖 Y云泽坊 L澜台 J九垣 H鹤溪 W武陵渡 T桐川',
  beer: 'B北屿 M麦川 T泷江 S石库里 A岸上 K开泉 E鄂渚',
  wine: 'H贺岚庄园 F枫丹堡 Z紫陌 G戈壁晨光 A安第森 K凯瑞谷 Y宜沙',
  rice: 'G古越埠 X小满酿 J鉴湖人家 B百草巷 R瑞雪坊 T塔桥',
  drinks: 'Q沁野 G果悦源 S山间水 C茶见 Y元柚 Q气点 L泠泉 B冰屿 N柠七',
  grain: 'D稻香垄 J金穗里 S苏圩 H禾满仓 W万顷原 P平畴 Y圆仓 E鄂田 B北垄原',
  seasoning: 'W味见坊 G古埠头 L老灶头 C川渡 H海之酱 X鲜出味 T坛子巷 Z足滋味',
  snack: 'S松林记 G果小满 C脆朵 N南枣坊 L乐嚼 A阿婆灶 Q七分甜 K咔滋鸭 D豆蔻年',
  dairy: 'M牧晨 C澄湖牧场 M麦田早餐 L龙坞茶社 X小奶牛日记 Y雨前堂 U优牧谷',
  fresh: 'L临平果园 T田野鲜 H海屿渔港 S三门湾 J江南菜篮 B北纬三十度 F丰沃',
  clean: 'J洁朗 M棉语 J净屿 R柔舍 X小苏达 O欧雅净 V薇朵 Z竹里',
};

/**
 * One row of the table after parsing. Carton size and price become numbers and the rest stays
 * text; only `flavours` may be absent, when a row ends after its sizes.
 */
interface Assortment {
  /** The classes from the first level to the last. */
  classes: string[];
  /**
   * A key of `brandNames`, not a brand: it stands for the whole list under that key. The compiler
   * can't check the text of the table, so a new row must spell the key exactly.
   */
  brands: keyof typeof brandNames;
  /** What the picture shows. */
  shape: string;
  /**
   * For 公斤 the function `unit` in articles.ts leaves out the precision, while 箱 gets 2 decimals
   * and other units 0. The rows sold by 公斤 have 0 per carton.
   */
  unit: string;
  /** How many units a carton holds; 0: there is none. */
  perCarton: number;
  /** The unit price of the cheapest. */
  price: number;
  /**
   * Spaces part the names, so a name can't contain one. The same holds for sizes and flavours.
   */
  names: string[];
  /**
   * The first size is the base for the others in `worth` of articles.ts, so the cheapest belongs
   * in front. It compares amounts that end in ml, L, g, kg or 卷装: 10kg after 5kg costs 2 ** 0.9,
   * about 1.87 times as much. Sizes without such an ending go up by 0.3 a step: 小号, 中号, 大号 cost 1,
   * 1.3 and 1.6 times the price.
   */
  sizes: string[];
  flavours?: string[];
}

/**
 * The columns follow the order in which they are taken apart below, parted by a bar with one space
 * on either side; the ninth, flavours, is optional. A class path has one to three levels. The
 * order of the rows matters: articles.ts numbers the classes as it meets them, so 酒水饮料 is 1, 白酒 2,
 * 酱香型 3 and 浓香型, from the second row, 4. A row with new classes put in higher up shifts the later
 * ids and the picture addresses made from them.
 */
const table = `
酒水饮料/白酒/酱香型 | spirits | bottle | 瓶 | 6 | 168 | 珍品酱酒 窖藏酱酒 老坊酱酒 典藏酱酒 | 53度375ml 53度500ml
酒水饮料/白酒/浓香型 | spirits | bottle | 瓶 | 6 | 88 | 特曲 头曲 陈酿 五粮原浆 | 42度500ml 52度500ml
酒水饮料/白酒/清香型 | spirits | bottle | 瓶 | 12 | 36 | 清香老白干 高粱酒 二锅头 | 42度450ml 56度500ml
酒水饮料/啤酒/精酿啤酒 | beer | can | 罐 | 24 | 8.5 | 小麦白啤 印度淡色艾尔 燕麦世涛 | 330ml 500ml | 原味 海盐柑橘 青梅
酒水饮料/啤酒/拉格啤酒 | beer | can | 罐 | 24 | 3.8 | 经典拉格 冰爽生啤 纯麦啤酒 | 330ml 500ml
酒水饮料/葡萄酒/干红 | wine | wine | 瓶 | 6 | 45 | 赤霞珠干红 美乐干红 珍藏西拉 | 375ml 750ml
酒水饮料/葡萄酒/干白 | wine | wine | 瓶 | 6 | 42 | 霞多丽干白 雷司令半干白 | 375ml 750ml
酒水饮料/黄酒/花雕酒 | rice | jar | 坛 | 4 | 45 | 三年陈花雕 五年陈花雕 十年陈花雕 加饭酒 | 500ml 1.5L 2.5L
酒水饮料/水与茶/饮用水 | drinks | bottle | 瓶 | 24 | 1.5 | 天然矿泉水 纯净水 苏打水 | 550ml 1.5L 4.5L
酒水饮料/水与茶/茶饮料 | drinks | bottle | 瓶 | 15 | 3.6 | 茉莉花茶 乌龙茶 冷萃绿茶 冰红茶 | 500ml 900ml | 无糖 低糖
酒水饮料/水与茶/即饮咖啡 | drinks | can | 罐 | 24 | 5.2 | 拿铁咖啡 黑咖啡 燕麦拿铁 | 250ml 300ml
酒水饮料/果汁汽水/果汁 | drinks | carton | 盒 | 12 | 6.8 | 鲜榨果汁 复合果汁 果粒饮 | 300ml 1L | 橙子 苹果 葡萄 西柚
酒水饮料/果汁汽水/汽水 | drinks | can | 罐 | 24 | 2.6 | 气泡水 老汽水 无糖汽水 | 330ml 480ml | 白桃 柠檬 荔枝
酒水饮料/果汁汽水/功能饮料 | drinks | can | 罐 | 24 | 4.8 | 维生素饮料 电解质水 能量饮料 | 250ml 500ml
粮油调味/米面/大米 | grain | bag | 袋 | 4 | 32 | 五常长粒香 小町米 丝苗米 珍珠米 茉莉香米 | 5kg 10kg 25kg
粮油调味/米面/面粉 | grain | bag | 袋 | 4 | 18 | 高筋面粉 多用途麦芯粉 全麦粉 | 2.5kg 5kg 25kg
粮油调味/米面/挂面 | grain | box | 把 | 20 | 5.5 | 龙须挂面 鸡蛋挂面 荞麦挂面 | 500g 1kg
粮油调味/米面/杂粮 | grain | bag | 袋 | 12 | 12.8 | 红小豆 黄小米 黑米 八宝粥料 | 500g 1kg
粮油调味/食用油/菜籽油 | grain | jug | 桶 | 4 | 32 | 物理压榨菜籽油 小榨浓香菜籽油 | 1.8L 5L 10L
粮油调味/食用油/花生油 | grain | jug | 桶 | 4 | 52 | 一级压榨花生油 古法花生油 | 1.8L 5L
粮油调味/食用油/大豆油 | grain | jug | 桶 | 4 | 48 | 一级大豆油 非转基因大豆油 | 5L 10L 20L
粮油调味/调味品/酱油 | seasoning | bottle | 瓶 | 12 | 7.9 | 头抽生抽 红烧老抽 薄盐生抽 蒸鱼豉油 | 500ml 800ml 1.9L
粮油调味/调味品/食醋 | seasoning | bottle | 瓶 | 12 | 6.5 | 三年陈醋 米醋 香醋 | 500ml 1.9L
粮油调味/调味品/酱料 | seasoning | jar | 瓶 | 24 | 9.8 | 香菇牛肉酱 黄豆酱 蒜蓉辣酱 郫县风味豆瓣 | 210g 500g | 微辣 中辣 特辣
粮油调味/调味品/香辛料 | seasoning | bag | 袋 | 50 | 4.9 | 五香粉 花椒 八角 白胡椒粉 干辣椒 | 30g 100g 500g
粮油调味/调味品/盐糖味精 | seasoning | bag | 袋 | 40 | 3.2 | 海盐 绵白糖 单晶冰糖 鸡精 | 350g 454g
休闲食品/饼干糕点/饼干 | snack | box | 盒 | 12 | 9.9 | 黄油曲奇 苏打饼干 夹心威化 | 120g 300g | 原味 海苔 巧克力
休闲食品/饼干糕点/糕点 | snack | box | 盒 | 12 | 15.8 | 桂花糕 凤梨酥 鲜花饼 绿豆糕 | 200g 400g
休闲食品/坚果炒货/坚果 | snack | bag | 袋 | 20 | 26.8 | 每日坚果 碧根果 夏威夷果 开心果 | 100g 250g 500g
休闲食品/坚果炒货/瓜子花生 | snack | bag | 袋 | 30 | 7.8 | 原香瓜子 水煮花生 蒜香花生 | 108g 260g | 五香 奶油 焦糖
休闲食品/糖果蜜饯/糖果 | snack | bag | 袋 | 24 | 8.8 | 牛轧糖 薄荷糖 软糖 | 100g 500g | 草莓 芒果 原味
休闲食品/糖果蜜饯/巧克力 | snack | box | 盒 | 12 | 28 | 黑巧克力 榛子巧克力 | 100g 200g
休闲食品/糖果蜜饯/蜜饯果干 | snack | bag | 袋 | 24 | 11.5 | 话梅 芒果干 灰枣夹核桃 蔓越莓干 | 80g 250g
休闲食品/膨化肉脯/薯片 | snack | bag | 袋 | 24 | 6.2 | 厚切薯片 波浪薯片 空气薯片 | 70g 135g | 原味 番茄 烧烤 黄瓜
休闲食品/膨化肉脯/肉脯肉干 | snack | bag | 袋 | 20 | 22.8 | 猪肉脯 风干牛肉 鸭胗 | 80g 200g | 原味 香辣
乳品冲饮/乳制品/牛奶 | dairy | carton | 盒 | 24 | 3.5 | 纯牛奶 高钙牛奶 有机纯牛奶 | 200ml 250ml 1L
乳品冲饮/乳制品/酸奶 | dairy | carton | 盒 | 16 | 4.6 | 常温酸奶 风味酸奶 | 205g 250g | 原味 草莓 黄桃
乳品冲饮/乳制品/奶粉 | dairy | can | 罐 | 6 | 118 | 中老年奶粉 全脂奶粉 学生奶粉 | 400g 800g
乳品冲饮/冲调/麦片 | dairy | bag | 袋 | 12 | 22.9 | 水果麦片 即食燕麦片 坚果麦片 | 350g 1kg
乳品冲饮/冲调/茶叶 | dairy | can | 罐 | 20 | 78 | 明前龙井 正山小种 白毫银针 陈年普洱 | 100g 250g
乳品冲饮/冲调/蜂蜜 | dairy | jar | 瓶 | 12 | 35 | 洋槐蜜 百花蜜 枣花蜜 | 500g 1kg
生鲜冷冻/水果/时令水果 | fresh | fruit | 公斤 | 0 | 9.8 | 红富士苹果 酥梨 砂糖橘 赣南脐橙 阳光葡萄 | 一级果 特级果
生鲜冷冻/水果/进口水果 | fresh | fruit | 公斤 | 0 | 26 | 香蕉 奇异果 车厘子 牛油果 | 标准果 大果
生鲜冷冻/蔬菜/根茎菌菇 | fresh | leaf | 公斤 | 0 | 4.2 | 黄心土豆 胡萝卜 鲜香菇 杏鲍菇 | 毛菜 净菜
生鲜冷冻/蔬菜/叶菜 | fresh | leaf | 公斤 | 0 | 3.6 | 上海青 菠菜 娃娃菜 生菜 | 毛菜 净菜
生鲜冷冻/冷冻食品/水饺汤圆 | fresh | bag | 袋 | 12 | 16.8 | 手工水饺 黑芝麻汤圆 鲜肉馄饨 | 500g 1kg | 猪肉白菜 韭菜鸡蛋 虾仁三鲜
生鲜冷冻/冷冻食品/水产 | fresh | bag | 袋 | 10 | 42 | 青虾仁 带鱼段 巴沙鱼柳 | 500g 1kg
纸品清洁/纸品/抽纸 | clean | box | 提 | 8 | 18.9 | 柔韧抽纸 乳霜抽纸 竹浆抽纸 | 3层100抽 4层120抽
纸品清洁/纸品/卷纸 | clean | roll | 提 | 6 | 22.5 | 无芯卷纸 有芯卷纸 | 10卷装 14卷装
纸品清洁/家居清洁/洗衣液 | clean | jug | 瓶 | 6 | 26.9 | 深层洁净洗衣液 婴童洗衣液 | 2kg 3kg | 薰衣草 海洋 无香
纸品清洁/家居清洁/洗洁精 | clean | bottle | 瓶 | 12 | 7.5 | 生姜洗洁精 果蔬洗洁精 | 500g 1.5kg 5kg
纸品清洁/个人洗护/洗发沐浴 | clean | bottle | 瓶 | 12 | 32.8 | 氨基酸洗发水 柔顺洗发水 留香沐浴露 | 400ml 750ml
纸品清洁/个人洗护/牙膏 | clean | tube | 支 | 48 | 9.9 | 清新薄荷牙膏 护龈牙膏 亮白牙膏 | 120g 180g
礼盒团购/节庆礼盒 | snack | gift | 盒 | 6 | 128 | 年货坚果礼盒 中秋月饼礼盒 端午粽子礼盒 | 标准装 尊享装
礼盒团购/企业福利 | grain | gift | 盒 | 4 | 168 | 粮油福利礼包 杂粮礼盒 | 标准装 家庭装
包装耗材 | clean | roll | 卷 | 50 | 6.6 | 平口垃圾袋 食品保鲜膜 封箱胶带 外卖打包袋 | 小号 中号 大号
`;

/**
 * Parsed once, when the module loads. Without `trim`, the line breaks after the opening and before
 * the closing quote would yield empty rows, whose missing names would make `split` throw.
 */
export const assortments: Assortment[] = table
  .trim()
  .split('\n')
  .map((row) => {
    // Nothing checks the number of columns here: the assertions below only satisfy the compiler. A
    // row needs its first eight cells, and a carton of "0" must be written out to become the
    // number 0.
    const [classes, brands, shape, unit, perCarton, price, names, sizes, flavours] = row.split(' | ');
    return {
      classes: classes!.split('/'),
      brands: brands as Assortment['brands'],
      shape: shape!,
      unit: unit!,
      perCarton: Number(perCarton),
      price: Number(price),
      names: names!.split(' '),
      sizes: sizes!.split(' '),
      flavours: flavours?.split(' '),
    };
  });
