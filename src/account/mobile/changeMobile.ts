/** Moves the account to another number. */
import type { VerificationChannel } from '@/account/oneTimeCode';
import { accountOperations } from '@/account/operations';
import { toAppError } from '@/core/errors/appError';
import { App } from '@/core/errors/codes';
import { getLanguage } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { sendWithinLimit } from '@/core/phone/attempts';
import { parsePhoneDetails } from '@/core/phone/mobileNumber';
import { getPartyServices } from '@/core/services';
import { getText, isObject } from '@/core/util/objects';
import { readAccount } from '@/data/auth/authState';
import type { Person } from '@/data/records/person/person';
import { adoptResidence } from '@/remote/sync/models/strategies';
import { expectChange, finishChange, finishUnheardChange } from './unheardChange';

const log = logger('ChangeMobile');

interface Request {
  /** The one that the server has used. */
  readonly channel?: string;
  /** No code is on its way: an earlier proof had changed the number, and so many cards have taken it now. */
  readonly cardCount?: number;
}

/** Whoever wants the code once more has shown already that they are the phone's owner. */
export async function requestChange(mobile: string, channel: VerificationChannel, isAgain = false): Promise<Request> {
  const change = { mobile, channel, skipValidate: false, locale: getLanguage() };
  try {
    const send = () => accountOperations.changeMobile(change, { isConfirmed: isAgain });
    return { channel: getText(await sendWithinLimit(mobile, send), 'channel') };
  } catch (cause) {
    const isOwn = toAppError(cause).code === App.ACCOUNT.ACCOUNT_MOBILE_SAME;
    const cardCount = isOwn ? await finishUnheardChange(mobile) : null;
    if (cardCount === null) throw cause;
    return { cardCount };
  }
}

/** The answer is the person. Without one the number takes the place of the old. */
async function verifiedPerson(answer: unknown, mobile: string): Promise<Partial<Person>> {
  const person = getPartyServices().personService.getPerson();
  // On a slow network the record may still be on its way. Whoever has signed out meanwhile has neither.
  const id = person?.id ?? (await readAccount())?.personId;
  if (isObject(answer) && id && answer.id === id && Array.isArray(answer.phoneList)) return answer as Partial<Person>;
  if (!person) return {};
  const { fullNumber, countryCode, number, country } = parsePhoneDetails(mobile);
  const { id: phoneId, type = 'mobile', optIn } = person.phoneList[0] ?? {};
  const phone = { id: phoneId, fullNumber, type, countryCode, number, regionCode: country, optIn, valid: true };
  return { id, phoneList: [phone] as Person['phoneList'] };
}

/**
 * Answers how many cards have taken the number. Only the server's no is a failure: whatever fails here afterwards,
 * the number has changed, and the code is used up.
 */
export async function proveNumber(mobile: string, code: string): Promise<number> {
  expectChange(mobile);
  let answer: unknown;
  try {
    answer = await accountOperations.verifyChangeMobile({ mobile, code });
  } catch (cause) {
    const cardCount = await finishUnheardChange(mobile);
    if (cardCount === null) throw cause;
    return cardCount;
  }
  try {
    getPartyServices().personRepository.keepVerified(await verifiedPerson(answer, mobile));
    // The country can be another one.
    await adoptResidence();
    return await finishChange();
  } catch (cause) {
    log.warn('The phone learns of the number with the next synchronisation', {}, cause);
    return 0;
  }
}
