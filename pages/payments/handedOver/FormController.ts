import { sendForm, sendMarkup } from '../../../app/providerForm';

/** What the client posts to the popup in which it has opened this page. */
interface Message {
  /** "string": `data` is a provider's whole form, else the value of its one field. */
  type: string;
  data: string;
  url: string;
  name: string;
}

/** In the app's package the pages are files. Browsers call their origin "file://" or "null", some of them both. */
const nameOf = (origin: string): string => (origin === 'file://' ? 'null' : origin);

addEventListener('message', ({ source, origin, data }: MessageEvent<Message>) => {
  // Anybody can frame this page; only the client around it is listened to.
  if (parent === window || source !== parent || nameOf(origin) !== nameOf(self.origin)) return;
  if (data.type === 'string') sendMarkup(data.data);
  else sendForm({ address: data.url, fields: [[data.name, data.data]] });
});
