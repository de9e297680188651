/*
 * Signs up bank cards in two steps and pays vouchers with them. The first step stores the card
 * data under a fresh serial and sends a code to the given phone; the second finds that entry by
 * serial and user, redeems the code and adds a masked card to the user's list. Paying then needs a
 * card from that list and a code sent to its phone. Both steps share the signings and cards kept
 * in world.signedCards.
 */
import { randomUUID } from 'node:crypto';
import { router } from '../../app/router';
import type { CardSigning, SignedCard } from '../../records/signedCard';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { redeemCode, sendCode } from '../people/codes';
import { receive } from './ledger';
import { findVoucher } from './payments';

interface Signing extends CardSigning {
  userId: unknown;
  seqNo: string;
}

export const seed = () => ({
  /** The cards that users have signed up, by user. */
  cards: {} as Record<string, SignedCard[]>,
  /** Who has begun to sign one up. A serial is good for one try. */
  signings: [] as Signing[],
});

/**
 * A user without cards gets a new empty array that is not stored, so adding to the result would be
 * lost.
 */
const ownCards = ({ world, asker }: Pick<Call, 'world' | 'asker'>): SignedCard[] =>
  world.signedCards.cards[String(asker.account.user.userId)] ?? [];

/**
 * Keeps the first and last four digits: 6228480000001234 becomes 6228****1234.
 */
const masked = (cardNo: string): string => `${cardNo.slice(0, 4)}****${cardNo.slice(-4)}`;

/** What the first digits of a card tell. */
const ranges = [
  { begins: '62', name: '钱塘银行', cardType: 'DC', cardTypeName: '储蓄卡', code: 'QTB' },
  { begins: '52', name: '越丰农村商业银行', cardType: 'CC', cardTypeName: '信用卡', code: 'YFNCB' },
];

/** Pays a voucher with a card and the code that was sent to its owner. */
export function payWithCard(call: Call): { isSuccess: boolean; errMsg?: string } {
  // The empty default matters: with no code outstanding the lookup below gives undefined, which
  // differs from '' and so fails. A missing captcha left undefined would match it.
  const { accountId, captcha = '', payNo } = call.query;
  const card = ownCards(call).find(({ id }) => id === Number(accountId));
  const voucher = findVoucher(call, ({ cPayNo }) => cPayNo === payNo);
  if (!card) throw refuse('银行卡不存在');
  if (call.world.codes.get(card.phone)?.code !== captcha) return { isSuccess: false, errMsg: '验证码错误' };
  redeemCode(call.world, card.phone, captcha);
  receive(call.world, voucher);
  return { isSuccess: true };
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_PAYMENT_QUICKPAYBANKLIST, ownCards),

  post(router.HTTP_PAYMENT_SENDVERIFYMESSAGE, (call, phone) => {
    if (!ownCards(call).some((card) => card.phone === phone)) throw refuse('银行卡不存在');
    sendCode(call.world, phone);
  }),

  get(router.HTTP_PAYMENT_GETBANKINFO, ({ query: { cardNo = '' } }) => {
    // Bank data is given for a number of 16 to 19 digits that begins with a known range; anything
    // else yields an empty string.
    const isCard = /^\d{16,19}$/.test(cardNo);
    return ranges.find(({ begins }) => isCard && cardNo.startsWith(begins)) ?? '';
  }),

  post(router.HTTP_PAYMENT_QUICKPAYPRESIGN, ({ world, asker, body }: Call<CardSigning>) => {
    const { signings } = world.signedCards;
    if (signings.some(({ payNo }) => payNo === body.payNo)) throw refuse('签约流水号重复');
    // Comes before the entry is stored, so an incomplete form does not use up its payNo.
    if (!body.cardNo || !body.cardName || !body.idCard || !body.mobile) return '签约信息不完整';
    const seqNo = randomUUID().slice(0, 8);
    // The body is spread first, so a userId or seqNo sent along cannot replace the ones set here.
    signings.push({ ...body, userId: asker.account.user.userId, seqNo });
    sendCode(world, body.mobile);
    return { presign_seq_no: seqNo };
  }),

  post(router.HTTP_PAYMENT_QUICKPAYSIGN, (call: Call<CardSigning & { preSign: string; smsCode: string }>) => {
    const { world, asker, body } = call;
    const { userId } = asker.account.user;
    const signing = world.signedCards.signings.find((one) => one.seqNo === body.preSign && one.userId === userId);
    // An unknown serial, another user's serial and a code that differs from the stored one give
    // the same answer.
    if (!signing || world.codes.get(signing.mobile)?.code !== body.smsCode) return { status: 'F' };
    redeemCode(world, signing.mobile, body.smsCode);
    const { cardNo, bankName, mobile: phone } = signing;
    const cards = ownCards(call);
    const bank = world.masterData.banks.find(({ name }) => name === bankName);
    // Ids count up per user, 7001 for the first card and 7002 for the second. Two users may share
    // an id, which works because cards are looked up within the asker's own list.
    const card = {
      id: 7001 + cards.length,
      bankName,
      phone,
      cardNo: masked(cardNo),
      bankEntity: { phoneImage: bank?.cPhoneImage },
    };
    world.signedCards.cards[String(userId)] = [...cards, card];
    return { status: 'S' };
  }),
];
