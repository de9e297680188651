// Some phones leave a field only when another one is tapped: what was typed must be known before a button goes by it.
addEventListener('mousedown', ({ target, defaultPrevented }) => {
  const field = document.activeElement as HTMLElement | null;
  if (!defaultPrevented && field?.matches('input, textarea') && (target as Element).closest('button')) field.blur();
});

// Browsers look for a caret left behind in a removed field at every frame, through the whole page: long lists would jerk.
addEventListener('focusout', () => getSelection()?.removeAllRanges());
