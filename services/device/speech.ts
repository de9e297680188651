import { isQelApp, shell } from '../../app/host';
import { texts, toast } from '../ui';
import { joinSpoken } from './spoken';

const t = texts('services', 'speech');

/** Answers with what the user says, or with an empty text after telling him why. A long text is more than a few words. */
export async function listen(isLong = false): Promise<string> {
  const native = shell();
  try {
    if (native) return joinSpoken(await native.speech.recognize({ engine: 'iFly' }));
    const qel = isQelApp() && window.HvQelBridge;
    if (qel) return (await (isLong && qel.voiceToText ? qel.voiceToText() : qel.speechToText())) ?? '';
    toast(t('请在APP中使用该功能!'), 'error');
  } catch {
    if (native) native.ui.toast(t('语言识别失败了！'));
    else toast(t('语音识别失败了！'), 'error');
  }
  return '';
}
