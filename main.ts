import './globals';
// The first screen doesn't wait for a file of its own.
import './pages/catalogue/home/HomePageController';
import { offerAgain } from './app/failedPage';
import { restoreLanguage } from './app/session';
import { start } from './app/start';
import { startDevice } from './services/device';
import { countPageViews } from './services/statistics';
import { texts, toast, watchTaps } from './services/ui';
import { startWeixin } from './services/weixin';

const t = texts('main', 'main');

addEventListener('unhandledrejection', ({ reason }) => {
  console.error(reason);
  toast(t('好像出了点小问题,请稍后再试'), 'tips');
  void offerAgain();
});
addEventListener('error', () => void offerAgain());

// Browsers go once more through a whole file that reads a cookie while it is run: that takes longer than all the rest.
queueMicrotask(async () => {
  if (!('structuredClone' in window)) {
    try {
      await import('./app/olderPhones');
    } catch {
      // The index page says so, as when this file itself doesn't come.
      document.getElementById('client')!.dispatchEvent(new Event('error'));
      return;
    }
  }
  restoreLanguage();
  countPageViews();
  watchTaps();
  startDevice();
  if (startWeixin()) void start();
});
