/** Moves the account to another number. */
import type { VerificationChannel } from '@/account/oneTimeCode';
import { accountOperations } from '@/account/operations';
import { getLanguage } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { parsePhoneDetails } from '@/core/phone/mobileNumber';
import { getPartyServices } from '@/core/services';
import { getText, isObject } from '@/core/util/objects';
import type { Person } from '@/data/records/person/person';
import { adoptResidence } from '@/remote/sync/models/strategies';
import { readProfileValues, updateFollowingCards } from '../profile/followingCards';

const log = logger('ChangeMobile');

/** Answers the channel that the server has used. */
export async function requestChange(mobile: string, channel: VerificationChannel): Promise<string | undefined> {
  const change = { mobile, channel, skipValidate: false, locale: getLanguage() };
  return getText(await accountOperations.changeMobile(change), 'channel');
}

/** The answer is the person. Without one the number takes the place of the old. */
function verifiedPerson(answer: unknown, person: Person, mobile: string): Partial<Person> {
  if (isObject(answer) && answer.id === person.id && Array.isArray(answer.phoneList)) return answer as Partial<Person>;
  const { fullNumber, countryCode, number, country } = parsePhoneDetails(mobile);
  const { id, type = 'mobile', optIn } = person.phoneList[0] ?? {};
  const phone = { id, fullNumber, type, countryCode, number, regionCode: country, optIn, valid: true };
  return { id: person.id, phoneList: [phone] as Person['phoneList'] };
}

/**
 * Answers how many cards have taken the number. Only the server's no is a failure: whatever fails here afterwards,
 * the number has changed, and the code is used up.
 */
export async function proveNumber(mobile: string, code: string): Promise<number> {
  const before = readProfileValues();
  const answer = await accountOperations.verifyChangeMobile({ mobile, code });
  try {
    const { personService, personRepository } = getPartyServices();
    const person = personService.getPerson();
    if (!person) return 0;
    personRepository.keepVerified(verifiedPerson(answer, person, mobile));
    // The country can be another one.
    await adoptResidence();
    return (await updateFollowingCards(before)).changed;
  } catch (cause) {
    log.warn('The phone learns of the number with the next synchronisation', {}, cause);
    return 0;
  }
}
