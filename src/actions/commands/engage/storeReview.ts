import { logger } from '@/core/log/logger';
import { storeReview } from '@/platform/storeReview';

const log = logger('rating');

/** Asks for the store's own question. False where there is none; whether it is shown, nobody is told. */
export async function requestReview(): Promise<boolean> {
  try {
    if (!(await storeReview.isAvailable())) return false;
    storeReview.request().catch((cause: unknown) => log.warn('request_failed', {}, cause));
    return true;
  } catch (cause) {
    log.warn('request_failed', {}, cause);
    return false;
  }
}
