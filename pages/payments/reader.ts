import { ownRights, pricesHidden, session } from '../../app/session';

/** Who looks at a document. It decides, besides the document, on what can be done with it. */
export const reader = () => ({ isCorpUser: !!session.corpUser, rights: ownRights(), pricesHidden: pricesHidden() });

export type Reader = ReturnType<typeof reader>;
