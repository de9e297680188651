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

// Browsers look for a caret left behind in a removed field at every frame, through the whole page: long lists would jerk.
addEventListener('focusout', () => getSelection()?.removeAllRanges());
