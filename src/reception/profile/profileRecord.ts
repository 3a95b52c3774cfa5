/** The stored profile that a newcomer's answers make. */
import { stripMobilePlus } from '@/core/phone/digits';
import { parsePhoneDetails } from '@/core/phone/mobileNumber';
import { parseValueToDate, toDateDetail } from '@/core/time/dateValues';
import { getText, type PlainObject } from '@/core/util/objects';
import { EmailType, ImportantDateType, PhoneType } from '@/data/records/person/contact';
import { cleanValues } from '@/forms/values/formValues';
import type { NewPerson, PersonService } from '@/settings/person/personService';
import type { PhoneFacts } from '../service/receptionService';

function phoneEntryOf({ phoneNumber, phoneCountryCode, phoneRegionCode }: PhoneFacts) {
  const fullNumber = stripMobilePlus(phoneNumber);
  const read = parsePhoneDetails(fullNumber);
  const countryCode = phoneCountryCode || read.countryCode || '1';
  return {
    fullNumber,
    countryCode,
    number: fullNumber.startsWith(countryCode) ? fullNumber.slice(countryCode.length) : fullNumber,
    regionCode: phoneRegionCode || read.country || 'US',
    type: PhoneType.MOBILE,
    lineType: 'mobile',
    valid: true,
    // Nobody was asked.
    optIn: null,
  };
}

function birthOf(values: PlainObject) {
  const date = parseValueToDate(values.birth);
  if (!date) return undefined;
  const { year, month, day } = toDateDetail(date);
  return [{ name: ImportantDateType.BIRTH, year, month, day }];
}

const trimmed = (values: PlainObject, name: string): string => getText(values, name)?.trim() ?? '';

/** Saved once or again: a person that the phone holds already is changed, not made a second time. */
export async function saveProfile(
  personService: PersonService,
  userId: string,
  phone: PhoneFacts,
  values: PlainObject,
): Promise<void> {
  const familyName = trimmed(values, 'familyName');
  const address = trimmed(values, 'email');
  const gender = getText(values, 'gender');
  const dateList = birthOf(values);
  const profile: NewPerson = {
    givenName: trimmed(values, 'givenName'),
    emailList: address ? [{ address, type: EmailType.PERSONAL, valid: false }] : [],
    phoneList: [phoneEntryOf(phone)],
    addressList: [],
    registeredAt: new Date(),
    ...(gender && { gender }),
    ...(dateList && { dateList }),
  };
  if (personService.getPerson()) {
    await personService.updatePerson(userId, { ...profile, familyName: familyName || null });
    return;
  }
  const nothingYet = {
    brands: { favorites: [], nointerest: [], recommend: [] },
    products: { favorites: [], viewed: [] },
  };
  await personService.createPerson({ ...profile, ...nothingYet, id: userId, ...(familyName && { familyName }) });
}

/** What the brand of a card learns of its new member: these and nothing else, whatever the form asked for. */
export function describeMember(values: PlainObject, mobile: string): PlainObject {
  const { givenName, familyName, email, birth, gender, policy, agreement } = values;
  const consent = [policy, agreement].find((value) => typeof value === 'boolean') ?? true;
  return cleanValues({
    givenName,
    familyName,
    email,
    birth,
    gender,
    mobile,
    mobileOptIn: false,
    emailOptIn: false,
    policy: consent,
  });
}
