import { outsideAddress } from '../../../app/device';
import { createRef, html, nothing, ref, render } from '../../ui/html';
import { leaveButton, shellReady, watchPayment } from './hostPage';

/** An outside page in a frame, with a way back over it. */
async function show(): Promise<void> {
  const { views } = await shellReady();
  const query = new URLSearchParams(location.search);
  const address = outsideAddress(query.get('outsideurl') ?? '');
  const leave = () => views.own.close();
  const frame = createRef<HTMLIFrameElement>();
  render(
    html`
      <div class="page popup-frame">
        ${leaveButton('popup-frame-close', leave)}
        <iframe title=${document.title} allow="geolocation" src=${address ?? nothing} ${ref(frame)}></iframe>
      </div>`,
    document.body,
  );
  // A foreign page does not let itself be read.
  const readStatus = async () => {
    const field = frame.value?.contentDocument?.getElementById('payStatus');
    return (field as HTMLInputElement | null | undefined)?.value;
  };
  void watchPayment(query.get('activeType'), readStatus, views, leave);
}

void show();
