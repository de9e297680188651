/*
 * Puts a button on the imitated phone's screen that opens a dialog for events a browser page
 * doesn't get by itself: the back key, a lost network, leaving the app, push messages. The dialog
 * does none of this itself but calls the functions in Buttons, which the caller supplies. Only the
 * refusal of permissions is written straight into the phone.
 */
import { html } from 'lit-html';
import type { PushMessage } from '../records/nativeShell';
import type { Phone } from './phone';

interface Buttons {
  badge(): string;
  online(): boolean;
  setOnline(online: boolean): void;
  pause(): void;
  resume(): void;
  pressBack(): void;
  push(message: PushMessage): void;
  tapPush(message: PushMessage): void;
  startWith(message: PushMessage): void;
}

const TYPES = ['ORDER', 'PAYMENT', 'REFUND', 'NOTICE', 'REBATE', 'SALERETURN', 'OTHER'];

/** The message as the server writes it, in the form of its form. */
function messageIn(form: HTMLFormElement): PushMessage {
  // The keys are the name attributes of the select and the input in the form below.
  const { type, no } = Object.fromEntries(new FormData(form));
  const text = JSON.stringify({ type, no, title: '您有新的消息', content: `单据 ${no} 有更新，请及时查看` });
  // Both fields carry the same JSON text, so a reader of either one finds the type and the number.
  return { content: text, payload: text };
}

/** A small handle at the edge of the screen opens what else happens to a phone. */
export function installPanel({ screen, permissions }: Phone, buttons: Buttons): void {
  const open = () =>
    screen
      .ask<void>('The phone', (close) => {
        // Called while the template is built and returns the handler. The dialog is closed first,
        // so the action meets the screen without it.
        const press = (action: () => void) => () => {
          close();
          action();
        };
        const send = (event: SubmitEvent) => {
          // Otherwise the browser would submit the form and load the page anew.
          event.preventDefault();
          const message = messageIn(event.target as HTMLFormElement);
          // The three submit buttons have the names of methods in Buttons as their values, so the
          // pressed one picks the call below. Renaming a method means changing its button too.
          const way = (event.submitter as HTMLButtonElement).value as 'push' | 'tapPush' | 'startWith';
          close();
          buttons[way](message);
        };
        const refuse = (event: Event) => {
          // Takes effect at once and leaves the dialog open; the phone looks at this flag at each
          // request.
          permissions.refused = (event.target as HTMLInputElement).checked;
        };
        return html`
          <div class="row">
            <button @click=${press(buttons.pressBack)}>Back key</button>
            <button @click=${press(() => buttons.setOnline(!buttons.online()))}>
              ${buttons.online() ? 'Lose the network' : 'Find the network'}
            </button>
            <button @click=${press(buttons.pause)}>Leave the app</button>
            <button @click=${press(buttons.resume)}>Return to it</button>
          </div>
          <small>The app's badge shows ${buttons.badge()}</small>
          <form @submit=${send}>
            <div class="row">
              <select name="type" aria-label="Type">${TYPES.map((type) => html`<option>${type}</option>`)}</select>
              <input name="no" value="UO-2026-0001" aria-label="Number" />
            </div>
            <div class="row">
              <button name="way" value="push">Push this message</button>
              <button name="way" value="startWith">Start the app with it</button>
              <button name="way" value="tapPush">Tap its notice</button>
            </div>
          </form>
          <label><input type="checkbox" .checked=${permissions.refused} @change=${refuse} /> Refuse camera, album and location</label>`;
      })
      .catch(() => {});
  screen.show(html`<button class="handle" aria-label="The phone" @click=${open}>⋮</button>`);
}
