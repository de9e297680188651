/*
 * Gets one picture from the user and brings it to the server, through the native shell or through
 * WeChat, and answers with the attachment's record or `undefined`. In the shell a picture passes
 * from the camera or album to `sendPicture`, which has it made smaller where needed and then
 * uploaded. In WeChat the picture is first uploaded to WeChat, and our server then gets just its
 * `mediaId`. A step that has nothing to hand on gives `undefined`, which ends the chain.
 */
import { isWeiXin, shell } from '../../app/host';
import { actionFor } from '../../app/reply';
import { getUrl, rest, resultFactory } from '../../app/rest';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { inTime, parseJson } from '../../app/utils';
import type { Attachment } from '../../records/attachment';
import type { Envelope } from '../../records/envelope';
import type { NativeShell, ShellFailure } from '../../records/nativeShell';
import { busy, chooseAction, texts, toast } from '../ui';
import { isWxConfigured } from '../weixin/sdk';
import { UPLOAD_TIMEOUT, whileUploading } from './upload';

const t = texts('services', 'pictures');

/** Pictures above the first size are made smaller before they are sent, until they are below the second. */
const SMALL = 512 * 1024;
const LARGE = 1024 * 1024;

const showError = (message?: string) => toast(message, 'error');

/**
 * Lets the user take or choose a picture and uploads it. Answers with its record, or with nothing
 * when he left or it failed: he has been told.
 */
export async function addPicture(path: string, folderName: string): Promise<Attachment | undefined> {
  if (shell()) return uploadImage(path, folderName);
  // `path` and `folderName` count in the shell alone; WeChat's way has a fixed route.
  if (isWeiXin()) return wxUploadFile();
  toast(t('请在App或微信中使用该功能！'), 'tips');
  return undefined;
}

/** The same with the camera alone: for what has to be before the user now. */
export async function addPhoto(path: string, folderName: string): Promise<Attachment | undefined> {
  const native = shell();
  if (native) return sendPicture(native, await takePicture(native), path, folderName);
  if (isWeiXin()) return wxUploadFile(undefined, ['camera']);
  toast(t('请在App中或微信中使用该功能！'), 'tips');
  return undefined;
}

async function takePicture({ camera, ui }: NativeShell): Promise<string | undefined> {
  try {
    return await camera.takePicture();
  } catch {
    ui.toast(t('拍照失败！'));
    return undefined;
  }
}

async function choosePicture({ album, ui }: NativeShell): Promise<string | undefined> {
  try {
    const [picture] = await album.choosePicture();
    if (!picture) toast(t('未选择图片'), 'tips');
    return picture;
  } catch {
    ui.toast(t('取消了图片选择！'));
    return undefined;
  }
}

/** The app's way: the camera or the album, and the shell's own upload. */
export async function uploadImage(
  path: string,
  folderName: string,
  refused?: (message?: string) => void,
): Promise<Attachment | undefined> {
  const native = shell();
  if (!native) return undefined;
  // The menu's values are the choosing functions themselves, which is why both take the shell and
  // answer with a path or `undefined`.
  const choose = await chooseAction([
    { text: t('拍照'), value: takePicture, strong: true },
    { text: t('从相册选择'), value: choosePicture },
  ]);
  // Without a choice `choose` is undefined, so `sendPicture` gets no picture and returns before
  // anything is uploaded.
  return sendPicture(native, await choose?.(native), path, folderName, refused);
}

async function sendPicture(
  native: NativeShell,
  picture: string | undefined,
  path: string,
  folderName: string,
  refused?: (message?: string) => void,
): Promise<Attachment | undefined> {
  if (!picture) return undefined;
  // The inner function is called at once, so `whileUploading` gets one promise that covers both
  // compressing and sending.
  return whileUploading(
    (async () => {
      const file = await smallEnough(native, picture);
      return file ? uploadFile(path, file, folderName, refused) : undefined;
    })(),
  );
}

async function smallEnough({ files }: NativeShell, picture: string): Promise<string | undefined> {
  let size: number;
  try {
    size = await files.size(picture);
  } catch (failure) {
    toast(t('读取文件失败：{0}', (failure as ShellFailure).message), 'tips');
    return undefined;
  }
  // A picture of exactly 512 KiB is sent as it is; one byte more and it is compressed. If that
  // fails, the result is `undefined` and nothing is sent.
  return size > SMALL ? busy(compressImage(picture), t('压缩中，请稍候...')) : picture;
}

/** Makes a smaller copy and answers with its path. The picture itself may be the user's only one. */
export async function compressImage(picture: string): Promise<string | undefined> {
  const files = shell()?.files;
  if (!files) return undefined;
  try {
    let copy = picture;
    let size = await files.size(picture);
    let before: number;
    // Runs at least once, and each round works on the copy of the last. A picture of 6 MiB that
    // comes down to 1.5 MiB goes round again, and at 600 KiB it stops. A round that gains nothing
    // also ends the loop; otherwise a picture that can't shrink further would keep it going
    // forever.
    do {
      before = size;
      copy = await files.compress(copy, { quality: 40, width: 0.5 });
      size = await files.size(copy);
      console.log(`Compressed from ${before} to ${size} bytes`);
    } while (size > LARGE && size < before);
    return copy;
  } catch (failure) {
    console.warn('Compressing failed', failure);
    showError(t('压缩图片失败'));
    return undefined;
  }
}

/** Sends a file of the phone. `refused` takes over when the server refuses it. */
export async function uploadFile(
  path: string,
  file: string,
  folderName: string,
  refused: (message?: string) => void = showError,
): Promise<Attachment | undefined> {
  const native = shell();
  if (!native) return undefined;
  const sent = native.files.upload(file, getUrl(path), { folderName, token: session.token ?? '' });
  // A rejection becomes `undefined` here, so the check below treats it like any status other than
  // 200.
  const answer = await busy(inTime(sent, UPLOAD_TIMEOUT), t('文件上传中，请稍候...')).catch(() => undefined);
  if (answer?.status !== 200) {
    showError(t('上传图片时发生网络错误'));
    return undefined;
  }
  // Status 200 says only that the server answered; the envelope's own code decides. An ended
  // session goes to `resultFactory` before `refused` is considered, so a caller's handler sees
  // only the other refusals.
  const reply = parseJson(answer.text) as Envelope<Attachment> | undefined;
  if (!reply) showError(t('返回结果解析失败!'));
  else if (actionFor(reply.code) === 'sessionEnded') resultFactory(reply, { url: path });
  else if (reply.code !== 200) refused(reply.message);
  else return reply.data;
  return undefined;
}

/** WeChat's way: it keeps the picture, and our server fetches it there. */
export async function wxUploadFile(
  refused?: (failure: Envelope) => void,
  sources: ('album' | 'camera')[] = ['album', 'camera'],
): Promise<Attachment | undefined> {
  if (!isWeiXin()) return undefined;
  if (!isWxConfigured()) {
    toast(t('请完善微信公众号配置！'), 'tips');
    return undefined;
  }
  const localId = await chooseInWechat(sources);
  const lost = () => showError(t('上传图片时发生网络错误'));
  // An empty `localId` skips the upload. `sendToWechat` gives `undefined` on failure or
  // cancelling, while a rejection goes through `lost`, which tells the user and also leaves
  // `mediaId` undefined.
  const mediaId = localId && (await whileUploading(inTime(sendToWechat(localId), UPLOAD_TIMEOUT).catch(lost)));
  if (!mediaId) return undefined;
  const reply = await whileUploading(
    rest.getJSON<Attachment>({
      url: router.HTTP_PAYMENT_UPLOADATTACHEMENTINWEIXIN,
      params: { mediaId },
      // The message is shown in any case; `refused` comes on top of it here, whereas in
      // `uploadFile` it replaces the message.
      error: (failure) => {
        showError(failure.message);
        refused?.(failure);
      },
      isAwaited: true,
    }),
  );
  return reply?.data;
}

const chooseInWechat = (sourceType: ('album' | 'camera')[]): Promise<string | undefined> =>
  new Promise((resolve) => {
    // Failure and cancelling settle the promise as well; otherwise `wxUploadFile` would wait
    // forever.
    const leave = () => resolve(undefined);
    window.wx!.chooseImage({
      count: 1,
      sizeType: ['original', 'compressed'],
      sourceType,
      success: ({ localIds }) => {
        if (localIds.length === 0) toast(t('请先选择图片'), 'tips');
        // With an empty list this is `undefined`, the same answer as for cancelling.
        resolve(localIds[0]);
      },
      fail: leave,
      cancel: leave,
    });
  });

const sendToWechat = (localId: string): Promise<string | undefined> =>
  new Promise((resolve) => {
    const leave = () => resolve(undefined);
    window.wx!.uploadImage({
      localId,
      isShowProgressTips: 1,
      // The `serverId` is what `wxUploadFile` sends to our server as `mediaId`.
      success: ({ serverId }) => resolve(serverId),
      fail: leave,
      cancel: leave,
    });
  });
