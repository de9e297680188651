import { type FrameOptions, frames } from '../../device/frames';

/** Opens an outside page over the screen. Answers with what it has to say, or with nothing when it is closed. */
export const askOutsidePage = (page: Pick<FrameOptions, 'url' | 'title' | 'data'>): Promise<unknown> =>
  new Promise((resolve) => {
    // An answer closes the page first and is handed over then.
    const onClose = () => setTimeout(resolve);
    if (!frames({ ...page, onClose }, resolve)) resolve(undefined);
  });
