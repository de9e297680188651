/*
 * Publishes notices to dealers and keeps one broadcast, all in `world.notices`. A notice marked as
 * a popup is offered to a user until his confirmation adds his id to `readBy`; the list of notices
 * leaves out the text and this state, and a single notice is fetched by id. The broadcast is one
 * slot that saving overwrites and deleting empties.
 */
import { router } from '../../app/router';
import type { LoginContext } from '../../records/session';
import { type ListRequest, select } from '../conditions';
import { daysAgo } from '../dates';
import { type Endpoint, get, open, post, refuse } from '../endpoints';
import { sample } from '../goods/catalogueSeed';

type Id = LoginContext['userId'];

/** What the supplier publishes to all its dealers. */
export interface Notice {
  id: number;
  title: string;
  createdDate: string;
  noticeCategoryName?: string;
  /** "URL" for one that is only a link. */
  noticeType: 'CONTENT' | 'URL';
  url?: string;
  noticeDetail: { content: string };
  /** Shown after the login until it is read. */
  isPopup: boolean;
  /**
   * The users who have confirmed the notice. The popup endpoint compares the asker's id with
   * these, so both must be of the same type.
   */
  readBy: Id[];
}

export interface Broadcast {
  id: string;
  title: string;
  content: string;
  outhref?: string;
}

/**
 * `rest` is spread last and so overrides the defaults, which is how `link` turns a notice into a
 * URL. Each call makes its own `readBy` array, so notices never share their readers.
 */
const notice = (id: number, days: number, title: string, content: string, rest: Partial<Notice> = {}): Notice => ({
  id,
  title,
  createdDate: daysAgo(days),
  noticeType: 'CONTENT',
  noticeDetail: { content: `<p>${content}</p>` },
  isPopup: false,
  readBy: [],
  ...rest,
});

const link = (id: number, days: number, title: string, url: string): Notice =>
  notice(id, days, title, '', { noticeType: 'URL', url, noticeCategoryName: '活动' });

/**
 * Taken from the catalogue's sample, so that the link in notice 4 follows the product if its ids
 * change.
 */
const { id: productId, bizProductId } = sample.plain;

/**
 * The generated notices have ids 6 to 14 and grow older as their issue number falls: issue 9 is 40
 * days old, issue 1 is 280.
 */
export const seed = () => ({
  notices: [
    notice(1, 2, '节前发货安排', '节日期间暂停发货三天，请提前备货。', { isPopup: true, noticeCategoryName: '物流' }),
    notice(2, 9, '新品上市：青梅酒礼盒', '六瓶起订，首批到货 200 箱。', { isPopup: true, noticeCategoryName: '新品' }),
    notice(3, 28, '开票信息更新提醒', '请核对贵司的税号与开户行。', { noticeCategoryName: '财务' }),
    link(4, 30, '本周主推商品', `/agentpage/products/index?id=${productId}&bizProductId=${bizProductId}`),
    link(5, 31, '订货课堂：三分钟学会订货', 'https://www.example.com/course'),
    ...Array.from({ length: 9 }, (_, index) =>
      notice(
        6 + index,
        40 + index * 30,
        `第${9 - index}期价格政策及返利兑付时间说明`,
        '价格以订单确认时为准，返利按季度兑付。',
      ),
    ),
  ],
  broadCast: undefined as Broadcast | undefined,
  /** Pages that open over the managers' home screen. */
  forManagers: [] as { url: string }[],
});

const findNotice = ({ notices }: ReturnType<typeof seed>, id: string): Notice => {
  // `Number` lets the id from the address match. An unknown one is refused here, so callers get a
  // notice or do not go on.
  const found = notices.find((one) => one.id === Number(id));
  if (!found) throw refuse('公告不存在');
  return found;
};

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_AGENT_GETAGENTNOTICES, ({ world, body }) =>
    select(
      world.notices.notices.map(({ noticeDetail, isPopup, readBy, ...row }) => row),
      body,
    ),
  ),

  get(router.HTTP_AGENT_GETNOTICE, ({ world }, id) => findNotice(world.notices, id)),

  get(router.HTTP_AGENT_GETAGENTPOPNOTICES, ({ world, asker }) =>
    world.notices.notices.filter(({ isPopup, readBy }) => isPopup && !readBy.includes(asker.account.user.userId)),
  ),

  get(router.HTTP_AGENT_CORPPOPNOTICES, ({ world }) => world.notices.forManagers),

  post(router.HTTP_AGENT_AGENTPOPNOTICECONFIRM, ({ world, asker }, id) => {
    // Confirming twice adds the id twice, which changes nothing for the popups, as they just ask
    // whether it is there.
    findNotice(world.notices, id).readBy.push(asker.account.user.userId);
  }),

  open.get(router.HTTP_BROADCAST_GETBROADCAST, ({ world }) => ({ broadCast: world.notices.broadCast })),

  post<{ params: Broadcast }>(router.HTTP_BROADCAST_SAVEBROADCAST, ({ world, body }) => {
    world.notices.broadCast = body.params;
  }),

  get(router.HTTP_BROADCAST_DELBROADCAST, ({ world }) => {
    world.notices.broadCast = undefined;
  }),
];
