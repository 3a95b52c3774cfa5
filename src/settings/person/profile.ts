/** The signed-in person as screens show and edit them. */
import { isFilled, type PlainObject } from '@/core/util/objects';
import { useCurrentPerson } from '@/data/hooks/persons';
import { toPlainObject } from '@/data/records/base/stringified';
import type { Address, Email, ImportantDate, Phone } from '@/data/records/person/contact';
import type { Person } from '@/data/records/person/person';
import { getDisplayName, nameOrderOf } from './names';

export const BIRTH = 'birth';

/** Copies: the record may change or go while a form is open. */
export interface Profile {
  readonly personId: string;
  readonly displayName: string;
  readonly gender: string | null;
  readonly imageUri: string | null;
  readonly registeredAt: Date | null;
  readonly phone?: Phone;
  readonly email?: Email;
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

export function profileOf(person: Person): Profile {
  const { id, givenName, familyName, alias, name, fullName, gender, image, registeredAt } = person;
  return {
    personId: id,
    displayName: getDisplayName({ givenName, familyName, alias, nameOrder: name?.displayAs }) || (fullName ?? ''),
    gender,
    imageUri: image?.original || null,
    registeredAt,
    phone: toPlainObject(person.phoneList[0]),
    email: toPlainObject(person.emailList[0]),
  };
}

export function formValuesOf(person: Person): ProfileFormValues {
  const { givenName, familyName, alias, name, gender, dateList, phoneList, emailList, addressList } = person;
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
    addressList: [...addressList].map((address) => toPlainObject(address)),
  };
}

/** Both are null while there is no record, at the first start on a slow network for instance. */
export function useProfile(): { readonly profile: Profile | null; readonly formValues: ProfileFormValues | null } {
  const person = useCurrentPerson();
  return { profile: person && profileOf(person), formValues: person && formValuesOf(person) };
}
