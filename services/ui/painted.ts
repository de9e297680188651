/** Settles once what has just been drawn is on the screen, and the phone has had time for a tap. */
export const painted = (): Promise<void> =>
  new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(resolve))));
