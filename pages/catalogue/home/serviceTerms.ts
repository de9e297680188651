/*
 * Holds a dealer at the terms of service until he has accepted them. It asks the server for the
 * state of the terms, shows them if they are open, and reports the acceptance back.
 */
import { outLogin } from '../../../app/login/otherLogins';
import { option } from '../../../app/options';
import { rest, unlessRefused } from '../../../app/rest';
import { router } from '../../../app/router';
import { isStaff } from '../../../app/session';
import { dialog, html, showError, texts } from '../../../services/ui';
import { richText } from '../../../services/ui/richText';

const t = texts('pages', 'serviceTerms');

interface Terms {
  confirm?: boolean;
  title?: string;
  content?: string;
}

/** Asks a dealer to accept the tenant's terms. Answers whether he may go on; nothing when the server doesn't answer. */
export async function acceptTerms(): Promise<boolean | undefined> {
  if (isStaff() || option('SERVICETERMS') !== true) return true;
  const url = router.HTTP_COMMON_ISCONFIRMEDSERVICETERMS;
  const reply = await unlessRefused((refused) => rest.getJSON<Terms | null>({ url, error: showError, refused }), null);
  // Must come before the next line, whose ?. would make no answer (undefined) look like an answer
  // without terms (null), which ends in false.
  if (reply === undefined) return undefined;
  const terms = reply?.data;
  if (!terms || Object.keys(terms).length === 0) return false;
  if (terms.confirm) return true;
  const agreed = await dialog({
    title: terms.title,
    content: () => html`<div class="service-terms">${richText(terms.content)}</div>`,
    buttons: [{ text: t('同意'), value: true, strong: true }],
    closable: true,
  });
  // Closing the dialog without the button also ends here and logs the dealer out.
  if (!agreed) {
    await outLogin();
    return false;
  }
  const confirmation = { url: router.HTTP_COMMON_CONFIRMSERVICETERMS, error: showError };
  // Turns a truthy reply into true; a missing one is passed on as it is.
  return unlessRefused<boolean>(async (refused) => (await rest.postData({ ...confirmation, refused })) && true, false);
}
