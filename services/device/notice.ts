/*
 * Shows a tappable message in a container that is created on first use and then shared by later
 * notices. A tap and the timer both end in `close`.
 */
import { html, icon, ignoreSecondTap, render } from '../ui';

const SHOWN = 3500;

interface Notice {
  title: string;
  text: string;
  tapped: () => void;
  closed: () => void;
}

/** A message at the upper edge of the screen. It leaves by itself; a tap follows it. */
export function showNotice({ title, text, tapped, closed }: Notice): void {
  let box = document.querySelector('.push-notices');
  if (!box) {
    box = document.createElement('div');
    box.className = 'push-notices';
    document.body.append(box);
  }
  const notice = document.createElement('div');
  box.append(notice);
  const close = () => {
    // The timer still fires after a tap. Without this check `closed` would run twice for one
    // notice, and a caller that counts them would miscount.
    if (!notice.isConnected) return;
    notice.remove();
    ignoreSecondTap();
    closed();
  };
  const follow = () => {
    close();
    tapped();
  };
  render(
    html`
      <button class="push-notice" role="status" @click=${follow}>
        ${icon('bell')}<span><b>${title}</b><span>${text}</span></span>
      </button>`,
    notice,
  );
  ignoreSecondTap();
  setTimeout(close, SHOWN);
}
