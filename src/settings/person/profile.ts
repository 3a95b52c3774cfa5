/** The signed-in person as screens show and edit them. */
import { resolveAddress } from '@/core/addresses/addresses';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isFilled, type PlainObject } from '@/core/util/objects';
import { useCurrentPerson } from '@/data/hooks/persons';
import { toPlainObject } from '@/data/records/base/stringified';
import {
  type Address,
  type Email,
  EmailType,
  type ImportantDate,
  type Phone,
  PhoneType,
} from '@/data/records/person/contact';
import type { Person } from '@/data/records/person/person';
import { sortAddressesByType } from './addressTypes';
import { primaryOf } from './contactLists';
import { getDisplayName, nameOrderOf } from './names';

export const BIRTH = 'birth';

type Primary<Entry> = Entry & { readonly isPrimary: boolean };

/** Copies: the record may change or go while a form is open. */
export interface Profile {
  readonly personId: string;
  readonly displayName: string;
  readonly givenName: string;
  readonly familyName: string;
  readonly alias: string | null;
  readonly gender: string | null;
  /** By the years alone. */
  readonly age?: number;
  readonly imageUri: string | null;
  readonly registeredAt: Date | null;
  /** Has a name, a number and an address to write to. */
  readonly isComplete: boolean;
  readonly emailList: ReadonlyArray<Primary<Email>>;
  readonly phoneList: ReadonlyArray<Primary<Phone>>;
  readonly dateList: readonly ImportantDate[];
  readonly addressList: readonly Address[];
}

export interface ProfileName {
  readonly givenName: string;
  readonly familyName: string;
  readonly alias: string;
  /** "givenfamily", "familygiven", … */
  readonly nameOrder: string;
}

/** What the form of the profile begins with. */
export interface ProfileFormValues extends PlainObject {
  readonly name: ProfileName;
  readonly gender: string | null;
  readonly birth?: Pick<ImportantDate, 'year' | 'month' | 'day'>;
  readonly mobile: string;
  readonly email: string;
  readonly addressList: readonly Address[];
}

const copiesOf = <Entry extends object>(entries: Iterable<Entry>): Entry[] =>
  [...entries].map((entry) => toPlainObject(entry));

function withPrimary<Entry extends Email | Phone>(entries: Iterable<Entry>, type: string): Array<Primary<Entry>> {
  const copies = copiesOf(entries);
  const primary = primaryOf(copies, type);
  return copies.map((entry) => ({ ...entry, isPrimary: entry === primary }));
}

/** Home first. One that came in parts alone gets its lines, too. */
const addressesOf = ({ addressList }: Person): Address[] =>
  sortAddressesByType(copiesOf(addressList)).map((address) => {
    const { international = '', short = '' } = resolveAddress(address);
    return { ...address, formatted: address.formatted || international, short: address.short || short };
  });

export function profileOf(person: Person): Profile {
  const { id, givenName, familyName, alias, name, fullName, gender, image, registeredAt } = person;
  const { emailList, phoneList, dateList } = person;
  const year = dateList.find((date) => date.name === BIRTH)?.year;
  return {
    personId: id,
    displayName: getDisplayName({ givenName, familyName, alias, nameOrder: name?.displayAs }) || (fullName ?? ''),
    givenName: givenName ?? '',
    familyName: familyName ?? '',
    alias,
    gender,
    ...(year && { age: new Date().getFullYear() - year }),
    imageUri: image?.original || null,
    registeredAt,
    isComplete: Boolean(givenName && phoneList.length > 0 && emailList.length > 0),
    emailList: withPrimary(emailList, EmailType.HOME),
    phoneList: withPrimary(phoneList, PhoneType.MOBILE),
    dateList: copiesOf(dateList),
    addressList: addressesOf(person),
  };
}

export function formValuesOf(person: Person): ProfileFormValues {
  const { givenName, familyName, alias, name, gender, dateList, phoneList, emailList } = person;
  const { year, month, day } = dateList.find((date) => date.name === BIRTH) ?? {};
  return {
    name: {
      givenName: givenName ?? '',
      familyName: familyName ?? '',
      alias: alias ?? '',
      nameOrder: nameOrderOf({ givenName, familyName, nameOrder: name?.displayAs }),
    },
    gender,
    ...([year, month, day].every(isFilled) && { birth: { year, month, day } as ProfileFormValues['birth'] }),
    mobile: phoneList[0]?.fullNumber ?? '',
    email: emailList[0]?.address ?? '',
    addressList: addressesOf(person),
  };
}

/** Both are null while there is no record, at the first start on a slow network for instance. */
export function useProfile(): { readonly profile: Profile | null; readonly formValues: ProfileFormValues | null } {
  const person = useCurrentPerson();
  return { profile: person && profileOf(person), formValues: person && formValuesOf(person) };
}

/** For whoever waits for the record. What is stored follows it by itself. */
export const refreshProfile = (): void =>
  globalEventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'Person' }, 'Profile');
