/*
 * Wraps the promise-based device services in functions that take callbacks. A result passes
 * through handTo to the success handler, while a failure handler, where there is one, goes
 * straight into the service.
 */
import { openEntryPage } from '../../app/login/otherLogins';
import type { PageQuery } from '../../app/Screen';
import type { Attachment } from '../../records/attachment';
import { autoKeyboard, loginreKeyboard } from './keyboard';
import { compressImage, uploadFile, uploadImage, wxUploadFile } from './pictures';
import { scan } from './scan';
import { downloadImage, share, shareServices, updateShareServices } from './share';

type Uploaded = (file: Attachment) => void;
type Refused = (message?: string) => void;

/** Hands a result to a handler, when there is both. */
const handTo =
  <T>(handler?: (result: T) => void) =>
  (result: T | undefined) => {
    // An undefined or empty result is dropped without a word, so a success handler can rely on
    // getting something.
    if (result) handler?.(result);
  };

/** The device services as tenant scripts know them, with handlers in place of promises. */
export const bridge = {
  barCode(ok: (text: string) => void = console.log, fail?: (failure: unknown) => void) {
    void scan(fail).then(handTo(ok));
  },

  loginreKeyboard,
  autoKeyboard,
  autoKeyboard1: (input: Element) => loginreKeyboard([input]),

  initMainView(url: string, query: PageQuery) {
    // The query is spread last, so a caller's own noback wins over the false given here.
    void openEntryPage(url, { noback: false, ...query });
  },

  compressImage(path: string, done: (path: string) => void) {
    // There is no failure handler here: without a result the caller's function is simply never
    // called.
    void compressImage(path).then(handTo(done));
  },

  uploadFile(url: string, path: string, folderName: string, ok: Uploaded, fail?: Refused) {
    void uploadFile(url, path, folderName, fail).then(handTo(ok));
  },

  uploadImage(url: string, folderName: string, ok: Uploaded, fail?: Refused) {
    void uploadImage(url, folderName, fail).then(handTo(ok));
  },

  wxUploadFile(ok: Uploaded, fail?: (failure: unknown) => void) {
    void wxUploadFile(fail).then(handTo(ok));
  },

  downloadImage(address: string, done?: (path: string) => void) {
    void downloadImage(address).then(handTo(done));
  },

  share(type: 'text' | 'image', { content, pictures, callback }: SharedMessage) {
    // Only the part that belongs to the type is passed on: pictures given with "text" are ignored.
    // The callback runs only if the share reports that it was sent.
    void share(type === 'text' ? { content } : { pictures }).then((sent) => sent && callback?.());
  },

  shareServices,
  updateShareSerivces: updateShareServices,
};

interface SharedMessage {
  content?: string;
  pictures?: string[];
  callback?: () => void;
}
