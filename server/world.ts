import type { Envelope } from '../records/envelope';
import * as accounts from './accounts';
import * as cart from './cart';
import * as catalogue from './catalogue';
import * as codes from './codes';
import * as company from './company';
import * as contacts from './contacts';
import * as customers from './customers';
import * as documents from './documents';
import * as draftOrder from './draftOrder';
import type { Endpoint } from './endpoints';
import * as files from './files';
import * as home from './home';
import * as masterData from './masterData';
import * as notices from './notices';
import * as packages from './packages';
import * as payments from './payments';
import * as phone from './phone';
import * as pictures from './pictures';
import * as promotions from './promotions';
import * as relations from './relations';
import * as session from './session';
import * as statistics from './statistics';
import * as tenant from './tenant';
import * as texts from './texts';
import * as wechat from './wechat';

/**
 * The record families. Each is a module with its `seed` and, where it is asked, its `endpoints`;
 * what `seed` returns stands in the world under the family's name.
 */
const families = {
  company,
  relations,
  customers,
  contacts,
  masterData,
  accounts,
  session,
  codes,
  tenant,
  texts,
  notices,
  statistics,
  wechat,
  catalogue,
  cart,
  pictures,
  draftOrder,
  home,
  promotions,
  packages,
  payments,
  files,
  phone,
  documents,
};

type Families = typeof families;

/** Makes one endpoint misbehave. */
export interface Fault {
  /** Milliseconds until it answers. */
  delay?: number;
  /** Sent in place of the true answer: an envelope, or any text. */
  answer?: Partial<Envelope> | string;
  /** The connection breaks off without an answer. */
  silent?: boolean;
}

export type World = { [Name in keyof Families]: ReturnType<Families[Name]['seed']> } & {
  /** By the endpoint's constant. */
  faults: Map<string, Fault>;
  /** Tells the developer what a phone or a screen would show him, such as a check code. */
  report: (line: string) => void;
};

export function createWorld(): World {
  const states = Object.entries(families).map(([name, family]) => [name, structuredClone(family.seed())]);
  return { ...Object.fromEntries(states), faults: new Map(), report: () => {} };
}

export const endpoints: Endpoint[] = Object.values(families).flatMap((family) =>
  'endpoints' in family ? family.endpoints : [],
);
