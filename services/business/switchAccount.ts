/*
 * Fetches the user's other accounts and carries out a change to the one he picks. The choice is
 * compared with the current login by accountProofs, and its result decides the way: an empty list
 * switches at once, otherwise a dialog leads to the validation page and no switch is made here.
 */
import { chooseAccount } from '../../app/login/accountChooser';
import { switchAccent } from '../../app/login/otherLogins';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { actsForCompany, session } from '../../app/session';
import { open } from '../../app/views';
import type { LoginContext } from '../../records/session';
import { dialog, oneAtATime, showError, texts } from '../ui';
import { accountProofs, type Proof } from './accountProofs';

const t = texts('services', 'switchAccount');

/** The user's other accounts; nothing when they did not come. */
export async function fetchOtherAccounts(): Promise<LoginContext[] | undefined> {
  const reply = await rest.getJSON<LoginContext[] | null>({
    url: router.HTTP_AGENT_GETSWITCHLOGININFO,
    error: showError,
  });
  // An answer without data becomes an empty list, so undefined is left to mean that no answer
  // came.
  return reply && (reply.data ?? []);
}

/**
 * Expects at least one proof: a second one means that both phone and email are wanted.
 */
function questionFor([first, second]: Proof[]): string {
  if (second) return t('系统检测到您要切换账户的【手机和邮箱】未验证，请立即前往验证！');
  return first === 'phone'
    ? t('系统检测到您要切换账户的【手机】未验证，请立即前往验证！')
    : t('系统检测到您要切换账户的【邮箱】未验证，请立即前往验证！');
}

async function prove({ userId, mobile, email }: LoginContext, proofs: Proof[]): Promise<void> {
  const names = { phone: t('验证手机'), email: t('验证邮箱') };
  const proof = await dialog<Proof>({
    kind: 'info',
    title: t('提示信息'),
    text: questionFor(proofs),
    closable: true,
    buttons: proofs.map((value) => ({ text: names[value], value, strong: true })),
  });
  // A dialog closed without a choice matches neither branch, so nothing opens.
  if (proof === 'phone') await open('pages/validateInfo.html', { type: 1, userId, mobile });
  else if (proof === 'email') await open('pages/validateInfo.html', { type: 2, userId, email });
}

/** Lets the user change to one of his other accounts. One that may be somebody else's has to be proven his first. */
export const switchAccount = oneAtATime(async (accounts: LoginContext[]) => {
  const account = await chooseAccount(accounts);
  // The login is looked at after the chooser, because it may have ended while that was open.
  if (!account || !session.context) return;
  const proofs = accountProofs(session.context, account, actsForCompany());
  if (proofs.length > 0) await prove(account, proofs);
  else await switchAccent(account.userId);
});
