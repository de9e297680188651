import { isIos } from '../../app/host';
import { getUrl } from '../../app/rest';
import { session } from '../../app/session';
import { backStatus } from '../../app/shell/backKey';
import { type Attachment, fileKinds } from '../../records/attachment';
import type { Envelope } from '../../records/envelope';
import { busy, html, nothing, type TemplateResult, texts, toast } from '../ui';

const t = texts('services', 'upload');

const ATTACHMENTS = 'mf/uploadAttachments';
/** Nobody waits longer for the answer to an upload, in milliseconds. */
export const UPLOAD_TIMEOUT = 300_000;
const MAX_SIZE = 5 * 1024 * 1024;

const ACCEPTED = new RegExp(`\\.(${[...fileKinds, ...fileKinds.map((kind) => kind.toUpperCase())].join('|')})$`);

/** For a field that takes a file: an iPhone then turns its photos into a kind that can be read everywhere. */
export const acceptedKinds = (): string | undefined =>
  isIos() ? fileKinds.map((kind) => `.${kind}`).join() : undefined;

let running = 0;

export const isUploading = (): boolean => running > 0;

/** Covers the screen and holds the back key until an upload has ended, whichever way it goes. */
export async function whileUploading<T>(upload: Promise<T>): Promise<T> {
  running += 1;
  backStatus.free = false;
  try {
    return await busy(upload);
  } finally {
    running -= 1;
    backStatus.free = !isUploading();
  }
}

/** Sends a file as a form. Answers with the server's reply, whatever its code, or with the text of a failure. */
async function send(path: string, file: File, field = 'file'): Promise<Envelope<Attachment> | string> {
  if (!ACCEPTED.test(file.name)) return t('不支持此类型的文件!');
  const form = new FormData();
  form.append(field, file);
  form.append('token', session.token ?? '');
  form.append('folderName', 'orderattm');
  const timeout = new AbortController();
  const timer = setTimeout(() => timeout.abort(), UPLOAD_TIMEOUT);
  try {
    const response = await fetch(getUrl(path), { method: 'POST', body: form, signal: timeout.signal });
    const reply: Envelope<Attachment> | null = await response.json();
    return reply?.code ? reply : t('文件上传失败!');
  } catch (failure) {
    console.warn(`${path} failed`, failure);
    return timeout.signal.aborted ? t('上传文件超时,请检查网络环境') : t('文件上传失败!');
  } finally {
    clearTimeout(timer);
  }
}

interface UploadOptions {
  path?: string;
  /** The forms that take files of any size say so. */
  anySize?: boolean;
}

/**
 * Uploads a file that the user has chosen, under a waiting sign. Answers with its record,
 * or with nothing when it was refused or failed; the user is told either way.
 */
export async function uploadAttachment(
  file: File,
  { path = ATTACHMENTS, anySize }: UploadOptions = {},
): Promise<Attachment | undefined> {
  if (!anySize && file.size > MAX_SIZE) {
    toast(t('只能上传5M以下的附件'), 'tips');
    return undefined;
  }
  const reply = await whileUploading(send(path, file));
  if (typeof reply === 'string') toast(reply, 'error');
  else if (reply.code !== 200 || !reply.data) toast(reply.message || t('文件上传失败!'), 'error');
  else {
    toast(t('上传成功'), 'success');
    return reply.data;
  }
  return undefined;
}

/** Chooses a file and uploads it at once. It is not seen: the label in which it stands is what the user taps. */
export function uploadInput(uploaded: (file: Attachment) => void, options?: UploadOptions): TemplateResult {
  const take = async ({ target }: Event) => {
    const input = target as HTMLInputElement;
    const file = input.files?.[0];
    // Empty again, it takes the same file a second time.
    input.value = '';
    const record = file && (await uploadAttachment(file, options));
    if (record) uploaded(record);
  };
  return html`<input type="file" name="file" accept=${acceptedKinds() ?? nothing} class="upload-input" @change=${take} />`;
}

/** The upload as tenant scripts know it: one of the two handlers is always called. */
export function uploadPaper(
  path: string,
  input: HTMLInputElement,
  success: (reply: Envelope<Attachment>) => void,
  failure: (text: string) => void,
): false | undefined {
  const file = input.files?.[0];
  input.value = '';
  if (!file || !ACCEPTED.test(file.name)) {
    failure(t('不支持此类型的文件!'));
    return false;
  }
  void whileUploading(send(path, file, input.name || undefined)).then((reply) =>
    typeof reply === 'string' ? failure(reply) : success(reply),
  );
  return undefined;
}
