import './globals';
import { start } from './app/start';
import { countPageViews } from './services/statistics';
import { texts, toast } from './services/ui';
import { startWeixin } from './services/weixin';

const t = texts('main', 'main');

addEventListener('unhandledrejection', ({ reason }) => {
  console.error(reason);
  toast(t('好像出了点小问题,请稍后再试'), 'tips');
});

countPageViews();
if (startWeixin()) void start();
