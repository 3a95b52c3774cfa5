/** The entries of a person's contact lists as they are stored: what a screen gives, completed. */
import { generateShortId } from '@/core/util/ids';
import { toPlainObject } from '@/data/records/base/stringified';
import {
  type Address,
  AddressType,
  type Email,
  EmailType,
  type ImportantDate,
  type Phone,
  PhoneType,
} from '@/data/records/contact';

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

/** A list's fields; what else an entry holds is dropped. */
const listOf =
  <Entry extends WithId>(fields: ReadonlyArray<keyof Entry>, defaults: (entry: Partial<Entry>) => Partial<Entry>) =>
  (entries: ReadonlyArray<Partial<Entry>>): Array<Partial<Entry> & { id: string }> =>
    entries.map((given) => {
      const entry = toPlainObject(given);
      const known = Object.fromEntries(fields.map((field) => [field, entry[field]])) as Partial<Entry>;
      return ensureContactId({ ...known, ...defaults(entry) });
    });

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

export const storedLists = {
  emailList: listOf<Email>(['id'], ({ address = '', type = EmailType.HOME, valid = true }) => ({
    address,
    type,
    valid,
  })),
  phoneList: listOf<Phone>(
    ['id', 'countryCode'],
    ({ fullNumber = '', number = fullNumber, type = PhoneType.MOBILE, valid = true }) => ({
      fullNumber,
      number,
      type,
      valid,
    }),
  ),
  dateList: listOf<ImportantDate>(['id', 'year', 'month', 'day'], ({ name = '' }) => ({ name })),
  addressList: listOf<Address>(ADDRESS_FIELDS, ({ type = AddressType.HOME, valid = true }) => ({ type, valid })),
};
