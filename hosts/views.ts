import type { ChildView, NativeShell } from '../records/nativeShell';

type Views = NativeShell['views'];
type ViewEvent = Parameters<ChildView['on']>[0];

/** The child views that are open, the uppermost last. */
const stack: ChildView[] = [];

/** Follows a dotted name such as "myApp.toast" through a page. */
function call(page: Window, name: string, values: unknown[]): void {
  const find = (found: unknown, part: string) => (found as Record<string, unknown> | undefined)?.[part];
  const called = name.split('.').reduce(find, page as unknown);
  if (typeof called === 'function') called(...values);
}

/** The page in a frame, unless it is a foreign one. */
function pageIn(frame: HTMLIFrameElement): Window | undefined {
  try {
    return frame.contentDocument ? frame.contentWindow! : undefined;
  } catch {
    return undefined;
  }
}

/** The web views as one page sees them. Children are frames that get a shell of their own. */
export function viewsOf(page: Window, shellFor: (views: Views) => NativeShell, own: Views['own']): Views {
  return {
    own,
    open({ url, id, extras = {}, top = 0, isClear }) {
      const handlers: [ViewEvent, () => void][] = [];
      const tell = (event: ViewEvent) => {
        for (const [name, handler] of handlers) if (name === event) handler();
      };
      const frame = page.document.createElement('iframe');
      const child: ChildView = {
        close() {
          if (!frame.isConnected) return;
          frame.remove();
          stack.splice(stack.indexOf(child), 1);
          tell('closed');
        },
        call: (name, ...values) => {
          const shown = pageIn(frame);
          if (shown) call(shown, name, values);
        },
        readField: async (field) =>
          pageIn(frame)?.document.querySelector<HTMLInputElement>(`#${CSS.escape(field)}`)?.value,
        on: (event, handler) => handlers.push([event, handler]),
      };
      frame.id = id;
      frame.allow = 'geolocation';
      frame.style.cssText = `position:fixed;z-index:150;inset:${top}px 0 0;width:100%;height:calc(100% - ${top}px);border:0;background:${isClear ? 'none' : '#fff'}`;
      frame.addEventListener('load', () => {
        const shown = pageIn(frame);
        if (shown && !shown.nativeShell) {
          const opener: ChildView = {
            close: own.close,
            call: (name, ...values) => call(page, name, values),
            readField: async () => undefined,
            on: () => {},
          };
          shown.nativeShell = shellFor(viewsOf(shown, shellFor, { extras, opener, close: child.close }));
          shown.document.dispatchEvent(new Event('plusready'));
          shown.addEventListener('pagehide', () => tell('loading'));
        }
        tell('loaded');
      });
      queueMicrotask(() => tell('loading'));
      frame.src = url;
      page.document.body.append(frame);
      stack.push(child);
      return child;
    },
    closeOthers() {
      while (closeUppermost());
    },
  };
}

/** Answers whether there was a child view for the back key to close. */
export function closeUppermost(): boolean {
  const view = stack.at(-1);
  view?.close();
  return view !== undefined;
}
