import type { Action } from '@/data/records/action';
import type { Database, Results } from '@/platform/database/types';
import { ActionObject } from '../vocabulary';

/** What the server tells a person about any of their cards. It counts until it is purged, also when its time is over. */
export const findNotices = (database: Database, personId: string, now = new Date()): Results<Action> =>
  database
    .objects<Action>('Action')
    .filtered('object == $0 && action == $1 && deletedAt == null', ActionObject.ENGAGE, 'notify')
    .filtered('personId == $0 && (purgeTime == null || purgeTime > $1)', personId, now);
