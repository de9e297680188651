/**
 * Keeps an element whose lower edge is the screen's above the keyboard: on many phones that lies over
 * the page instead of making it smaller. Answers how to end it.
 */
export function stayAboveKeyboard(element: HTMLElement): () => void {
  const viewport = window.visualViewport;
  const fit = () => {
    const covered = viewport ? window.innerHeight - viewport.height - viewport.offsetTop : 0;
    element.style.bottom = `${Math.max(0, covered)}px`;
  };
  viewport?.addEventListener('resize', fit);
  viewport?.addEventListener('scroll', fit);
  return () => {
    viewport?.removeEventListener('resize', fit);
    viewport?.removeEventListener('scroll', fit);
  };
}
