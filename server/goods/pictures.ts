/*
 * Draws the shop's pictures as SVG text at the moment they are asked for. The endpoint takes the
 * file name apart into a kind, an id and perhaps a view, and the kind picks the function that
 * draws. Each of these looks its subject up by id and returns undefined for an unknown one, which
 * the endpoint turns into a 404. Colours and emblems follow from the ids by remainder, so the same
 * name gives the same picture again without anything being stored.
 */
import { type Endpoint, open, refuse } from '../endpoints';
import { type Article, brands, classes } from './articles';
import { assortments } from './assortment';
import { articles } from './catalogueSeed';
import { across, type Colours, drawings, palettes } from './drawings';

/**
 * The viewBox equals the size, so one unit in the content is one pixel at natural size. The
 * content goes in as markup, unchanged.
 */
const svg = (width: number, height: number, content: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${content}</svg>`;

const coloursOf = (id: number): Colours => palettes[id % palettes.length]!;

/** The palettes in which fruit looks like fruit. */
const ripe = [0, 1, 3, 4, 5];

const shadow = '<ellipse cx="200" cy="332" rx="112" ry="12" fill="#000" opacity=".1"/>';

/**
 * SVG applies the scale first and the move second, so x and y count in the outer picture's units.
 * With (-28, -30, 1.14) the point (200, 200) lands on (200, 198): larger, yet still in the middle.
 */
const place = (x: number, y: number, scale: number, content: string): string =>
  `<g transform="translate(${x} ${y}) scale(${scale})">${content}</g>`;

const products = new Map<number, Article>(
  Object.values(articles)
    .flat()
    .map((article) => [article.id, article]),
);

/** One product: by itself, then three together, then its label from near by, then by itself in its other colours. */
function product(id: number, view = 1): string | undefined {
  const article = products.get(id);
  // The undefined becomes a 404 in the endpoint.
  if (!article) return;
  // The goods of one brand look alike, but not the same.
  const number = article.brandId + (id % 2) * 3 + Math.max(0, view - 4);
  // Brand 5 with the odd id 7 gives 5 + 3 = 8, and view 5 adds 1 to make 9. For fruit, 9 % 5 = 4
  // picks ripe[4], which is palette 5; other shapes take 9 modulo the number of palettes.
  const colours = article.shape === 'fruit' ? palettes[ripe[number % ripe.length]!]! : coloursOf(number);
  const brand = brands.find((one) => one.id === article.brandId)?.name ?? '';
  const thing = shadow + drawings[article.shape]!(colours, brand);
  // In the second layout the third piece is drawn last, larger and lower, so it stands in front of
  // the other two. In the third layout the scale of 1.8 pushes the edges out of the picture, which
  // cuts them off.
  const views = [
    place(-28, -30, 1.14, thing),
    place(-10, 70, 0.72, thing) + place(122, 70, 0.72, thing) + place(44, 92, 0.78, thing),
    place(-160, -190, 1.8, thing),
  ];
  // Views beyond the three layouts, and view 0, fall back to the first layout.
  return svg(400, 400, `<rect width="400" height="400" fill="${colours.ground}"/>${views[view - 1] ?? views[0]}`);
}

function classIcon(id: number): string | undefined {
  const path = [...classes].find(([, one]) => one.id === id)?.[0];
  // The slash added to both sides makes whole path parts match: "a/b" finds "a/b/c" but not
  // "a/bc". The first assortment under the class lends its shape, and a class without any gets a
  // bottle.
  const goods = assortments.find((one) => `${one.classes.join('/')}/`.startsWith(`${path}/`));
  if (!path) return;
  const colours = coloursOf(id);
  const thing = drawings[goods?.shape ?? 'bottle']!(colours, '');
  return svg(200, 200, `<circle cx="100" cy="100" r="96" fill="${colours.ground}"/>${place(20, 16, 0.4, thing)}`);
}

function brandLogo(id: number): string | undefined {
  const brand = brands.find((one) => one.id === id);
  if (!brand) return;
  const { main, shade } = coloursOf(id);
  const emblems = [
    `<circle cx="120" cy="44" r="20" fill="${main}"/><path d="M104 52l12-16 8 9 6-6 10 13z" fill="#fff"/>`,
    `<path d="M120 22c22 16 22 34 0 46-22-12-22-30 0-46z" fill="${main}"/><path d="M120 34v34" stroke="#fff" stroke-width="3"/>`,
    `<path d="M98 62c6-30 38-30 44 0z" fill="${main}"/><path d="M94 66h52" stroke="${shade}" stroke-width="4"/>`,
    `<rect x="102" y="26" width="36" height="36" rx="9" transform="rotate(45 120 44)" fill="${main}"/><circle cx="120" cy="44" r="8" fill="#fff"/>`,
  ];
  // A name of up to five characters gets the full 36; one of eight gets 200 / 8 = 25, so a long
  // name still fits the 240 wide logo.
  const name = across(brand.name, 120, 112, Math.min(36, 200 / brand.name.length), shade);
  return svg(240, 140, `<rect width="240" height="140" fill="#fff"/>${emblems[id % emblems.length]}${name}`);
}

/**
 * The number after the two texts is an index into palettes, and the names after it must be keys of
 * drawings. Ids 1 to 4 come out higher, so a new entry's id also decides its height.
 */
const banners: Record<number, [slogan: string, more: string, palette: number, ...shapes: string[]]> = {
  1: ['秋日囤货节', '零食粮油 整箱更省', 0, 'bag', 'jug', 'box'],
  2: ['早餐好搭档', '牛奶配麦片 加赠坚果', 2, 'carton', 'bag', 'jar'],
  3: ['名酒专场', '满 5000 元享 9.5 折', 3, 'wine', 'bottle', 'jar'],
  4: ['三分钟学会订货', '新手课堂 常用功能一看就懂', 6, 'box', 'gift'],
  5: ['整箱更划算', '满 24 件 9 折起', 5, 'box', 'bag', 'can'],
  6: ['礼盒早鸟价', '现在预订 节前送达', 3, 'gift', 'jar'],
  7: ['纸品直降', '满 200 元 每提减 2 元', 2, 'roll', 'box'],
  8: ['名酒专场', '大牌直供 假一赔十', 7, 'bottle', 'wine'],
  9: ['食用油囤货季', '餐饮采购首选', 5, 'jug', 'bag'],
  10: ['膨化零食节', '30 件起 9.2 折', 0, 'bag', 'can'],
  11: ['鲜到家', '凌晨采摘 清晨送达', 1, 'fruit', 'leaf'],
};

function banner(id: number): string | undefined {
  if (!banners[id]) return;
  const [slogan, more, palette, ...shapes] = banners[id];
  const { main, shade, accent } = palettes[palette]!;
  // The carousel's are higher than the others.
  const height = id <= 4 ? 320 : 190;
  const scale = height / 460;
  // The goods stand in a row from the left, 140 scaled units apart, and later ones cover earlier
  // ones. At height 320 the scale is about 0.7, so three goods start at x 339, 437 and 534. Each
  // takes another palette, counted on from the banner's own; fruit keeps palette 0.
  const things = shapes.map((shape, index) => {
    const colours = shape === 'fruit' ? palettes[0]! : palettes[(palette + index * 3 + 1) % palettes.length]!;
    const x = 715 - (shapes.length - index) * 140 * scale - 120 * scale;
    return place(x, height * 0.1 + (index % 2) * 8, scale, shadow + drawings[shape]!(colours, ''));
  });
  // At height 320 the limit is about 63.7. Five characters would allow 66 and so get the limit,
  // while seven get 330 / 7, about 47.
  const size = Math.min(height / 7 + 18, 330 / slogan.length);
  return svg(
    750,
    height,
    `<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${main}"/><stop offset="1" stop-color="${shade}"/></linearGradient></defs>
    <rect width="750" height="${height}" fill="url(#g)"/><circle cx="600" cy="${height / 2}" r="190" fill="${accent}" opacity=".22"/>
    <circle cx="710" cy="10" r="70" fill="${accent}" opacity=".16"/>
    ${across(slogan, 52, height / 2 + size * 0.1, size, '#fff', 'start')}
    ${across(more, 54, height / 2 + size * 0.1 + 42, 25, accent, 'start')}${things.join('')}`,
  );
}

/** Strokes on a square of 24. */
const menuIcons: [colour: string, strokes: string][] = [
  ['#f0653e', 'M4 7h16v5a2 2 0 0 0 0 4v3H4v-3a2 2 0 0 0 0-4zM10 7v12'],
  ['#2f7fd6', 'M12 5a8 8 0 1 1-7.4 5M4 5v5h5M12 8.5V13l3 2'],
  ['#e2475c', 'M12 19S4.5 14.6 4.5 9.4A3.9 3.9 0 0 1 12 7.8a3.9 3.9 0 0 1 7.5 1.6C19.5 14.6 12 19 12 19z'],
  ['#0a8577', 'M7 4h10v16l-2.5-1.6L12 20l-2.5-1.6L7 20zM10 9h4M10 13h4'],
  ['#7a5bd0', 'M3 7h11v9H3zM14 10h4l3 3v3h-7M7 18.5a1.8 1.8 0 1 0 0-.1M17 18.5a1.8 1.8 0 1 0 0-.1'],
  ['#d98a10', 'M12 4v16M16 7.5C15 6 9 5.600 9 9s7 2.500 7 6-6.500 3-8 1'],
  ['#3f9b57', 'M4 12a8 8 0 1 0 3-6.200M4 4v4h4M9 12l2 2 4-4'],
  ['#c2570c', 'M6 8h12l-1 12H7zM9 10V7a3 3 0 0 1 6 0v3'],
];

/**
 * Ids count from 1. Outside the list the empty array leaves colour undefined, and that is what is
 * returned.
 */
function menuIcon(id: number): string | undefined {
  const [colour, strokes] = menuIcons[id - 1] ?? [];
  return (
    colour &&
    svg(
      40,
      40,
      `<rect width="40" height="40" rx="12" fill="${colour}"/><path transform="translate(8 8)" d="${strokes}" fill="none" stroke="#fff" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"/>`,
    )
  );
}

const kinds: Record<string, (id: number, view?: number) => string | undefined> = {
  product,
  class: classIcon,
  brand: brandLogo,
  banner,
  menu: menuIcon,
};

export const seed = () => ({});

export const endpoints: Endpoint[] = [
  // What follows a "!" asks for a size; these have all of them.
  open.get('pictures/{0}', (_, name) => {
    // "product-12-3.svg!small" gives product, 12 and 3. A name that doesn't match leaves kind
    // empty, which finds no function and ends in the 404. Only digits pass, so an id is never
    // negative and the remainders above stay valid indexes.
    const [, kind = '', id, view] = /^(\w+)-(\d+)(?:-(\d+))?\.svg(?:!\w+)?$/.exec(name) ?? [];
    const picture = kinds[kind]?.(Number(id), view ? Number(view) : undefined);
    if (!picture) throw refuse('图片不存在', 404);
    // Browsers may keep a picture for a day, so a changed drawing can take that long to show.
    return new Response(picture, {
      headers: { 'content-type': 'image/svg+xml; charset=utf-8', 'cache-control': 'max-age=86400' },
    });
  }),
];
