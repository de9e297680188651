import Framework7 from 'framework7/lite';

// Our own styles hold the colours.
Object.assign(Framework7.prototype, { setColors: () => {} });

export const framework = new Framework7({
  el: '#app',
  name: 'Dovrik',
  theme: 'ios',
  iosTranslucentBars: false,
  iosTranslucentModals: false,
  touch: { tapHold: false, touchHighlight: false, touchRipple: false },
});

// Some phones leave a field only when another one is tapped: what was typed must be known before a button goes by it.
addEventListener('mousedown', ({ target, defaultPrevented }) => {
  const field = document.activeElement as HTMLElement | null;
  if (!defaultPrevented && field?.matches('input, textarea') && (target as Element).closest('button')) field.blur();
});

// Browsers look for a caret left behind in a removed field at every frame, through the whole page: long lists would jerk.
addEventListener('focusout', () => getSelection()?.removeAllRanges());
