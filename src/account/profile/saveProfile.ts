/** Keeps what somebody has changed in the form of their profile, and has their cards follow. */
import { toAppError } from '@/core/errors/appError';
import { errMessage } from '@/core/errors/userMessage';
import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { isFilled, isObject, type PlainObject } from '@/core/util/objects';
import { toPlainObject } from '@/data/records/base/stringified';
import { type Address, type Email, EmailType, type ImportantDate } from '@/data/records/person/contact';
import type { Person } from '@/data/records/person/person';
import { clearAllProfileValidationErrors, setProfileValidationError } from '@/data/store/slices/personUI';
import { store } from '@/data/store/store';
import { isSameAnswer } from '@/forms/values/formValues';
import type { Stored } from '@/platform/database/types';
import type { PersonChanges } from '@/settings/person/personService';
import { BIRTH, formValuesOf, type ProfileFormValues } from '@/settings/person/profile';
import { ToastPosition } from '@/shared/ui/overlays/overlayManager';
import { showInfoToast, showSuccessToast } from '@/shared/ui/overlays/toasts';
import { readProfileValues, updateFollowingCards } from './followingCards';
import { cancelPictureUpload, queuePictureUpload } from './pictureUpload';

/** The address of the new picture; null removes the old one. */
export type PictureChange = string | null | undefined;

/** Single parts of the profile. An absent one stays; null clears it, where it can be cleared. */
interface ProfileChange extends Omit<PersonChanges, 'name' | 'dateList'> {
  readonly nameOrder?: string;
  readonly birth?: Pick<ImportantDate, 'year' | 'month' | 'day'>;
}

const EMAIL_TYPES: ReadonlySet<string> = new Set(Object.values(EmailType));

const isSameAddress = (one: string, other: string): boolean => one.toLowerCase() === other.toLowerCase();

/** Only the first address is in the form. The server may send kinds that nobody else knows. */
function emailsOf({ emailList }: Person, address: string): Array<Partial<Email>> {
  const [first, ...others] = [...emailList].map((email) => {
    const plain = toPlainObject(email);
    return { ...plain, type: EMAIL_TYPES.has(plain.type) ? plain.type : EmailType.OTHERS };
  });
  if (!address) return others;
  // It may be one of the others, which then takes the first one's place.
  const known = others.find((other) => isSameAddress(other.address, address));
  if (known) return [known, ...others.filter((other) => other !== known)];
  return [{ type: EmailType.HOME, ...first, address, valid: false }, ...others];
}

/** A person has other dates, too, and only one birthday. */
function datesOf({ dateList }: Person, birth: Partial<ImportantDate>): Array<Partial<ImportantDate>> {
  const dates = [...dateList].map((date) => toPlainObject(date));
  const known = dates.find(({ name }) => name === BIRTH);
  const next = { id: known?.id, ...birth, name: BIRTH };
  if (!known) return [...dates, next];
  return dates.flatMap((date): Array<Partial<ImportantDate>> => {
    if (date === known) return [next];
    return date.name === BIRTH ? [] : [date];
  });
}

/** Consents stand beside an address, and in no form. A known one stays, however little is known of it. */
function addressesOf({ addressList }: Person, entries: readonly Partial<Address>[]): Array<Partial<Address>> {
  const known = new Map([...addressList].map(({ id, optIn, valid }) => [id, { optIn, valid }]));
  return entries
    .filter(({ id, formatted, short, street }) => known.has(id ?? '') || [formatted, short, street].some(isFilled))
    .map((entry) => ({ ...known.get(entry.id ?? ''), ...entry }));
}

/** What the form says now against what it said when it was opened: what another phone has changed since stays. */
export function changesIn(
  person: Person,
  values: PlainObject,
  picture: PictureChange,
  before = formValuesOf(person),
): ProfileChange {
  const { name, gender, birth, email, addressList }: Partial<ProfileFormValues> = values;
  const isChanged = (key: keyof ProfileFormValues) => key in values && !isSameAnswer(values[key], before[key]);
  return {
    ...(isChanged('name') &&
      name && {
        givenName: name.givenName,
        familyName: name.familyName || null,
        alias: name.alias || null,
        nameOrder: name.nameOrder,
      }),
    ...(isChanged('gender') && { gender }),
    ...(isChanged('birth') && isObject(birth) && { birth }),
    ...(isChanged('email') && { emailList: emailsOf(person, email?.trim() ?? '') }),
    ...(isChanged('addressList') && { addressList: addressesOf(person, addressList ?? []) }),
    ...(picture !== undefined && { image: picture === null ? null : { original: picture } }),
  };
}

/** Whether anything would be lost. The number isn't: it has changed with its proof. */
export function hasChanges(values: PlainObject, picture: PictureChange, opened?: ProfileFormValues): boolean {
  const person = getPartyServices().personService.getPerson();
  return person !== null && Object.keys(changesIn(person, values, picture, opened)).length > 0;
}

function tellOfCards({ changed, total }: { readonly changed: number; readonly total: number }): void {
  if (total === 0) return;
  const look = { position: ToastPosition.TOP };
  if (changed === total) void showSuccessToast(translate('cardEdit.updateNotice.message', { count: total }), look);
  else void showInfoToast(translate('cardEdit.updateNotice.partialMessage', { success: changed, total }), look);
}

/** Answers the person, with the phone's change; the server is told behind the caller's back. Cards follow. */
export async function updateProfile(
  { nameOrder, birth, ...change }: ProfileChange,
  { skipCardSync = false }: { readonly skipCardSync?: boolean } = {},
): Promise<Stored<Person>> {
  const { personService } = getPartyServices();
  const person = personService.getPerson();
  if (!person) throw new Error('No current user to update');
  store.dispatch(clearAllProfileValidationErrors());
  const before = readProfileValues();
  try {
    const updated = await personService.updatePerson(person.id, {
      ...change,
      ...(nameOrder && { name: { displayAs: nameOrder } }),
      ...(birth && { dateList: datesOf(person, birth) }),
    });
    if (change.image === null) cancelPictureUpload();
    else if (change.image?.original) queuePictureUpload(change.image.original);
    if (!skipCardSync) tellOfCards(await updateFollowingCards(before));
    return updated;
  } catch (cause) {
    store.dispatch(setProfileValidationError({ field: 'general', error: errMessage(toAppError(cause)) }));
    throw cause;
  }
}

export async function saveProfile(
  values: PlainObject,
  picture: PictureChange,
  opened?: ProfileFormValues,
): Promise<void> {
  const person = getPartyServices().personService.getPerson();
  if (!person) throw new Error('No current user to update');
  const changes = changesIn(person, values, picture, opened);
  if (Object.keys(changes).length > 0) await updateProfile(changes);
}
