/*
 * Shows the ways to reach customer service, split into online chats and phone numbers. `read`
 * fetches the list, and `view` draws it by handing the loaded array to `contacts`. Entries whose
 * type is 'phone' become `tel:` links, while the rest go to the chat section, where only 'qq'
 * entries can be tapped.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { empty, html, icon, navbar, showError, texts, when } from '../../../services/ui';
import { openQqChat } from './openQqChat';

const t = texts('pages', 'contactServe');

interface ContactWay {
  /** "phone", "qq" or another kind of chat. */
  type: string;
  contactNum: string;
  nickname?: string;
}

/** The people at the supplier's who answer questions. */
export class ContactServeController extends LoadedScreen<ContactWay[]> {
  protected async read() {
    const url = router.HTTP_AGENT_GETCONTACTWAY4AGENT;
    const reply = await rest.getJSON<ContactWay[] | null>({ url, error: showError, isAwaited: true });
    // A falsy reply is passed on as it is, which keeps it distinct from an answer without data:
    // that one becomes an empty list and ends in the empty-state text.
    return reply && (reply.data ?? []);
  }

  view() {
    return html`
      ${navbar({ title: t('联系客服') })}
      <div class="page-content">${this.content((ways) => this.contacts(ways))}</div>`;
  }

  private contacts(ways: ContactWay[]) {
    if (ways.length === 0) return empty({ icon: icon('headset'), text: t('暂无客服联系方式') });
    const phones = ways.filter(({ type }) => type === 'phone');
    // Whatever is not exactly 'phone' lands here, so an unknown type still shows its number.
    const chats = ways.filter(({ type }) => type !== 'phone');
    return html`
      ${when(
        chats.length > 0,
        () => html`
          <section class="card">
            <h2 class="card-title">${t('在线客服')}</h2>
            <div class="chats">${chats.map(chatEntry)}</div>
          </section>`,
      )}
      ${when(
        phones.length > 0,
        () => html`
          <section class="card"><h2 class="card-title">${t('电话客服')}</h2>${phones.map(phoneRow)}</section>`,
      )}`;
  }
}
publish({ ContactServeController });

function chatEntry({ type, contactNum, nickname }: ContactWay) {
  const isQq = type === 'qq';
  const content = html`
    <span class="chat-icon">${isQq ? icon('message-circle-more') : icon('message-circle')}</span>
    ${nickname}<span class="cell-note">${contactNum}</span>`;
  return isQq
    ? html`<button class="chat" @click=${() => openQqChat(contactNum)}>${content}</button>`
    : html`<div class="chat">${content}</div>`;
}

/**
 * Without a nickname the row is numbered by its place among the phones, counted from 1: index 0
 * gives the text a 1. Because of `||` an empty nickname counts as missing too.
 */
const phoneRow = ({ contactNum, nickname }: ContactWay, index: number) => html`
  <a class="cell phone" href="tel:${contactNum}">
    <span class="cell-text">
      ${nickname || t('客服{0}', index + 1)}<span class="cell-note pick-note">${contactNum}</span>
    </span>
    ${icon('phone')}
  </a>`;
