import { router } from '../../app/router';
import type { LoginContext } from '../../records/session';
import { daysAgo } from '../dates';
import { type Endpoint, get, open, post, refuse } from '../endpoints';

type Id = LoginContext['userId'];

/** What the supplier publishes to all its dealers. */
export interface Notice {
  id: number;
  title: string;
  createdDate: string;
  noticeDetail: { content: string };
  /** Shown after the login until it is read. */
  isPopup: boolean;
  readBy: Id[];
}

/** A message to one user about one of his documents. */
export interface Bulletin {
  bulletinId: number;
  userId: Id;
  voucherType: 'ORDER' | 'SALERETURN' | 'PAYMENT' | 'REFUND' | 'EXPENSEORDER' | 'REBATE';
  created: string;
  readed: boolean;
  bulletinVo: { title: string; voucherNo: string; voucherName: string; content: string };
}

export interface Broadcast {
  id: string;
  title: string;
  content: string;
  outhref?: string;
}

const notice = (id: number, isPopup: boolean, createdDate: string, title: string, content: string): Notice => ({
  id,
  title,
  createdDate,
  noticeDetail: { content: `<p>${content}</p>` },
  isPopup,
  readBy: [],
});

export const seed = () => ({
  notices: [
    notice(1, true, daysAgo(2), '节前发货安排', '节日期间暂停发货三天，请提前备货。'),
    notice(2, true, daysAgo(9), '新品上市：青梅酒礼盒', '六瓶起订，首批到货 200 箱。'),
    notice(3, false, daysAgo(28), '开票信息更新提醒', '请核对贵司的税号与开户行。'),
  ],
  bulletins: [] as Bulletin[],
  broadCast: undefined as Broadcast | undefined,
});

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETAGENTPOPNOTICES, ({ world, asker }) =>
    world.notices.notices.filter(({ isPopup, readBy }) => isPopup && !readBy.includes(asker.account.user.userId)),
  ),

  post(router.HTTP_AGENT_AGENTPOPNOTICECONFIRM, ({ world, asker }, id) => {
    const found = world.notices.notices.find((one) => one.id === Number(id));
    if (!found) throw refuse('公告不存在');
    found.readBy.push(asker.account.user.userId);
  }),

  get(
    router.HTTP_AGENT_GETBULLETINCOUNTBYUSERID,
    ({ world, asker }) =>
      world.notices.bulletins.filter(({ userId, readed }) => userId === asker.account.user.userId && !readed).length,
  ),

  post<number[]>(router.HTTP_AGENT_MODIFYBULLETINSTATUS, ({ world, asker, body }) => {
    for (const bulletin of world.notices.bulletins) {
      if (bulletin.userId === asker.account.user.userId && body.includes(bulletin.bulletinId)) bulletin.readed = true;
    }
  }),

  open.get(router.HTTP_BROADCAST_GETBROADCAST, ({ world }) => ({ broadCast: world.notices.broadCast })),
];
