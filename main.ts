import './globals';
import { start } from './app/start';
import { texts, toast } from './services/ui';

const t = texts('main', 'main');

addEventListener('unhandledrejection', ({ reason }) => {
  console.error(reason);
  toast(t('好像出了点小问题,请稍后再试'), 'tips');
});

void start();
