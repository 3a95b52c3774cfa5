/** Finds records by what a developer knows of them: a piece of text, a date, a state. */
import { getSchema } from '@/data/database/schemas';
import { UPLOADED_TYPES } from '@/data/database/upgrade';
import type { Database, PropertyDefinition, Results } from '@/platform/database/types';

export type AnyRecord = Record<string, unknown>;

const TEXT_FIELDS = new Set(
  (
    'id name title description displayName fullName givenName familyName alias shortName terms subject preview ' +
    'message number barcode key kind feature status cardId personId masterId object action'
  ).split(' '),
);

/** What lies in the parts of a record. */
const NESTED_FIELDS: Readonly<Record<string, readonly string[]>> = {
  Card: ['ANY widgets.key', 'ANY widgets.kind', 'ANY widgets.label'],
  Person: ['ANY phoneList.fullNumber', 'ANY emailList.address', 'ANY addressList.street', 'ANY addressList.city'],
  Offer: ['ANY sharings.recipient.name', 'ANY sharings.recipient.mobile'],
  CardMaster: ['brand.short', 'brand.long', 'merchantId'],
};

/** Whether a record is also found by what belongs to it. */
export const searchesRelated = (type: string): boolean => type === 'Message' || type in NESTED_FIELDS;

const MARKS = {
  unsent: { field: '_delta', query: '_delta.@count > 0' },
  deleted: { field: 'deletedAt', query: 'deletedAt != null' },
  hidden: { field: 'hiddenAt', query: 'hiddenAt != null' },
  visible: { field: 'visible', query: 'visible == true' },
} as const;
export type Mark = keyof typeof MARKS;

export interface Filters {
  readonly state: string | null;
  readonly marks: readonly Mark[];
}
export const NO_FILTERS: Filters = { state: null, marks: [] };

const fieldsOf = (type: string): Array<[string, PropertyDefinition]> =>
  Object.entries(getSchema(type)?.properties ?? {});

const typeOf = (definition: PropertyDefinition): string =>
  (typeof definition === 'string' ? definition : definition.type).replace('?', '');

const fieldsOfType = (type: string, wanted: string): string[] =>
  fieldsOf(type).flatMap(([name, definition]) => (typeOf(definition) === wanted ? name : []));

const hasField = (type: string, field: string): boolean => fieldsOf(type).some(([name]) => name === field);

/** Others note their changes, too, but nobody sends them. */
const isUploaded = (type: string): boolean => UPLOADED_TYPES.some((uploaded) => uploaded === type);

const hasMark = (type: string, mark: Mark): boolean =>
  hasField(type, MARKS[mark].field) && (mark !== 'unsent' || isUploaded(type));

/** How many records there are of each mark and state, the most frequent state first. */
export function countMarks(all: Results<AnyRecord>, type: string) {
  const marks = (Object.keys(MARKS) as Mark[])
    .filter((mark) => hasMark(type, mark))
    .map((mark) => ({ mark, count: all.filtered(MARKS[mark].query).length }))
    .filter(({ count }) => count > 0);
  const states = new Map<string, number>();
  if (hasField(type, 'state')) {
    for (const { state } of all) {
      if (typeof state === 'string' || typeof state === 'number') {
        states.set(String(state), (states.get(String(state)) ?? 0) + 1);
      }
    }
  }
  return {
    marks,
    states: [...states].map(([state, count]) => ({ state, count })).sort((one, other) => other.count - one.count),
  };
}

export const countUnsent = (all: Results<AnyRecord>, type: string): number =>
  hasMark(type, 'unsent') ? all.filtered(MARKS.unsent.query).length : 0;

const idsOf = (records: Iterable<AnyRecord>): string[] => [...records].map(({ id }) => String(id));

/** Cards of a brand are known by its name, which only their card masters have. */
const mastersNamed = (database: Database, text: string): string[] =>
  idsOf(
    database
      .objects('CardMaster')
      .filtered(
        'name CONTAINS[c] $0 OR brand.short CONTAINS[c] $0 OR brand.long CONTAINS[c] $0 OR description CONTAINS[c] $0',
        text,
      ),
  );

/** Events are looked for by their time, as it is shown or as logs have it. */
function datedLike(all: Results<AnyRecord>, type: string, text: string): string[] {
  const dates = fieldsOfType(type, 'date');
  const sought = text.toLowerCase();
  const isMeant = (value: unknown): boolean =>
    value instanceof Date && `${value.toISOString()} ${value.toLocaleString()}`.toLowerCase().includes(sought);
  return idsOf(all.filter((record) => dates.some((field) => isMeant(record[field]))));
}

/** What has just happened is what developers look for. */
export const newestFirst = (found: Results<AnyRecord>, type: string): Results<AnyRecord> =>
  hasField(type, 'createdAt') ? found.sorted('createdAt', true) : found;

/** Each condition narrows what is left: the numbers of their arguments can't get into each other's way. */
export function searchRecords(
  database: Database,
  all: Results<AnyRecord>,
  type: string,
  text: string,
  { state, marks }: Filters,
  moreFields: readonly string[] = [],
): Results<AnyRecord> {
  let found = state === null ? all : all.filtered('state == $0', state);
  for (const mark of marks) found = found.filtered(MARKS[mark].query);
  if (!text.trim()) return found;

  const names = fieldsOfType(type, 'string').filter((name) => TEXT_FIELDS.has(name) || moreFields.includes(name));
  const tests = [...names, ...(NESTED_FIELDS[type] ?? [])].map((field) => `${field} CONTAINS[c] $0`);
  const ids = type === 'AppEvent' || tests.length === 0 ? datedLike(found, type, text) : [];
  const masters = type === 'Card' ? mastersNamed(database, text) : [];
  if (ids.length > 0) tests.push('id IN $1');
  if (masters.length > 0) tests.push('masterId IN $2');
  return tests.length > 0 ? found.filtered(tests.join(' OR '), text, ids, masters) : found.filtered('FALSEPREDICATE');
}
