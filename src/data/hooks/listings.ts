/**
 * Live lists and counts of records by what screens ask of them. In the queries $0 is the time, and what a hook is
 * given follows. Lists are newest first; counts are taken once for what they are given.
 */
import { useCallback, useEffect, useMemo, useRef } from 'react';
import { PermissionStatus } from '@/core/permissions/vocabulary';
import { type Card, CardQuery, CardState } from '@/data/records/cards/card';
import { type WidgetData, WidgetDataInstance } from '@/data/records/cards/widgetData';
import type { Permission } from '@/data/records/device/permission';
import { type Offer, OfferInstance } from '@/data/records/offers/offer';
import { OfferQuery } from '@/data/records/offers/offerQuery';
import { calculateStateByKind } from '@/data/records/offers/offerState';
import { OfferComputedState, OfferState } from '@/data/records/offers/offerVocabulary';
import { ImportantDateType } from '@/data/records/person/contact';
import type { Person } from '@/data/records/person/person';
import { RewardInstance } from '@/data/records/rewards/rewardInstance';
import type { Database, Results, Stored } from '@/platform/database/types';
import { useCardMasters } from './cardMasters';
import { onHeldCards, useHeldCardIds } from './cards';
import { useRealm, useRealmCount, useRealmQuery, useRecordTime, whereIn } from './live';
import { useInstances, useRecord, useRecords } from './recordHooks';
import { useRewardsByCard } from './rewards';

const DAY_MS = 86_400_000;
/** How far "soon" and "recent" reach unless somebody says otherwise. */
const A_MONTH = 30;

type Given = ReadonlyArray<string | number | readonly string[]>;

function useListing<T>(type: string, query: string, ...given: Given): Results<T> {
  const now = useRecordTime();
  return useRealmQuery<T>(type, (all) => all.filtered(query, now, ...given).sorted('createdAt', true), [
    query,
    now,
    ...given,
  ]);
}

const useCount = (type: string, query: string, ...given: Given) =>
  useRealmCount(type, query, useRecordTime(), ...given);

/** So many days from now, or before it. */
const useDay = (days: number) => useRecordTime().getTime() + days * DAY_MS;

const containing = (...fields: readonly string[]): string =>
  `(${fields.map((field) => `${field} CONTAINS[c] $1`).join(' || ')})`;

// Cards

const OF_PERSON = `${CardQuery.held} && personId == $1`;
export const useActiveCards = () => useListing<Card>('Card', CardQuery.active);
export const useActiveCardCount = () => useCount('Card', CardQuery.active);
export const useCardsByPerson = (personId: string) => useListing<Card>('Card', OF_PERSON, personId);
export const useCardCountByPerson = (personId: string) => useCount('Card', OF_PERSON, personId);
export const useCardsByState = (state: CardState) =>
  useListing<Card>('Card', `${CardQuery.held} && state == $1`, state);
export const usePendingCards = () => useListing<Card>('Card', `${CardQuery.held} && state == "${CardState.PENDING}"`);
export const useExpiringCards = (days = A_MONTH) =>
  useListing<Card>('Card', `${CardQuery.active} && endTime <= $1`, useDay(days));
export const useRecentCards = (days = A_MONTH) =>
  useListing<Card>('Card', `${CardQuery.held} && createdAt >= $1`, useDay(-days));

/** By the key that the brand has on all of its programs. */
export function useCardsByBrand(brandKey: string) {
  const ids = useCardMasters('brand.key == $0', [brandKey]).map(({ id }) => id);
  return useRealmQuery<Card>('Card', (all) => whereIn<Card>('masterId', ids)(all).filtered(CardQuery.held), ids);
}

// Offers

const ofHeldCards = (query: string, given: Given): string => `(${query}) && ${onHeldCards(given.length + 1)}`;
const useOfferListing = (query: string, ...given: Given) =>
  useListing<Offer>('Offer', ofHeldCards(query, given), ...given, useHeldCardIds());
const useOfferCount = (query: string, ...given: Given) =>
  useCount('Offer', ofHeldCards(query, given), ...given, useHeldCardIds());

/** Also those that people can't see yet. */
const IN_STATE = 'deletedAt == null && visible != false && state == $1';
const useOffersOfCard = (cardId: string) => useOfferListing(`${OfferQuery.shown} && cardId == $1`, cardId);
export const useOfferInstancesByCard = (cardId: string): OfferInstance[] =>
  useInstances(useOffersOfCard(cardId), OfferInstance);
export const useOffers = (query?: string) => useRecords<Offer>('Offer', query);
export const useActiveOffers = () => useOfferListing(OfferQuery.usable);
export const useActiveOfferCount = () => useOfferCount(OfferQuery.usable);
/** Other names for the same. */
export const useAvailableOffers = useActiveOffers;
export const useAvailableOfferCount = useActiveOfferCount;
export const usePendingOffers = () => useOffersByStatus(OfferState.PENDING);
export const usePendingOfferCount = () => useOfferCount(IN_STATE, OfferState.PENDING);
export const useClaimedOffers = () => useOfferListing(`${OfferQuery.shown} && when.redeemed != null`);
/** Nobody has used them in time. */
export function useExpiredOffers() {
  const offers = useOfferListing(`${OfferQuery.shown} && endTime < $0`);
  const now = useRecordTime();
  return useMemo(
    () => offers.filter((offer) => calculateStateByKind(offer, now) === OfferComputedState.EXPIRED),
    [offers, now],
  );
}
export const useExpiringOffers = (days = A_MONTH) =>
  useOfferListing(`${OfferQuery.open} && endTime <= $1`, useDay(days));
export const useRecentOffers = (days = A_MONTH) =>
  useOfferListing(`${OfferQuery.shown} && createdAt >= $1`, useDay(-days));
export const useOffersByBrand = (brand: string) => useOfferListing(`${OfferQuery.shown} && brand == $1`, brand);
export const useOffersByPerson = (personId: string) =>
  useOfferListing(`${OfferQuery.shown} && personId == $1`, personId);
export const useOffersByStatus = (state: OfferState) => useOfferListing(IN_STATE, state);
export const useSearchOffers = (text: string) =>
  useOfferListing(`${OfferQuery.shown} && ${containing('title', 'name', 'brand', 'description')}`, text);

// Persons

const PRESENT = 'deletedAt == null';
/** One of the numbers or addresses is known to be theirs. */
const VERIFIED = `${PRESENT} && (phoneList.valid == true || emailList.valid == true)`;
const UNVERIFIED = `${PRESENT} && NOT (${VERIFIED})`;
export const usePersons = (query?: string) => useRecords<Person>('Person', query);
export const usePerson = (id?: string | null): Stored<Person> | null => useRecord<Person>('Person', id);
export const useActivePersons = () => useListing<Person>('Person', PRESENT);
export const useActivePersonCount = () => useCount('Person', PRESENT);
export const usePersonsRequiringVerification = () => useListing<Person>('Person', UNVERIFIED);
export const useVerifiedPersonCount = () => useCount('Person', VERIFIED);
export const usePersonsByVerification = (isVerified: boolean) =>
  useListing<Person>('Person', isVerified ? VERIFIED : UNVERIFIED);
/** Who becomes that old this year; both ages count. */
export function usePersonsByAge(from: number, to: number): Results<Person> {
  const born = `ANY dateList (name == "${ImportantDateType.BIRTH}" && year >= $1 && year <= $2)`;
  const year = useRecordTime().getFullYear();
  return useListing<Person>('Person', `${PRESENT} && ${born}`, year - to, year - from);
}
export const usePersonsWithEmail = () => useListing<Person>('Person', `${PRESENT} && emailList.@count > 0`);
export const usePersonsWithPhone = () => useListing<Person>('Person', `${PRESENT} && phoneList.@count > 0`);
export const useRecentPersons = (days = A_MONTH) =>
  useListing<Person>('Person', `${PRESENT} && createdAt >= $1`, useDay(-days));
export const useSearchPersons = (text: string) =>
  useListing<Person>(
    'Person',
    `${PRESENT} && ${containing('fullName', 'alias', 'emailList.address', 'phoneList.fullNumber')}`,
    text,
  );

// Permissions

const { ALLOWED, LIMITED, BLOCKED, DENIED, UNKNOWN } = PermissionStatus;
export const useGrantedPermissions = () =>
  useListing<Permission>('Permission', `status == "${ALLOWED}" || status == "${LIMITED}"`);
export const useBlockedPermissions = () => useListing<Permission>('Permission', `status == "${BLOCKED}"`);
export const useDeniedPermissions = () => useListing<Permission>('Permission', `status == "${DENIED}"`);
export const useUnknownPermissions = () => useListing<Permission>('Permission', `status == "${UNKNOWN}"`);

// Stamp cards and widgets

export const useRewardInstancesByCard = (cardId: string): RewardInstance[] =>
  useInstances(useRewardsByCard(cardId), RewardInstance);
export const useWidgetData = (id?: string | null): Stored<WidgetData> | null => useRecord<WidgetData>('WidgetData', id);
export const useWidgetDataInstances = (query?: string): WidgetDataInstance[] =>
  useInstances(useRecords<WidgetData>('WidgetData', query), WidgetDataInstance);

// Any type

/** Calls whenever records of the type have come, changed or gone. */
export function useRealmListener(type: string, onChange: () => void): void {
  const database = useRealm();
  const latest = useRef(onChange);
  useEffect(() => {
    latest.current = onChange;
  });
  useEffect(() => {
    const follow = (types: ReadonlySet<string>): void => {
      if (types.has(type)) latest.current();
    };
    database.addChangeListener(follow);
    return () => database.removeChangeListener(follow);
  }, [database, type]);
}

/** All that the work changes is stored together, or nothing when it fails. */
export function useRealmWrite(): <T>(work: (database: Database) => T) => T {
  const database = useRealm();
  return useCallback((work) => database.write(() => work(database)), [database]);
}
