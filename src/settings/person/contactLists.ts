/** The entries of a person's contact lists as they are stored: what a screen gives, completed. */
import { generateShortId } from '@/core/util/ids';
import { getField } from '@/core/util/objects';
import { withChangedMembers } from '@/data/records/base/rows';
import { toPlainObject } from '@/data/records/base/stringified';
import {
  type Address,
  AddressType,
  type Email,
  EmailType,
  type ImportantDate,
  type Phone,
  PhoneType,
} from '@/data/records/person/contact';

interface WithId {
  id?: string | null;
}

export const ensureContactId = <T extends WithId>(entry: T): T & { id: string } => ({
  ...entry,
  id: entry.id ?? generateShortId(),
});

/** Copies in which every entry has an id. */
export const ensureContactIds = <T extends WithId>(entries: readonly T[]): Array<T & { id: string }> =>
  entries.map(ensureContactId);

/** The one by which the person is reached: the first of its usual kind, else the first. */
export const primaryOf = <Entry extends { readonly type?: string | null }>(
  entries: ReadonlyArray<Entry> | null | undefined,
  type: string,
): Entry | undefined => entries?.find((entry) => entry.type === type) ?? entries?.[0];

/** A list's fields; what else an entry holds is dropped. */
const listOf =
  <Entry extends WithId>(fields: ReadonlyArray<keyof Entry>, defaults: (entry: Partial<Entry>) => Partial<Entry>) =>
  (entries: ReadonlyArray<Partial<Entry>>): Array<Partial<Entry> & { id: string }> =>
    ensureContactIds(
      entries.map((given) => {
        const entry = toPlainObject(given);
        const known = Object.fromEntries(fields.map((field) => [field, entry[field]])) as Partial<Entry>;
        return { ...known, ...defaults(entry) };
      }),
    );

const ADDRESS_FIELDS = [
  'id',
  'label',
  'house',
  'level',
  'unit',
  'street',
  'city',
  'district',
  'state',
  'postCode',
  'country',
  'formatted',
  'short',
  'geo',
  'optIn',
] as const;

/** The server's entries may lack a kind, and come back from the screens with an empty one. */
export const storedLists = {
  emailList: listOf<Email>(['id'], ({ address, type, valid }) => ({
    address: address ?? '',
    type: type || EmailType.HOME,
    valid: valid ?? true,
  })),
  phoneList: listOf<Phone>(['id', 'countryCode'], ({ fullNumber, number, type, valid }) => ({
    fullNumber: fullNumber ?? '',
    number: number || fullNumber || '',
    type: type || PhoneType.MOBILE,
    valid: valid ?? true,
  })),
  dateList: listOf<ImportantDate>(['id', 'year', 'month', 'day'], ({ name }) => ({ name: name ?? '' })),
  addressList: listOf<Address>(ADDRESS_FIELDS, ({ type, valid }) => ({
    type: type || AddressType.HOME,
    valid: valid ?? true,
  })),
};

/** What is different in a list, by the names that stand in a record's list of changes. */
export function changedEntries(list: keyof typeof storedLists, before: object, after: object): string[] {
  // Completed alike: the server may have left out a kind.
  const complete: (entries: never) => readonly object[] = storedLists[list];
  const entriesOf = (person: object): unknown[] =>
    complete((getField(person, list, 'list') ?? []) as never).map((entry) =>
      Object.fromEntries(Object.entries(entry).filter(([, value]) => value !== null)),
    );
  return withChangedMembers([], list, entriesOf(before), entriesOf(after));
}
