/*
 * Reads and saves the user's record. Both savers turn the reply into true or false and leave the
 * message to showError, so a caller only has to stop on false.
 */
import { readUnmasked } from '../../../app/readUnmasked';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { LoginContext } from '../../../records/session';
import { showError } from '../../../services/ui';

/** The user's own record, which is saved whole. */
export const fetchUser = () => readUnmasked<LoginContext>(router.HTTP_AGENT_GETUSERINFO);

/**
 * Expects the full record: the caller puts its change into what fetchUser has just returned.
 */
export const saveUser = async (params: LoginContext): Promise<boolean> =>
  !!(await rest.postData({ url: router.HTTP_AGENT_SAVEUSER, params, showPreloader: true, error: showError }));

export const saveAvatar = async (address: string): Promise<boolean> =>
  !!(await rest.postData({ url: router.HTTP_AGENT_SAVEAVATAR, params: { data: address }, error: showError }));
