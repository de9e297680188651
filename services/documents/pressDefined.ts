import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { session } from '../../app/session';
import type { FieldDefinition } from '../../records/defines';
import type { Unmasked } from '../../records/shown';
import { type ToastKind, toast } from '../ui';
import { answerOf } from './outsideAnswer';

/** Sends a document to the service behind a button of the tenant's own, and shows what that says. */
export async function pressDefined(button: FieldDefinition, model: Unmasked, refused: ToastKind): Promise<void> {
  if (!button.outerDataUrl) return;
  const reply = await rest.postData({
    url: format(router.HTTP_COMMON_DEFINEBUTTONLINK, String(button.id)),
    params: { data: { model, context: { clientType: 2, user: session.context } } },
    showPreloader: true,
    error: ({ message }) => toast(message, refused),
  });
  const text = reply && answerOf(reply);
  if (text) toast(text, 'tips');
}
