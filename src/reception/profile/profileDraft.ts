/** What a newcomer has typed so far. The system may end the app at any time, and nobody should type it twice. */
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { isObject, type PlainObject, parseJson } from '@/core/util/objects';

const KEY = 'profile-draft';

const log = logger('ProfileDraft');
const store = () => openStore(MMKV_INSTANCE_IDS.RECEPTION);

export const profileDraft = {
  read(): PlainObject | undefined {
    const values = parseJson(store().getString(KEY));
    return isObject(values) ? values : undefined;
  },
  keep(values: PlainObject): void {
    try {
      store().set(KEY, JSON.stringify(values));
    } catch (cause) {
      log.warn('The phone has no room for a draft', {}, cause);
    }
  },
  forget: (): void => store().delete(KEY),
};
