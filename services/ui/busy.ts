import { html, render } from './html';

let running = 0;
let box: HTMLElement | undefined;

function draw() {
  if (running > 0 && !box) {
    box = document.createElement('div');
    box.className = 'busy';
    box.setAttribute('role', 'progressbar');
    render(html`<div class="busy-box"><div class="spinner"></div></div>`, box);
    document.body.append(box);
  } else if (running === 0) {
    box?.remove();
    box = undefined;
  }
}

/** Covers the screen until every piece of work under it has ended. */
export async function busy<T>(work: Promise<T>): Promise<T> {
  running += 1;
  draw();
  try {
    return await work;
  } finally {
    running -= 1;
    draw();
  }
}

/** Wraps an action so that taps are ignored while it still runs. */
export function once<A extends unknown[]>(action: (...args: A) => Promise<unknown>): (...args: A) => Promise<void> {
  let running = false;
  return async (...args) => {
    if (running) return;
    running = true;
    try {
      await action(...args);
    } finally {
      running = false;
    }
  };
}
