import type { ActionButton } from './actionBar';

/** Marks the one button that leads the document on: the first of these kinds that is there. */
export function emphasised<Kind extends string>(
  buttons: ActionButton<Kind>[],
  leadingOn: NoInfer<Kind>[],
): ActionButton<Kind>[] {
  const strong = leadingOn.find((kind) => buttons.some((button) => button.kind === kind));
  return buttons.map((button) => ({ ...button, strong: button.kind === strong }));
}
