/**
 * The sign-out that somebody has asked for and that has not come to its end. Uploading the last
 * changes takes a while, in which the app can be closed: the next start then finishes the sign-out
 * and is not signed in again.
 */
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';

export interface SignOutRequest {
  /** The account is gone: nothing can be uploaded, and nothing is kept for its next sign-in. */
  readonly accountDeleted?: boolean;
  /** The person has been told that not everything can be sent. */
  readonly leavesUnsent?: boolean;
}

const KEY = 'signOut.asked';
const log = logger('LogoutService');
const notes = openStore(MMKV_INSTANCE_IDS.VERSION);

export const askedSignOut = {
  note({ accountDeleted = false }: SignOutRequest): void {
    try {
      notes.set(KEY, accountDeleted);
    } catch (cause) {
      // A full phone can be signed out, too.
      log.warn('signOut.note.failed', {}, cause);
    }
  },
  read(): SignOutRequest | null {
    const accountDeleted = notes.getBoolean(KEY);
    return accountDeleted === undefined ? null : { accountDeleted };
  },
  forget: (): void => notes.delete(KEY),
};
