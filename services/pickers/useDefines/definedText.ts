import { fileKinds } from '../../../records/attachment';
import { qzFormatDate } from '../../../records/date';
import { fieldType } from '../../../records/defines';

/** The names of files uploaded since the client's start, by their address. */
export const fileNames = new Map<string, string>();

const FILE_ADDRESS = new RegExp(`^(https?:/)?/.+\\.(${fileKinds.join('|')})$`, 'i');

/** Whether the value of a field is where a file lies. Deliveries don't say the type of their fields: the value tells. */
export const isFile = (value: string, type?: number): boolean =>
  type === undefined ? FILE_ADDRESS.test(value) : type === fieldType.file && value.includes('/');

function nameIn(address: string): string {
  const name = /[^/?]+\.\w+(?=(\?.*)?$)/.exec(address)?.[0] ?? address.split('/').at(-1)!;
  try {
    // Some stores keep their files under one name, with its folders.
    return decodeURIComponent(name).split('/').at(-1)!;
  } catch {
    return name;
  }
}

/** A file by its name in place of its address; anything else as it is. */
export const withFileName = (value: string, type?: number): string =>
  isFile(value, type) ? (fileNames.get(value) ?? nameIn(value)) : value;

/** A value as its reader sees it: of a file its name, of a time its day. */
export const definedText = (type: number, value: string): string =>
  // Stored days may carry a time.
  (type === fieldType.date && qzFormatDate(value, 'yyyy-MM-dd')) || withFileName(value, type);
