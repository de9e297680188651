/*
 * Fetches the notices waiting for a dealer and shows them as slides in a dialog. The loader asks
 * the server only while the session's flag is unset, and shows the answer only if the same page is
 * still current. It then waits for the dialog, whose closing sets that flag.
 */
import { rest, unlessRefused } from '../../app/rest';
import { format, router } from '../../app/router';
import { session } from '../../app/session';
import { currentPage, open } from '../../app/views';
import { html, icon, type Layer, nothing, oneAtATime, openLayer, showError, slides, texts } from '../ui';
import { richText } from '../ui/richText';

const t = texts('services', 'popNotices');

interface PopNotice {
  id: number;
  title: string;
  noticeDetail?: { content?: string };
}

function show(notices: PopNotice[]): Promise<void> {
  // Kept to tell on closing whether the session is still the one in which the dialog was opened.
  const { token } = session;
  const read = new Set<number>();

  const markRead = oneAtATime(async ({ id }: PopNotice) => {
    const reply = await rest.postData({
      url: format(router.HTTP_AGENT_AGENTPOPNOTICECONFIRM, id),
      params: {},
      error: showError,
    });
    // Without a confirmed reply the notice stays unread, so its button remains and can be tapped
    // again.
    if (reply?.code !== 200) return;
    read.add(id);
    layer.update();
  });
  const seeAll = () => {
    layer.close();
    void open('pages/noticeList.html?notips=true');
  };
  const mark = (notice: PopNotice) =>
    read.has(notice.id)
      ? html`<button class="link soft" disabled>${t('已读')}</button>`
      : html`<button class="link" @click=${() => markRead(notice)}>${t('标为已读')}</button>`;
  const slide = (notice: PopNotice) => html`
    <article>
      <h2 class="dialog-title">${notice.title}</h2>
      <div class="notice-content">${richText(notice.noticeDetail?.content)}</div>
      ${mark(notice)}
    </article>`;

  // Declared ahead because the handlers above refer to it; they run only on taps, when it has been
  // assigned.
  let layer: Layer;
  return new Promise((resolve) => {
    layer = openLayer(
      'dialog',
      () => html`
        <div class="dialog popup-notices">
          ${slides(notices.map(slide))}
          <button class="dialog-close" aria-label=${t('关闭')} @click=${() => layer.close()}>${icon('x')}</button>
          ${
            notices.length > 1
              ? html`<div class="dialog-buttons"><button class="dialog-button" @click=${seeAll}>${t('查看全部')}</button></div>`
              : nothing
          }
        </div>`,
      {
        fixed: true,
        isMessage: true,
        // Both the close button and the link to the full list end here. If the token has changed
        // meanwhile, the flag is left alone, so the new login still gets its notices.
        closed: () => {
          // The next login shows them again.
          if (session.token === token) session.closePopNotices = true;
          resolve();
        },
      },
    );
  });
}

/**
 * Shows a dealer what his supplier wants him to read, until he closes it: once for each login. `missed` is called when he
 * has gone on meanwhile, or when there is no answer.
 */
export const loadPopNotices = oneAtATime(async (missed?: () => void) => {
  if (session.closePopNotices) return;
  const asker = currentPage();
  const url = router.HTTP_AGENT_GETAGENTPOPNOTICES;
  // A refusal yields null and counts as having no notices, whereas undefined means that no answer
  // came and leads to `missed`. An empty list shows nothing and leaves the flag unset, so a later
  // call asks again.
  const reply = await unlessRefused((refused) => rest.getJSON<PopNotice[] | null>({ url, refused }), null);
  if (reply === undefined || currentPage() !== asker) missed?.();
  else if (reply?.data?.length) await show(reply.data);
});
