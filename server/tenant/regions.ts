/** A country or a part of one, as the choice of an address asks for it. */
export interface Region {
  /**
   * The position in `regions` plus one, unique over all countries. Codes are not: 31 begins a
   * province in both.
   */
  id: number;
  /**
   * 0 for a country, which has nothing above it.
   */
  iParentId: number;
  /** 0 country, 1 province, 2 city, 3 county. */
  levelType: number;
  shortName: string;
  code: string;
}

/**
 * A line that begins with digits opens a province; the lines after it each name a city and then
 * its counties. Blanks separate names, so an underscore stands for a blank within one.
 */
const countries = {
  中国: `
33 浙江省
杭州市 上城区 拱墅区 西湖区 滨江区 萧山区 余杭区 临平区 钱塘区 富阳区 临安区 桐庐县 淳安县 建德市
宁波市 海曙区 江北区 北仑区 镇海区 鄞州区 奉化区 象山县 宁海县 余姚市 慈溪市
嘉兴市 南湖区 秀洲区 嘉善县 海盐县 海宁市 平湖市 桐乡市
绍兴市 越城区 柯桥区 上虞区 新昌县 诸暨市 嵊州市
32 江苏省
南京市 玄武区 秦淮区 建邺区 鼓楼区 浦口区 栖霞区 雨花台区 江宁区 六合区 溧水区 高淳区
苏州市 虎丘区 吴中区 相城区 姑苏区 吴江区 常熟市 张家港市 昆山市 太仓市
31 上海市
上海市 黄浦区 徐汇区 长宁区 静安区 普陀区 虹口区 杨浦区 闵行区 宝山区 嘉定区 浦东新区 金山区 松江区 青浦区 奉贤区 崇明区
44 广东省
广州市 荔湾区 越秀区 海珠区 天河区 白云区 黄埔区 番禺区 花都区 南沙区 从化区 增城区
东莞市
52 贵州省
贵阳市 南明区 云岩区 花溪区 乌当区 白云区 观山湖区 开阳县 息烽县 修文县 清镇市
黔西南布依族苗族自治州 兴义市 兴仁市 普安县 晴隆县 贞丰县 望谟县 册亨县 安龙县`,
  印度尼西亚: `
31 雅加达首都特区
南雅加达 Kebayoran_Baru Setiabudi Tebet
西雅加达 Cengkareng Kebon_Jeruk Palmerah
35 东爪哇省
泗水市 Gubeng Rungkut Wonokromo`,
};

function makeRegions(): Region[] {
  const regions: Region[] = [];
  const add = (iParentId: number, levelType: number, name: string, code: string): number => {
    // The id must be known before the children are added, as they refer to it; so parents come
    // first.
    const id = regions.length + 1;
    regions.push({ id, iParentId, levelType, shortName: name.replaceAll('_', ' '), code });
    return id;
  };
  const numbered = (prefix: string, index: number) => prefix + String(index).padStart(2, '0');
  for (const [country, lines] of Object.entries(countries)) {
    const countryId = add(0, 0, country, '');
    let province = { id: 0, code: '', cities: 0 };
    for (const line of lines.trim().split('\n')) {
      const [first, ...others] = line.split(' ') as [string, ...string[]];
      if (/^\d+$/.test(first)) {
        province = { id: add(countryId, 1, others[0]!, `${first}0000`), code: first, cities: 0 };
        continue;
      }
      // Cities are numbered in the order of their lines: 绍兴市 is the fourth under 33 and gets
      // 330400, and its second county 柯桥区 gets 330402. Moving a name changes the codes after it.
      province.cities += 1;
      const code = numbered(province.code, province.cities);
      const cityId = add(province.id, 2, first, `${code}00`);
      for (const [index, county] of others.entries()) add(cityId, 3, county, numbered(code, index + 1));
    }
  }
  return regions;
}

/** They never change, so all worlds share them. */
export const regions = makeRegions();

/** Province, city and county of a text with their names, such as "浙江省 绍兴市 柯桥区". */
export function regionsNamed(text: string): Region[] {
  const found: Region[] = [];
  // The added blanks demand a whole name at the start of the rest, while names that contain a
  // blank still match. The parent must fit as well, because 白云区 exists in both 广州市 and 贵阳市.
  const next = (rest: string) =>
    regions.find(
      ({ shortName, levelType, iParentId }) =>
        levelType === found.length + 1 &&
        (found.length === 0 || iParentId === found.at(-1)!.id) &&
        `${rest} `.startsWith(`${shortName} `),
    );
  let rest = text.trim();
  // Goes down one level per round and stops at the first name that does not fit, so an unknown
  // county still yields province and city. An empty text yields an empty list.
  for (let region = next(rest); region; region = next(rest)) {
    found.push(region);
    rest = rest.slice(region.shortName.length).trim();
  }
  return found;
}
