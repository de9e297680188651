/*
 * Collects faults that a user would meet on the current page and returns them as readable lines.
 * lookOver hands inspect to the browser, which first stops endless animations, then measures text
 * nodes against the boxes that clip them, and last checks controls for a name, for being covered
 * and for their size under a finger. Both passes report through tell, which merges faults of one
 * kind in the shared map found. The control pass scrolls the page, so it ends at another place
 * than it began.
 */
import type { Page } from 'playwright-core';

/**
 * What is wrong with the page on screen for somebody who looks at it, taps on it or has it read out:
 * a line for each kind of fault that says what to do.
 */
export const lookOver = (page: Page): Promise<string[]> => page.evaluate(inspect);

/** Runs in the browser, so it has to bring all that it needs. */
function inspect(): string[] {
  const TOUCH = 44;
  /** Neighbours share the room between them. */
  const BESIDE_ANOTHER = 32;
  const CONTROLS = 'a, button, input, select, textarea, [role=button]';
  // Without a current page in the active tab this is null, and the tree walker below throws
  // instead of reporting a page without faults.
  const screen = document.querySelector('.view.tab-active > .page-current')!;
  const found = new Map<string, { first: string; count: number }>();
  // What takes turns covers one another.
  for (const movement of document.getAnimations()) {
    if (movement.effect?.getTiming().iterations === Number.POSITIVE_INFINITY) movement.cancel();
  }

  const tell = (element: Element, fault: string) => {
    const selector = ({ localName, classList }: Element) => [localName, ...classList].join('.');
    const text = element.textContent?.trim().replace(/\s+/g, ' ').slice(0, 20) || element.ariaLabel;
    const kind = `${element.classList.length > 0 ? '' : `${selector(element.parentElement!)} > `}${selector(element)}`;
    // Twelve characters keep the sort of fault but drop its details: "is too small" is the same
    // key for 20×20 and 30×18, so both count as one kind and the first one's text is shown.
    const before = found.get(kind + fault.slice(0, 12));
    if (before) before.count += 1;
    else found.set(kind + fault.slice(0, 12), { first: `${kind} ${text ? `"${text}"` : ''} ${fault}`, count: 1 });
  };

  /** Where the sides of an element are cut off; nothing when it can be scrolled to or ends in an ellipsis. */
  const room = (element: Element) => {
    let { left, right } = screen.getBoundingClientRect();
    // Starts from the box of the screen and narrows it by each ancestor that clips. One with
    // visible overflow cuts nothing off, so its box must not count.
    for (let around: Element | null = element; around && around !== screen; around = around.parentElement) {
      const style = getComputedStyle(around);
      if (style.textOverflow === 'ellipsis' || style.webkitLineClamp !== 'none') return undefined;
      if (/auto|scroll/.test(style.overflowX) && around.scrollWidth > around.clientWidth) return undefined;
      if (style.overflowX === 'visible') continue;
      const box = around.getBoundingClientRect();
      left = Math.max(left, box.left);
      right = Math.min(right, box.right);
    }
    return { left, right };
  };

  const texts = document.createTreeWalker(screen, NodeFilter.SHOW_TEXT);
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    const element = text.parentElement!;
    if (!text.textContent?.trim() || !element.checkVisibility({ visibilityProperty: true, opacityProperty: true })) {
      continue;
    }
    const range = document.createRange();
    range.selectNodeContents(text);
    const { left, right, width } = range.getBoundingClientRect();
    const limits = width > 0 ? room(element) : undefined;
    // One pixel of play keeps fractions of a pixel from being told as a cut.
    if (limits && (right > limits.right + 1 || left < limits.left - 1)) {
      tell(
        element,
        'is cut off at the side: let it wrap (min-width: 0; overflow-wrap: anywhere) or end in an ellipsis.',
      );
    }
  }

  const nameOf = (control: HTMLElement) => {
    const labels = [...((control as HTMLInputElement).labels ?? [])].map(({ textContent }) => textContent);
    const pictures = [...control.querySelectorAll('img')].map(({ alt }) => alt);
    const { ariaLabel, textContent, title } = control;
    return [ariaLabel, ...labels, textContent, ...pictures, title, control.getAttribute('placeholder')].some((name) =>
      name?.trim(),
    );
  };

  const controls = screen.querySelectorAll<HTMLElement>(CONTROLS);
  for (const control of controls) {
    if (control.closest('[aria-hidden=true]') || !control.checkVisibility({ visibilityProperty: true })) continue;
    if (!nameOf(control)) tell(control, 'has no name to be read out: give it a text, a label or an aria-label.');
    const isInText = [...control.parentElement!.childNodes].some(
      (one) => one.nodeType === 3 && one.textContent?.trim(),
    );
    // Disabled controls and those beside loose text in the same parent still need a name, but not
    // a size.
    if (control.matches(':disabled') || isInText) continue;

    const target = control.closest('label') ?? control;
    // elementFromPoint finds nothing outside the viewport, so scrolling has to come before the box
    // is measured.
    target.scrollIntoView({ block: 'center', inline: 'center' });
    const { left, top, width, height } = target.getBoundingClientRect();
    if (width === 0 || height === 0) continue;
    const [x, y] = [left + width / 2, top + height / 2];
    const hit = (dx: number, dy: number) => document.elementFromPoint(x + dx, y + dy);
    if (!target.contains(hit(0, 0))) {
      tell(control, `is covered by ${hit(0, 0)?.className || 'something'}: move one of them.`);
      continue;
    }
    /** How far a finger may be from the middle in one direction, and whether another control begins there. */
    const reach = (dx: number, dy: number) => {
      let way = 0;
      while (way < TOUCH && target.contains(hit(dx * (way + 1), dy * (way + 1)))) way += 1;
      return { way, ends: !!hit(dx * (way + 1), dy * (way + 1))?.closest(CONTROLS) };
    };
    // Both ways plus the middle pixel make the size: a button 40 px wide gives 20 + 19 + 1 = 40.
    // That is too small when it stands alone, where 42 is the least, but enough when another
    // control begins right at its edge, where 32 will do.
    const sizes = [
      [reach(-1, 0), reach(1, 0)],
      [reach(0, -1), reach(0, 1)],
    ].map(([one, other]) => ({
      size: one!.way + other!.way + 1,
      least: one!.ends || other!.ends ? BESIDE_ANOTHER : TOUCH - 2,
    }));
    if (sizes.some(({ size, least }) => size < least)) {
      const area = sizes.map(({ size }) => size).join('×');
      tell(
        control,
        `is too small to tap (a finger hits ${area} px): make it ${TOUCH} px, or give it the class "reach" where it must look smaller, and room.`,
      );
    }
  }
  return [...found.values()].map(({ first, count }) => (count > 1 ? `${first} (${count} times)` : first));
}
