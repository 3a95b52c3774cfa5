import { logger } from '@/core/log/logger';
import { reduxStorage } from './stores';

const log = logger('storage');

function reported<T>(message: string, key: string, work: () => T): T {
  try {
    return work();
  } catch (cause) {
    log.error(message, { key }, cause);
    throw cause;
  }
}

/** What the state store persists through: asynchronous, as its persistence asks. */
export const mmkvStorage = {
  async setItem(key: string, value: string): Promise<void> {
    reported('Failed to store Redux state', key, () => reduxStorage.set(key, value));
  },
  /** A state that can't be read counts as none: the state store then starts empty. */
  async getItem(key: string): Promise<string | null> {
    try {
      return reduxStorage.getString(key) ?? null;
    } catch (cause) {
      log.error('Failed to retrieve Redux state', { key }, cause);
      return null;
    }
  },
  async removeItem(key: string): Promise<void> {
    reported('Failed to remove Redux state', key, () => reduxStorage.delete(key));
  },
};
