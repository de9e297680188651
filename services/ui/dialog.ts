/*
 * Shows a question or message on a layer and hands back the user's answer as a promise. A tapped
 * button first stores its value and then closes the layer; the closing itself settles the promise,
 * so a dialog closed in another way answers undefined. The yes-or-no question is built on this and
 * turns undefined into false.
 */
import { html, icon, nothing, type TemplateResult } from './html';
import { type Layer, openLayer } from './layers';
import { texts } from './texts';

const t = texts('services', 'dialog');

export type DialogKind = 'info' | 'warning' | 'error' | 'success';

export interface DialogButton<T> {
  text: string;
  value: T;
  strong?: boolean;
  /** Keeps the dialog open when it answers false. */
  check?: () => boolean | Promise<boolean>;
}

export interface DialogOptions<T> {
  kind?: DialogKind;
  title?: string;
  text?: string;
  note?: string;
  /** Drawn under the text, again on every `update` of the layer. */
  content?: (layer: () => Layer) => TemplateResult;
  buttons: DialogButton<T>[];
  /** A close icon in the corner; it answers nothing. */
  closable?: boolean;
}

const icons = {
  info: () => icon('info', 'dialog-icon'),
  warning: () => icon('triangle-alert', 'dialog-icon warning'),
  error: () => icon('x', 'dialog-icon error'),
  success: () => icon('check', 'dialog-icon success'),
};

/** Shows a dialog and answers with the value of the tapped button, or nothing when it was closed. */
export function dialog<T>(options: DialogOptions<T>): Promise<T | undefined> {
  return new Promise((resolve) => {
    // Stays undefined until a button has passed its check.
    let answer: T | undefined;
    // A check that answers false, or throws, ends the tap before the answer is stored, so the
    // dialog stays open.
    const tap = async (button: DialogButton<T>) => {
      if (button.check && !(await button.check())) return;
      answer = button.value;
      layer.close();
    };
    // A function, so that the layer can draw it again. The content gets a getter instead of the
    // layer itself, because the constant below has no value until `openLayer` has returned.
    const view = () => html`
      <div class="dialog">
        <div class="dialog-body">
          ${options.kind ? icons[options.kind]() : nothing}
          ${options.title ? html`<h2 class="dialog-title">${options.title}</h2>` : nothing}
          ${options.text ? html`<p class="dialog-text">${options.text}</p>` : nothing}
          ${options.note ? html`<p class="dialog-note">${options.note}</p>` : nothing}
          ${options.content?.(() => layer) ?? nothing}
        </div>
        ${
          options.closable
            ? html`<button class="dialog-close" aria-label=${t('关闭')} @click=${() => layer.close()}>${icon('x')}</button>`
            : nothing
        }
        <div class="dialog-buttons ${options.buttons.length > 2 ? 'stacked' : ''}">
          ${options.buttons.map(
            (button) => html`
              <button class="dialog-button ${button.strong ? 'strong' : ''}" @click=${() => tap(button)}>${button.text}</button>`,
          )}
        </div>
      </div>`;
    // An empty title gives way to the text as the name. One button without further content makes
    // it a mere message.
    const layer: Layer = openLayer('dialog', view, {
      name: options.title || options.text,
      fixed: true,
      isMessage: options.buttons.length === 1 && !options.content,
      // The one place that settles the promise, so `answer` must be set before the layer closes.
      closed: () => resolve(answer),
    });
  });
}

export interface ConfirmOptions {
  /** "提示信息" unless given; none when empty. */
  title?: string;
  ok?: string;
  cancel?: string;
}

export async function confirm(message: string, options: ConfirmOptions = {}): Promise<boolean> {
  // Defaults come in with `??`, so an empty title stays empty and `dialog` then draws no heading.
  const answer = await dialog({
    kind: 'warning',
    title: options.title ?? t('提示信息'),
    text: message,
    buttons: [
      { text: options.cancel ?? t('取消'), value: false },
      { text: options.ok ?? t('确定'), value: true, strong: true },
    ],
  });
  // Closed without a button counts as a no.
  return answer ?? false;
}
