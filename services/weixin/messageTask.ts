import { switchAccent } from '../../app/login/otherLogins';
import { session } from '../../app/session';
import { mainViewReady, open } from '../../app/views';
import { messagePage } from '../device/messagePages';
import { texts, toast } from '../ui';
import { wxTask } from './entry';

const t = texts('services', 'messageTask');

/** Opens the document that a WeChat message is about, in the account that got the message. */
export async function execWxTask(): Promise<void> {
  const task = wxTask.pop();
  if (!task) return;
  await mainViewReady();
  if (task.userId !== String(session.context?.userId) && !(await switchAccent(task.userId))) return;
  const page = messagePage(task.orderType, task.no);
  if (page) await open(page);
  else toast(t('暂不支持该类型消息查看,未来版本会支持'), 'tips');
}
