/** Looks at stored records, as plain data, for the damage that can come to them in the app's own storage. */
import { isFilled, isObject, type PlainObject, parseJson } from '@/core/util/objects';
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

interface ValidationFinding extends Finding {
  readonly severity: 'error' | 'warning';
  /** What was found, long texts by their beginning. */
  readonly value: unknown;
}

export interface ValidationResult {
  readonly isValid: boolean;
  /** Warnings among them: none of the records should have any. */
  readonly errors: readonly ValidationFinding[];
  readonly warnings: readonly ValidationFinding[];
  readonly summary: string;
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
const TIMES = [...PAST, 'activeTime'];
/** A phone's clock may be wrong by a zone. */
const TOLERANCE_MS = 86_400_000;
const SHOWN_LENGTH = 50;

/** Fields with an underscore that hold no JSON. */
const PLAIN_TEXTS = ['_model', '_initials', '_liked', '_disliked', '_lastUsed', '_upload', '_delta'];

const isMalformed = (value: unknown): value is string => typeof value === 'string' && parseJson(value) === undefined;
const shortened = (value: unknown): unknown => (typeof value === 'string' ? value.slice(0, SHOWN_LENGTH) : value);

function findWrongTime(field: string, value: unknown): Pick<ValidationFinding, 'message' | 'severity'> | null {
  const latest = Date.now() + TOLERANCE_MS;
  const inFuture = { message: 'Timestamp is in the future', severity: 'warning' } as const;
  if (value instanceof Date) return PAST.includes(field) && value.getTime() > latest ? inFuture : null;
  if (typeof value === 'string') {
    const time = Date.parse(value);
    if (Number.isNaN(time)) return { message: 'Invalid timestamp format', severity: 'error' };
    return time > Date.now() ? inFuture : null;
  }
  const isOdd = typeof value === 'number' && (value < 0 || value > latest);
  return isOdd ? { message: 'Suspicious numeric timestamp', severity: 'warning' } : null;
}

function findAll(record: PlainObject, type: string, database: Database): ValidationFinding[] {
  const { required, references = {}, states }: Rules = RULES[type] ?? { required: [] };
  const findings: ValidationFinding[] = [];
  const find = (field: string, message: string, severity: ValidationFinding['severity'] = 'error'): void => {
    findings.push({ field, message, severity, value: shortened(record[field]) });
  };

  for (const field of required) if (!isFilled(record[field])) find(field, 'Required field is missing or null');
  for (const field of getSchema(type)?.stringified ?? []) {
    if (isObject(record[field])) find(field, 'Should be JSON string but is an object (stringifyObjects violation)');
    else if (`_${field}` in record && isMalformed(record[field])) find(field, 'Malformed JSON string');
  }
  for (const field of TIMES) {
    const wrong = findWrongTime(field, record[field]);
    if (wrong) find(field, wrong.message, wrong.severity);
  }
  const known = Object.values(states ?? {});
  if (states && isFilled(record.state) && !known.includes(String(record.state))) {
    find('state', `Invalid enum value. Expected one of: ${known.join(', ')}`);
  }
  for (const [field, target] of Object.entries(references)) {
    const id = record[field];
    const isOrphan = typeof id === 'string' && id !== '' && !database.objectForPrimaryKey(target, id);
    if (isOrphan) find(field, `References non-existent ${target} (orphaned)`);
  }
  for (const field of Object.keys(record)) {
    const isJson = field.startsWith('_') && !PLAIN_TEXTS.includes(field);
    if (isJson && isMalformed(record[field])) find(field, 'Malformed JSON string (underscore field)');
  }
  return findings;
}

export function validateRealmObject(record: unknown, type: string, database: Database): ValidationResult {
  if (!isObject(record)) {
    const message = 'Object is not a valid object';
    const errors = [{ field: '_root', message, severity: 'error', value: record }] as const;
    return { isValid: false, errors, warnings: [], summary: 'Invalid object structure' };
  }
  const errors = findAll(record, type, database);
  const isValid = errors.length === 0;
  const summary = isValid ? '✓ Valid (0 warnings)' : `✗ ${errors.length} errors`;
  return { isValid, errors, warnings: [], summary };
}

/** Every stored record of the type. */
export function validateCollection(type: string, database: Database) {
  const results = database.objects(type).map((record) => validateRealmObject(record.toJSON(), type, database));
  const corrupted = results.filter(({ isValid }) => !isValid);
  return { validCount: results.length - corrupted.length, invalidCount: corrupted.length, corrupted };
}
