import { html, nothing, render } from './html';

/** What each running piece of work tells the user, if anything. */
const running: { text?: string }[] = [];
/** How many questions wait for the user, on which the work waits itself. */
let questions = 0;
let box: HTMLElement | undefined;

function draw() {
  if (running.length === 0 || questions > 0) {
    box?.remove();
    box = undefined;
    return;
  }
  if (!box) {
    box = document.createElement('div');
    box.className = 'busy';
    box.setAttribute('role', 'progressbar');
    document.body.append(box);
  }
  const text = running
    .map((work) => work.text)
    .filter(Boolean)
    .at(-1);
  render(html`<div class="busy-box"><div class="spinner"></div>${text ? html`<p>${text}</p>` : nothing}</div>`, box);
}

export const isBusy = (): boolean => running.length > 0;

/** Covers the screen until every piece of work under it has ended. */
export async function busy<T>(work: Promise<T>, text?: string): Promise<T> {
  const entry = { text };
  running.push(entry);
  draw();
  try {
    return await work;
  } finally {
    running.splice(running.indexOf(entry), 1);
    draw();
  }
}

/** Uncovers the screen until the user has answered something that covered work asks him. */
export async function uncovered<T>(question: Promise<T>): Promise<T> {
  questions += 1;
  draw();
  try {
    return await question;
  } finally {
    questions -= 1;
    draw();
  }
}

/** Wraps an action so that taps are ignored while it still runs. */
export function oneAtATime<A extends unknown[]>(
  action: (...args: A) => Promise<unknown>,
): (...args: A) => Promise<void> {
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

/** After this time the user goes on with what there is. */
const PATIENCE = 4000;

/**
 * Covers the screen while what has changed is read again: a tap must meet what holds now, and the second one of a quick
 * hand nothing. Should that take too long, the user goes on with what he sees.
 */
export async function readAgain(reading: Promise<unknown>): Promise<void> {
  await busy(Promise.race([reading, new Promise((resolve) => setTimeout(resolve, PATIENCE))]));
}

/** Waits for the work, and does the rest meanwhile once the user has waited long enough. */
export async function patiently<T>(work: Promise<T>, meanwhile: () => void, patience = PATIENCE): Promise<T> {
  const late = setTimeout(meanwhile, patience);
  try {
    return await work;
  } finally {
    clearTimeout(late);
  }
}
