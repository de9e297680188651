/*
 * Seeds the banners and terms of service kept in `world.home` and answers the requests for them.
 * Lists of banners go out without their promotion ids; a client gets those by a second request
 * with the banner's id. Consent is shared state: one endpoint adds the asker's user id to
 * `agreed`, another looks it up there.
 */
import { router } from '../../app/router';
import { type Endpoint, get, post } from '../endpoints';
import { classes } from './articles';

/** A banner. Behind it stand promotions, or a link. */
interface Banner {
  id: number;
  imageUrl: string;
  memo: string;
  /** 1 a link, 2 promotions. */
  carouselType: number;
  redirectUrl?: string;
  promotionIds: number[];
  /** 1 and 2 on the home screen, 10 above a class; in the carousel: 0. */
  place: number;
  classId?: number;
}

/**
 * `rest` is spread last, so it beats the defaults: banner 4 passes `carouselType: 1` and becomes a
 * link despite the 2 above it.
 */
const banner = (
  id: number,
  place: number,
  memo: string,
  promotionIds: number[],
  rest: Partial<Banner> = {},
): Banner => ({
  id,
  imageUrl: `/pictures/banner-${id}.svg`,
  memo,
  carouselType: 2,
  promotionIds,
  place,
  ...rest,
});

/**
 * The path must be a key of `classes`; otherwise reading `id` throws while the seed is being
 * built.
 */
const above = (path: string) => ({ classId: classes.get(path)!.id });

export const seed = () => ({
  banners: [
    banner(1, 0, '秋日囤货节', [609, 610, 611]),
    banner(2, 0, '早餐好搭档', [603, 604, 612]),
    banner(3, 0, '名酒专场', [606, 607]),
    banner(4, 0, '订货课堂', [], { carouselType: 1, redirectUrl: 'https://www.example.com/course' }),
    banner(5, 1, '整箱更划算', [601]),
    banner(6, 2, '礼盒早鸟价', [608]),
    banner(7, 2, '纸品直降', [602]),
    banner(8, 10, '名酒专场', [606, 607], above('酒水饮料')),
    banner(9, 10, '食用油囤货季', [610], above('粮油调味')),
    banner(10, 10, '膨化零食节', [609], above('休闲食品')),
    // Nothing opens behind this one.
    banner(11, 10, '鲜到家', [], above('生鲜冷冻')),
  ],
  terms: {
    title: '订货服务条款',
    content: '<p>订单提交后由供应商确认，价格以确认时为准。</p><p>收货时请当面清点，差异请在 24 小时内反馈。</p>',
  },
  /** Who has agreed to the terms. */
  agreed: [] as (number | string)[],
});

const toImage = ({ id, imageUrl, memo, carouselType, redirectUrl }: Banner) => ({
  id,
  imageUrl,
  memo,
  carouselType,
  redirectUrl,
});

/**
 * An unknown id gives an empty list, just like a banner without promotions.
 */
const promotionsBehind = (path: string): Endpoint =>
  get(path, ({ world }, id) => world.home.banners.find((one) => one.id === Number(id))?.promotionIds ?? []);

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETCORPADIMAGES, ({ world }) => world.home.banners.filter(({ place }) => !place).map(toImage)),

  get(router.HTTP_PRODUCT_ADVERTISEMENTIMAGELIST, ({ world, asker, query }) => {
    // A missing or zero class becomes undefined, which equals the `classId` of banners bound to no
    // class. So place 1 without a class finds banner 5, and place 10 without one finds nothing.
    const classId = Number(query.productClassId) || undefined;
    const bizId = asker.customer?.relations[0]?.bizId;
    return world.home.banners
      .filter((one) => one.place === Number(query.advertisementPlace) && one.classId === classId)
      .map(({ id, imageUrl, memo }) => ({ id, imageUrl, memo, bizId }));
  }),

  promotionsBehind(router.HTTP_PRODUCT_CAROUSELIMAGEPROMOTION),
  promotionsBehind(router.HTTP_PRODUCT_ADVERTISEMENTIMAGEPROMOTION),

  get(router.HTTP_COMMON_ISCONFIRMEDSERVICETERMS, ({ world, asker }) => ({
    ...world.home.terms,
    confirm: world.home.agreed.includes(asker.account.user.userId),
  })),

  post(router.HTTP_COMMON_CONFIRMSERVICETERMS, ({ world, asker }) => {
    world.home.agreed.push(asker.account.user.userId);
  }),
];
