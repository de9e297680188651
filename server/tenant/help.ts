/*
 * Answers a dealer's requests for help: article titles grouped by category, the text of one
 * article, and the ways to reach somebody. The handlers read `world.help`, which has the shape
 * that `seed` builds, and change nothing in it. The list carries ids and names without the texts,
 * so a client fetches an article separately by its id.
 */
import { router } from '../../app/router';
import { type Endpoint, get, refuse } from '../endpoints';

/** How dealers help themselves, and whom they ask. */
export const seed = () => ({
  categories: [
    {
      name: '下单与支付',
      articles: [
        { id: 1, name: '怎样修改已提交的订单', content: '<p>订单确认前可以撤回修改；确认后请联系业务员。</p>' },
        { id: 2, name: '线下转账后多久到账', content: '<p>上传凭证后，财务一般在两小时内确认。</p>' },
      ],
    },
    {
      name: '收货与退货',
      articles: [
        { id: 3, name: '收到的货有破损怎么办', content: '<ol><li>拍照留存</li><li>24 小时内提交退货单</li></ol>' },
      ],
    },
  ],
  contactWays: [
    { type: 'qq', contactNum: '2850017731', nickname: '小沅' },
    { type: 'qq', contactNum: '2850017732', nickname: '小禾' },
    { type: 'wechat', contactNum: 'yuanhe-service', nickname: '售后' },
    { type: 'phone', contactNum: '0571-86120018', nickname: '订货热线' },
    { type: 'phone', contactNum: '13906710018', nickname: '' },
  ],
  /** The supplier's official account. */
  official: { weChatImg: '/pictures/brand-1.svg', weChatDescription: '沅禾订货助手' },
});

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETHELPCATEGORIES, ({ world }) =>
    world.help.categories.map(({ name, articles }) => ({
      name,
      subArticle: articles.map((article) => ({ id: article.id, name: article.name })),
    })),
  ),

  get(router.HTTP_AGENT_GETARTICLE, ({ world }, id) => {
    // Articles are searched across the categories, so an id must be unique over all of them: the
    // second category goes on with 3 after 1 and 2.
    const article = world.help.categories.flatMap(({ articles }) => articles).find((one) => one.id === Number(id));
    if (!article) throw refuse('文章不存在');
    return { name: article.name, articleDetail: { content: article.content } };
  }),

  get(router.HTTP_AGENT_GETCONTACTWAY4AGENT, ({ world }) => world.help.contactWays),
];
