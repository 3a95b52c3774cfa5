/** What may be given to whom. The server decides in the end; here people hear it before they choose anybody. */
import { App, type ErrorCode, Service, SHARING } from '@/core/errors/codes';
import { areMobileNumbersEqual, cleanseMobileNumber } from '@/core/phone/digits';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import type { Person } from '@/data/records/person/person';
import { ShareMode, type Sharer, type SharingRecipient } from '@/data/records/person/sharing';

const MOST_RECIPIENTS = 10;
/** Digits of the shortest and the longest number, with their country codes. */
const LEAST_DIGITS = 8;
const MOST_DIGITS = 15;

type SharePolicy = NonNullable<CardMaster['sharePolicies']>[number];

/** Those that the app knows, in the brand's order. */
export const knownModes = (modes: readonly unknown[]): ShareMode[] =>
  modes.flatMap((mode) => Object.values(ShareMode).find((known) => known === mode) ?? []);

/** Has been passed on as often as the brand lets it be; whoever got it from the brand stands at 0. */
export function isPassedOnTooOften(policy: SharePolicy | undefined, sharer: Sharer | null | undefined): boolean {
  const limit = policy?.max?.generation;
  return typeof limit === 'number' && (sharer?.generation ?? 0) >= limit;
}

interface Source {
  readonly personId: string;
  readonly state: string | null;
  readonly sharer: Sharer | null;
}

/** Why nobody can get it. */
export function refusalOf({ personId, state, sharer }: Source, giverId: string, policy?: SharePolicy) {
  if (!giverId || personId !== giverId || state !== 'active') return SHARING.SHARING_FAILED;
  return isPassedOnTooOften(policy, sharer) ? Service.SHARE.SHARE_GENERATION_LIMIT : undefined;
}

/** A card, an offer or a ticket that its brand lets people share. */
export const isShareable = ({ state, shareModes }: Pick<Card | Offer, 'state' | 'shareModes'>): boolean =>
  state === 'active' && shareModes.length > 0;

export function isValidMobileNumber(text: string): boolean {
  const { length } = cleanseMobileNumber(text);
  return length >= LEAST_DIGITS && length <= MOST_DIGITS;
}

export type Giver = Partial<Pick<Person, 'id' | 'phoneList'>> | null;

/** By the person's id, or by any of their numbers in either way in which it is stored. */
export function isSelfShare({ personId, mobile }: Partial<SharingRecipient>, giver: Giver): boolean {
  if (personId && personId === giver?.id) return true;
  return [...(giver?.phoneList ?? [])].some(({ fullNumber, number }) =>
    [fullNumber, number].some((own) => areMobileNumbersEqual(own, mobile)),
  );
}

/** Why this one can't. */
export function recipientRefusal(recipient: Partial<SharingRecipient>, giver: Giver): ErrorCode | undefined {
  if (!isValidMobileNumber(recipient.mobile ?? '')) return App.ACCOUNT.ACCOUNT_MOBILE_INVALID;
  return isSelfShare(recipient, giver) ? Service.SHARE.SHARE_TO_SELF : undefined;
}

/** One thing can be given away once; what the giver keeps can go to several people. */
export const limitOf = (isOffer: boolean, mode: ShareMode, wanted = MOST_RECIPIENTS): number =>
  isOffer || mode === ShareMode.TRANSFER ? 1 : Math.max(1, Math.min(wanted, MOST_RECIPIENTS));
