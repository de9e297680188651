/*
 * Keeps files in memory as a map from a path to the promise of its content, so a path can be
 * handed out before the file is ready. Album pictures, compressed copies and downloads all enter
 * through add, and compress and upload fetch them through read. No entry is ever removed.
 */
import { canvasOf, scenes, takePhoto, toJpeg } from './pictures';

/** The files of the phone by their path. Its photographs are there once somebody looks at them. */
export function createFiles() {
  const files = new Map<string, Promise<Blob>>();
  let copies = 0;

  const read = async (path: string): Promise<Blob> => {
    const file = await files.get(path);
    if (!file) throw { code: -4, message: `There is no file ${path}` };
    return file;
  };

  const add = (path: string, file: Promise<Blob>): string => {
    files.set(path, file);
    return path;
  };

  return {
    read,
    add,

    /** The paths of the pictures in the album. */
    album(): string[] {
      for (const scene of scenes) {
        const path = `album/${scene.name}`;
        // A picture is drawn once and then kept, so its random grain stays the same at every look.
        if (!files.has(path)) add(path, takePhoto(scene));
      }
      return [...files.keys()].filter((path) => path.startsWith('album/'));
    },

    async compress(path: string, { quality, width }: { quality: number; width: number }): Promise<string> {
      const picture = await createImageBitmap(await read(path));
      // The width is a share: 0.5 turns 2400 by 1800 into 1200 by 900.
      const { canvas, context } = canvasOf(Math.round(picture.width * width), Math.round(picture.height * width));
      context.drawImage(picture, 0, 0, canvas.width, canvas.height);
      // The counter keeps copies of one picture apart, as in temp/1/receipt.jpg and
      // temp/2/receipt.jpg.
      copies += 1;
      return add(`temp/${copies}/${path.split('/').at(-1)}`, toJpeg(canvas, quality / 100));
    },

    async upload(path: string, address: string, fields: Record<string, string>) {
      const form = new FormData();
      form.append('file', await read(path), path.split('/').at(-1));
      for (const [name, value] of Object.entries(fields)) form.append(name, value);
      const response = await fetch(address, { method: 'POST', body: form });
      return { status: response.status, text: await response.text() };
    },

    async download(address: string, name: string) {
      const response = await fetch(address);
      return { status: response.status, path: add(`download/${name}`, response.blob()) };
    },
  };
}
