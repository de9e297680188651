import { actsForCompany, type Session, session } from '../../app/session';

/** The session as tenant scripts know it. For them a manager's rights stand on either side. */
export const appContext = new Proxy(session, {
  get: (target, name) => (name === 'autData' && actsForCompany() ? target.corpAutData : target[name as keyof Session]),
});
