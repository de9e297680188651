import type { Numeric } from './decimal';

/** A bank card that its owner has signed up for paying with a code. */
export interface SignedCard {
  id: number;
  bankName: string;
  /** The mobile number that the bank knows. */
  phone: string;
  cardNo: string;
  bankEntity?: { phoneImage?: string } | null;
}

/** What the provider wants to know of a card that is signed up. */
export interface CardSigning {
  cardNo: string;
  bankName: string;
  bankType: string;
  /** "CC": a credit card. */
  cardType?: string;
  bankCode?: string;
  cardName: string;
  idCardType: string;
  idCard: string;
  mobile: string;
  /** "2809": until September 2028. */
  cardExpDate?: string;
  cardCvv?: string;
  /** The serial of this try. */
  payNo: string;
  corpCyberBankId: Numeric;
}
