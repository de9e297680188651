/*
 * Runs the scanner's view: a code comes from the camera or from a picture of the album, and both
 * ways end in finish, which hands it to the view that opened this one and closes this one.
 */
import { html, render } from '../../ui/html';
import { texts } from '../../ui/texts';
import { shellReady } from '../outside/hostPage';

const t = texts('services', 'barCode');

/** The scanner has a web view of its own, without the client around it. */
async function show(): Promise<void> {
  const native = await shellReady();
  const { own } = native.views;
  let camera: { stop(): void } | undefined;

  const finish = (text: string, format = '', file = '') => {
    camera?.stop();
    // The opener takes the format before the text, unlike finish itself. A picture's code arrives
    // as an empty format, the text and the picture's path.
    own.opener?.call('scanCallBack', format, text, file);
    own.close();
  };

  const readPicture = async () => {
    const picture = await native.album.choosePicture().then(
      ([path]) => path,
      () => undefined,
    );
    if (!picture) return;
    try {
      finish(await native.scanner.readPicture(picture), '', picture);
    } catch {
      // The view stays open, so another picture can be tried.
      native.ui.alert(t('无法识别此图片'));
    }
  };

  render(
    html`
      <main class="scanner"><span>${t('...载入中...')}</span></main>
      <footer class="scanner-buttons">
        <button class="wide-gap" @click=${() => own.close()}>${t('取消')}</button>
        <button @click=${readPicture}>${t('从相册选择二维码')}</button>
      </footer>`,
    document.body,
  );

  const area = document.querySelector<HTMLElement>('.scanner')!;
  native.scanner.start(area, finish).then(
    (started) => {
      camera = started;
    },
    () => {
      // Only the camera's area is overwritten; the buttons below it go on working.
      area.textContent = t('无法打开相机，请检查权限，或从相册选择二维码');
    },
  );
}

void show();
