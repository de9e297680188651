/*
 * A form for a message with a title, a text and an optional link, which is sent to the server as a
 * broadcast. What is typed collects in one object that saving checks and sends under a new id. The
 * button in the navigation bar clears the broadcast on the server and leaves the form as it is.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { getGUID } from '../../../app/utils';
import { leave } from '../../../app/views';
import { bottomButton, html, navbar, oneAtATime, showError, textField, texts, toast } from '../../../services/ui';

const t = texts('pages', 'broadCast');

/** Writes one message that every user of the client sees once. */
export class BroadCastController extends Screen {
  private message = { title: '', content: '', outhref: '' };

  pageInit() {
    // A fresh object, so that nothing typed on an earlier visit shows up again.
    this.message = { title: '', content: '', outhref: '' };
  }

  private save = oneAtATime(async () => {
    const { message, page } = this;
    // The text is checked before the title, though it stands below it, and blanks alone don't
    // count. The link may stay empty.
    if (!message.content.trim()) toast(t('广播内容不能为空'), 'tips');
    else if (!message.title.trim()) toast(t('广播标题不能为空'), 'tips');
    else {
      const reply = await rest.postData({
        url: router.HTTP_BROADCAST_SAVEBROADCAST,
        // Who has dismissed the last one sees the next by its id.
        params: { params: { id: getGUID(), ...message } },
        showPreloader: true,
        error: showError,
      });
      // Anything but code 200, no reply included, keeps the page open with the text still there.
      if (reply?.code !== 200) return;
      toast(t('广播内容已提交！'), 'success');
      await leave(page);
    }
  });

  private clear = oneAtATime(async () => {
    const reply = await rest.getJSON({ url: router.HTTP_BROADCAST_DELBROADCAST, error: showError, isAwaited: true });
    if (reply?.code === 200) toast(t('已清除广播！'), 'success');
  });

  view() {
    const field = (name: keyof typeof this.message, label: string, placeholder: string, long = false) =>
      textField({
        name,
        label,
        placeholder,
        long,
        value: this.message[name],
        required: name !== 'outhref',
        changed: (text) => {
          // Stored without drawing the page again, since nothing else on it depends on the text.
          this.message[name] = text;
        },
      });
    return html`
      ${navbar({ title: t('小喇叭'), right: html`<button class="navbar-link" @click=${this.clear}>${t('清空')}</button>` })}
      <div class="page-content">
        <section class="card">
          ${field('title', t('广播标题'), t('请输入标题'))}
          ${field('content', t('广播内容'), t('请输入广播内容'), true)}
          ${field('outhref', t('外部链接'), t('请输入外部链接'))}
        </section>
      </div>
      ${bottomButton(t('保存'), this.save)}`;
  }
}
publish({ BroadCastController });
