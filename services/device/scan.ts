/*
 * Scans a code with the scanner that the host offers and opens what its text asks for. In WeChat
 * and under `isQelApp` the text is the answer of `scan`; in the shell `scan` answers with nothing
 * and the text comes later through `scanCallBack`. Both ways end in `followScan`, where `readScan`
 * sorts the text and the login decides how, or whether, its target opens.
 */
import { isQelApp, isWeiXin, shell } from '../../app/host';
import { joinPage, openEntryPage } from '../../app/login/otherLogins';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { isLoggedIn, session } from '../../app/session';
import { settings } from '../../app/settings';
import { open } from '../../app/views';
import { busy, confirm, texts, toast } from '../ui';
import { isWxConfigured } from '../weixin/sdk';
import { openLink } from './openLink';
import { readScan, type ScanAction, withoutFormat } from './scanText';
import { openNewView, openWebView } from './views';

const t = texts('services', 'scan');

export const canScan = (): boolean => !!shell() || isWeiXin() || isQelApp();

const scanInWechat = (): Promise<string> =>
  new Promise((resolve, reject) => {
    window.wx!.scanQRCode({
      needResult: 1,
      scanType: ['qrCode', 'barCode'],
      success: ({ resultStr }) => resolve(withoutFormat(resultStr)),
      fail: reject,
      // Giving up counts as an empty text, so the promise settles and `scanAndOpen` stops without
      // a message.
      cancel: () => resolve(''),
    });
  });

/**
 * Scans a code and answers with its text, or with nothing.
 * In the app it only opens the scanner's page, which hands the text to `scanCallBack`.
 */
export async function scan(failed?: (failure: unknown) => void): Promise<string | undefined> {
  // The shell goes first: its scanner page is used even where another host check would hold too.
  if (shell()) {
    openWebView('pages/barCode.html');
    return undefined;
  }
  if (!canScan()) return undefined;
  if (isWeiXin() && !isWxConfigured()) {
    toast(t('请完善微信公众号配置！'), 'tips');
    return undefined;
  }
  try {
    // The `await` keeps a rejected scan inside this `try`; returned bare, it would pass the
    // `catch` by.
    return await (isWeiXin() ? scanInWechat() : window.HvQelBridge!.scanQRCode({ type: 'qrCode' }));
  } catch (failure) {
    if (failed) failed(failure);
    else if (isQelApp()) toast(t('扫码失败'), 'error');
    else console.warn('Scanning failed', failure);
    return undefined;
  }
}

/** A dealer asks another supplier to take him as a customer. */
async function applyAsCustomer(alias: string, bizId: string, agentId = 0): Promise<void> {
  const url = format(router.HTTP_AGENT_RELATIONSEXITS, bizId, agentId);
  const related = await busy(rest.getJSON<boolean>({ url, isAwaited: true }));
  // Without a reply it is unknown whether the two are related, so nothing is asked or sent.
  if (!related) return;
  if (related.data === true) {
    toast(t('与该商家已有交易关系！'), 'tips');
    return;
  }
  const agreed = await confirm(t('是否确定申请为另一商家的客户？'), {
    cancel: t('我再想想'),
    ok: t('立即申请'),
  });
  if (!agreed) return;
  const reply = await rest.postData({
    url: format(router.HTTP_AGENT_APPLYPOTENTIALAGENT, alias, bizId, agentId),
    showPreloader: true,
  });
  if (reply) toast(t('申请成功！'), 'success');
}

async function followInvitation({ alias, bizId, query }: Extract<ScanAction, { kind: 'join' }>): Promise<void> {
  const { context, isTourist } = session;
  // A logged-in agent who is no tourist applies directly; everyone else gets the join page with
  // the link's parameters.
  if (isLoggedIn() && context?.isAgent && !isTourist) await applyAsCustomer(alias, bizId, context.agentId);
  else await openAnywhere(`${joinPage()}?${query}`);
}

/** For pages that need no login: without one they stand alone. */
async function openAnywhere(url: string): Promise<void> {
  if (isLoggedIn()) await open(url);
  else await openEntryPage(url);
}

/** Goes where a scanned text leads. */
async function followScan(text: string): Promise<void> {
  const action = readScan(text);
  // A `page` needs a login: without one the condition is false and nothing opens, so a plain
  // product code leads nowhere. A `link` takes the way through `openLink` only if `addLinkParams`
  // is set and there is a token.
  if (action.kind === 'join') await followInvitation(action);
  else if (action.kind === 'scanCentre') await openAnywhere(action.url);
  else if (action.kind === 'page') await (isLoggedIn() && open(action.url));
  else if (settings.runtime.addLinkParams && session.token) await openLink({ url: action.address, openType: 3 });
  else openNewView({ url: action.address });
}

export async function scanAndOpen(): Promise<void> {
  const text = await scan();
  if (text) await followScan(text);
}

/** The app's scanner page calls this with what it has read. */
export function scanCallBack(_format: string, text: string): void {
  const native = shell();
  if (!native || !text) return;
  native.ui.toast(t('扫码成功!'));
  void followScan(text);
}
