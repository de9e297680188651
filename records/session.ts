import type { Currency } from './unit';

/** A dealer's trade relation with one supplier. */
export interface TradeRelation {
  id: number;
  bizId?: number;
  bizName?: string;
  currency?: Currency;
}

export interface DefinedMenu {
  code: string;
  name: string;
  /** The label of an application. */
  title?: string;
  url?: string;
  isOutUrl?: boolean;
  openType?: number;
  imgClass?: string;
  location?: string;
  children?: DefinedMenu[];
}

/** The logged-in user, as the server describes him and the client completes him. */
export interface LoginContext {
  userId: number | string;
  cUserName?: string;
  userName?: string;
  fullName?: string;
  isAgent?: boolean;
  isBiz?: boolean;
  userType?: number;
  bizMode?: number;
  corpId?: number;
  agentId?: number;
  bizId?: number;
  alias?: string;
  mobile?: string;
  /** He has proven that the number is his. */
  mobileValid?: boolean;
  email?: string;
  emailValid?: boolean;
  countryCode?: string;
  department?: string;
  position?: string;
  qq?: string;
  userAvatar?: string;
  hasAuthentication?: boolean;
  corpLogo?: string;
  /** The supplier's company. */
  corpName?: string;
  bizName?: string;
  agentName?: string;
  relations?: TradeRelation[];
  parameter?: unknown;

  isShowOrgs?: boolean;
  isMultBiz?: boolean;
  currentRelationId?: number;
  /** The sales organisation that a manager looks at, as he chose it on his home screen. */
  currentOrg?: { id: number; name: string };
  /** Products come from a centre of the group's: nobody makes or changes them here. */
  isProductCenterEnv?: boolean;
  defineMenus?: DefinedMenu[];
  currency?: Currency;
}

export interface LoginResult {
  token: string;
  detail: LoginContext[];
  relations?: TradeRelation[];
  parameter?: unknown;
  /** Several accounts belong to this person: one must be chosen, and sent with `randomCode`. */
  needNextLogin?: boolean;
  randomCode?: string;
}

/** The body of a login by password, by SMS code or by choice of an account. */
export interface LoginAccount {
  key?: string;
  password?: string;
  mobile?: string;
  validCode?: string;
  countryCode?: string;
  clientType?: 2;
  deviceId?: string;
  userId?: number | string;
  randomCode?: string;
}

export interface MobileCountry {
  id: number;
  code: string;
  viewName: string;
  pattern?: string;
  isDefault?: boolean;
}

export interface HidePriceSetting {
  cSettingCode: string;
  cFieldsCode: string;
  cReplaceValue?: string;
  checkZero?: boolean;
}

export interface PricePrecision {
  pricePrecision: number;
  unitPricePrecision: number;
  unitPriceRoundType: number;
}
