import { isWeiXin } from '../../app/host';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { session } from '../../app/session';
import { settings } from '../../app/settings';
import type { LoginContext } from '../../records/session';
import { confirm, showError, texts, toast } from '../ui';
import { officialAccount } from './entry';

const t = texts('services', 'binding');

/** Lets the home screen settle before it is covered by a question. */
const QUIET = 3500;

/** Offers to send messages about documents through the official account. `bound` runs once that is agreed. */
export async function wxBindUser({ userId }: Pick<LoginContext, 'userId'>, bound?: () => void): Promise<void> {
  const { weId, openId } = officialAccount();
  if (!isWeiXin() || !weId || !openId) return;
  const agreed = await confirm(t('是否与公众号建立绑定，以便获得单据消息推送？'), {
    ok: t('立即绑定'),
    cancel: t('下次再说'),
  });
  if (!agreed) return;
  const reply = await rest.postData({
    url: router.HTTP_COMMON_BINDUSER,
    params: [{ userId, openId, weId }],
    error: ({ message }) => toast(message, 'tips'),
  });
  if (reply?.code === 200) bound?.();
}

/** Whether the user gets messages through the official account; nothing when that can't be told. */
export async function fetchBinding(): Promise<boolean | undefined> {
  const reply = await rest.getJSON<unknown[] | null>({
    url: router.HTTP_COMMON_WXUSERSTATUS,
    params: { weId: officialAccount().weId, userId: session.context?.userId },
    error: showError,
  });
  return reply && !!reply.data?.length;
}

/** Ends the messages through the official account. Answers whether it did. */
export async function unbind(): Promise<boolean> {
  const reply = await rest.postData({
    url: format(router.HTTP_COMMON_UNBINDUSER, officialAccount().weId),
    params: { _method: 'DELETE' },
    error: showError,
  });
  return reply?.code === 200;
}

async function offerBinding(): Promise<void> {
  const { token, context } = session;
  await new Promise((resolve) => setTimeout(resolve, QUIET));
  if (!context || !officialAccount().weId || session.token !== token) return;
  if ((await fetchBinding()) === false) await wxBindUser(context);
}

export function checkBinding(): void {
  if (isWeiXin() && settings.runtime.bindWxUser) void offerBinding();
}

/** Tells the server which WeChat user a dealer is. */
export async function bindUserOpenId(): Promise<void> {
  const { openId } = officialAccount();
  if (!isWeiXin() || !session.context?.isAgent || !openId) return;
  await rest.postData({
    url: router.HTTP_AGENT_BINDAGENTUSEROPENID,
    params: { open_id: openId },
    quiet: true,
    error: ({ message }) => console.warn(message),
  });
}
