import { isStaff, ownRights, pricesHidden } from '../../app/session';

/** Who looks at a document. It decides, besides the document, on what can be done with it. */
export const reader = () => ({ isStaff: isStaff(), rights: ownRights(), pricesHidden: pricesHidden() });

export type Reader = ReturnType<typeof reader>;
