/** Looks at a stored record, as plain data, for the damage that can come to it in the app's own storage. */
import { isFilled, type PlainObject, parseJson } from '@/core/util/objects';
import { getSchema } from '@/data/database/schemas';
import { CardState } from '@/data/records/cards/card';
import { CardMasterState } from '@/data/records/cards/cardMaster';
import { OfferState } from '@/data/records/offers/offerVocabulary';
import type { Database } from '@/platform/database/types';
import type { Finding } from '../parts/JSONViewer';

interface Rules {
  readonly required: readonly string[];
  /** Types that the fields name records of. */
  readonly references?: Readonly<Record<string, string>>;
  readonly states?: Readonly<Record<string, string>>;
}

const RULES: Readonly<Record<string, Rules>> = {
  Card: {
    required: ['id', 'masterId', 'personId'],
    references: { masterId: 'CardMaster', personId: 'Person' },
    states: CardState,
  },
  CardMaster: { required: ['id'], states: CardMasterState },
  Offer: { required: ['id', 'masterId', 'personId'], references: { personId: 'Person' }, states: OfferState },
  Message: { required: ['id'] },
  WidgetData: { required: ['id', 'key', 'cardId'], references: { cardId: 'Card' } },
  Place: { required: ['id'] },
  UserSettings: { required: ['id'] },
};

/** Moments that have passed when they are written. */
const PAST = ['createdAt', 'modifiedAt', 'lastSyncedAt', 'deletedAt', 'hiddenAt'];
/** A phone's clock may be wrong by a zone. */
const TOLERANCE_MS = 86_400_000;

export function validateRealmObject(record: PlainObject, type: string, database: Database): Finding[] {
  const { required, references = {}, states }: Rules = RULES[type] ?? { required: [] };
  const { state } = record;
  const findings: Finding[] = [];
  const find = (isFaulty: boolean, field: string, message: string): void => {
    if (isFaulty) findings.push({ field, message });
  };

  for (const field of required) find(!isFilled(record[field]), field, 'Required field is missing or null');
  for (const name of getSchema(type)?.stringified ?? []) {
    const text = record[`_${name}`];
    find(typeof text === 'string' && parseJson(text) === undefined, `_${name}`, 'Malformed JSON string');
  }
  for (const field of PAST) {
    const time = record[field];
    find(time instanceof Date && time.getTime() > Date.now() + TOLERANCE_MS, field, 'Timestamp is in the future');
  }
  if (states && isFilled(state)) {
    const known = Object.values(states);
    find(!known.includes(String(state)), 'state', `Invalid enum value. Expected one of: ${known.join(', ')}`);
  }
  for (const [field, target] of Object.entries(references)) {
    const id = record[field];
    const isOrphan = typeof id === 'string' && id !== '' && !database.objectForPrimaryKey(target, id);
    find(isOrphan, field, `References non-existent ${target} (orphaned)`);
  }
  return findings;
}
