/*
 * Builds the phone that the imitated hosts share: one screen, one set of files and one permission
 * flag, with the camera, album, speech and location on top. Whatever needs an answer from the user
 * is asked on the screen and comes back as a promise. Refusals and failures are thrown as records
 * with a code and a message.
 */
import { html } from 'lit-html';
import type { CodeFormat } from '../records/nativeShell';
import { codes } from './codes';
import { createFiles } from './files';
import { scenes } from './pictures';
import { createScreen } from './screen';

/** What every host on this phone can use. */
export function createPhone(os: 'Android' | 'iOS') {
  const screen = createScreen();
  const files = createFiles();

  /** The user refuses the camera, the album and the location, and what they would give never comes. */
  const permissions = { refused: false };
  // Looks at the flag at each call, since the panel can change it at any time.
  const permitted = () => {
    if (permissions.refused) throw { code: 1, message: 'Not permitted' };
  };

  return {
    os,
    screen,
    files,
    permissions,
    permitted,

    async choosePicture(title: string): Promise<string> {
      permitted();
      // All pictures are read before the dialog opens, so one that fails rejects the whole choice.
      const pictures = await Promise.all(
        files.album().map(async (path) => ({ path, address: URL.createObjectURL(await files.read(path)) })),
      );
      try {
        return await screen.ask<string>(
          title,
          (answer) => html`
            <div class="pictures">
              ${pictures.map(
                ({ path, address }) =>
                  html`<button aria-label=${path} @click=${() => answer(path)}><img src=${address} alt="" /></button>`,
              )}
            </div>`,
        );
      } finally {
        // Runs after an answer and after a failed dialog alike; otherwise the addresses would hold
        // on to their blobs.
        for (const { address } of pictures) URL.revokeObjectURL(address);
      }
    },

    async scan(): Promise<{ text: string; format: CodeFormat }> {
      permitted();
      const text = await screen.askText('Hold a code before the camera', codes);
      // A text that is not in the list counts as a QR code.
      return { text, format: codes.find((code) => code.text === text)?.format ?? 'QR_CODE' };
    },

    async readPicture(path: string): Promise<string> {
      // Only the end of the path counts, so a compressed copy such as temp/1/invitation.jpg still
      // yields its code.
      const scene = scenes.find(({ name }) => path.endsWith(`/${name}`));
      if (!scene?.code) throw { code: -8, message: 'There is no code in this picture' };
      return scene.code;
    },

    listen: (): Promise<string> => screen.askText('Speak', [{ name: 'A product', text: '啤酒。' }]),

    async position() {
      permitted();
      return { latitude: 30.2741, longitude: 120.1551, address: '浙江省杭州市上城区' };
    },
  };
}

export type Phone = ReturnType<typeof createPhone>;
