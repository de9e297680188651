import { texts } from '../../../services/ui';

const t = texts('pages', 'mayHold');

/** Tells a user who is refused that the answer to his last try got lost, and what he can do. */
export const mayHold = (problem?: string) => ({
  kind: 'warning' as const,
  title: t('新密码可能已经设置成功'),
  text: t('上次提交没有收到答复，请先用新密码登录。'),
  note: problem,
});
