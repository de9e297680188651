/*
 * Draws boxes, questions and toasts in one shadow root that it adds to the page's body. All of
 * them go through show, which gives a view its own layer in that root and answers with the
 * function that removes it. ask and confirm wrap this in promises that a tap settles, and askText
 * is built on ask. Layers know nothing of each other, so several can be open at once.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html';

const style = html`
  <style>
    :host { all: initial; font: 14px/1.5 system-ui, sans-serif; color: #e8eaf0; }
    * { box-sizing: border-box; }
    .cover { position: fixed; z-index: 200; inset: 0; display: grid; align-items: end; background: rgb(10 12 18 / 60%); }
    .cover.full { align-items: center; justify-items: center; background: #0b0d12; }
    .box { display: flex; flex-direction: column; gap: 10px; max-height: 86vh; padding: 16px; overflow: auto; border-radius: 14px 14px 0 0; background: #1c2029; }
    h2 { margin: 0; font-size: 15px; }
    p { margin: 0; white-space: pre-line; }
    button, input, select { min-height: 40px; padding: 6px 12px; border: 0; border-radius: 8px; background: #2b313e; color: inherit; font: inherit; text-align: left; }
    input { width: 100%; }
    button { cursor: pointer; }
    button.quiet { background: none; color: #9aa3b5; text-align: center; }
    small { display: block; color: #9aa3b5; overflow-wrap: anywhere; }
    form { display: grid; gap: 8px; }
    label { display: flex; align-items: center; gap: 8px; }
    label input { width: auto; min-height: 0; }
    .pictures { display: grid; grid-template-columns: repeat(3, 1fr); gap: 8px; }
    .pictures button { padding: 6px; }
    .pictures img { display: block; width: 100%; height: 72px; border-radius: 4px; object-fit: cover; }
    .paper { padding: 12px 0; background: #fff; }
    .paper img { display: block; max-width: 100%; margin: 0 auto; }
    .row { display: flex; flex-wrap: wrap; align-items: center; gap: 8px; }
    .row > * { flex: 1 1 auto; width: auto; }
    .toast { position: fixed; z-index: 201; right: 40px; bottom: 96px; left: 40px; padding: 10px; border-radius: 20px; background: rgb(40 44 54 / 92%); text-align: center; pointer-events: none; }
    .handle { position: fixed; z-index: 199; bottom: 60px; left: 0; min-height: 0; width: 18px; height: 28px; padding: 0; border-radius: 0 8px 8px 0; background: rgb(40 44 54 / 45%); text-align: center; }
  </style>`;

/** What the phone itself draws, over the page and apart from its styles. */
export function createScreen() {
  const element = document.createElement('div');
  element.id = 'phone';
  const root = element.attachShadow({ mode: 'open' });
  render(style, root);
  // The body must already be there when createScreen is called.
  document.body.append(element);

  /** Shows something until the answer is called. */
  function show(view: TemplateResult): () => void {
    // Every view needs a container of its own, because lit-html replaces what it rendered into the
    // same one before: a second view would wipe out the first.
    const layer = document.createElement('div');
    render(view, layer);
    root.append(layer);
    return () => layer.remove();
  }

  /** A box from the lower edge, which its content closes with an answer. It fails when the user leaves it. */
  function ask<T>(title: string, content: (answer: (value: T) => void) => TemplateResult): Promise<T> {
    return new Promise((resolve, reject) => {
      // The layer goes first, so whatever waits for the answer can open the next box without this
      // one still lying there.
      const answer = (value: T) => {
        close();
        resolve(value);
      };
      const leave = () => {
        close();
        // Code -2 marks leaving as different from a failure; settle in hosts/wechat.ts turns it
        // into cancel.
        reject({ code: -2, message: 'The user has left' });
      };
      // answer and leave use close before it has a value. That works because they run on a tap,
      // after show has returned; content must therefore not call answer while it builds its
      // template.
      const close = show(html`
        <div class="cover">
          <div class="box" role="dialog" aria-label=${title}>
            <h2>${title}</h2>
            ${content(answer)}
            <button class="quiet" @click=${leave}>Leave</button>
          </div>
        </div>`);
    });
  }

  return {
    show,
    ask,

    toast(text: string): void {
      // show runs at once; what the timer calls after 2.5 seconds is the remover that it answered
      // with.
      setTimeout(show(html`<div class="toast" role="status">${text}</div>`), 2500);
    },

    // Resolves with the index of the tapped button: of Pay and Cancel, Pay gives 0 and Cancel 1.
    // It doesn't reject, so callers must compare the index, and an empty list of buttons would
    // leave no way to close the box.
    confirm: (text: string, title: string, buttons: string[]): Promise<number> =>
      new Promise((resolve) => {
        const close = show(html`
          <div class="cover">
            <div class="box" role="alertdialog">
              ${title ? html`<h2>${title}</h2>` : nothing}
              <p>${text}</p>
              ${buttons.map((button, index) => {
                const tap = () => {
                  close();
                  resolve(index);
                };
                return html`<button @click=${tap}>${button}</button>`;
              })}
            </div>
          </div>`);
      }),

    /** Lets the developer choose or type what the phone would have read or heard. */
    askText: (title: string, suggestions: { name: string; text: string }[]): Promise<string> =>
      ask(title, (answer) => {
        const send = (event: Event) => {
          // Otherwise the browser would submit the form itself and load the page anew.
          event.preventDefault();
          answer(new FormData(event.target as HTMLFormElement).get('text') as string);
        };
        return html`
          ${suggestions.map(
            ({ name, text }) => html`<button @click=${() => answer(text)}>${name}<small>${text}</small></button>`,
          )}
          <form @submit=${send}><input name="text" placeholder="Anything else" /></form>`;
      }),
  };
}
