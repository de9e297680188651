import type { Page } from '../../app/Screen';
import { currentPage } from '../../app/views';
import { bottomButton, html, oneAtATime, openSheet, textArea, texts, toast, typeAtOnce } from '../ui';

const t = texts('services', 'askReason');

interface ReasonOptions {
  title: string;
  /** Stands in the empty field, and is said to who sends it so: "请输入驳回理由". */
  hint: string;
  /** The line that it is about, if not the whole document. */
  lineId?: number;
  /** Answers whether the server has taken it. Until then the text stays. */
  send: (reason: string) => Promise<boolean>;
}

/** The reason that was typed last and hasn't been sent: a tap beside the sheet costs nobody his words. */
let unsent: { page?: Page; title?: string; lineId?: number; reason: string } = { reason: '' };

/** Asks why a document is sent back or closed. */
export function askReason({ title, hint, lineId, send }: ReasonOptions): void {
  const page = currentPage();
  const isSame = unsent.page === page && unsent.title === title && unsent.lineId === lineId;
  let reason = isSame ? unsent.reason : '';
  const submit = oneAtATime(async () => {
    if (!reason.trim()) toast(hint, 'tips');
    else if (await send(reason.trim())) {
      unsent = { reason: '' };
      sheet.close();
    }
  });
  const changed = (text: string) => {
    reason = text;
    unsent = { page, title, lineId, reason };
  };
  const sheet = openSheet({
    title: () => title,
    content: () =>
      html`<div class="field reason">${textArea({ value: reason, label: title, placeholder: hint, maxLength: 255, changed })}</div>`,
    foot: () => bottomButton(t('确定'), submit),
  });
  typeAtOnce();
}
