/** Keeps a picture out of sight that can't be loaded, until another address has brought one. */
export function hideMissing({ target }: Event): void {
  const { style } = target as HTMLImageElement;
  style.visibility = 'hidden';
  target!.addEventListener('load', () => style.removeProperty('visibility'), { once: true });
}
