import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { getText } from '@/core/util/objects';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import * as hooks from './listings';
import { RealmProvider } from './live';

const NOW = Date.now();
const DAY = 86_400_000;
const day = (days: number) => new Date(NOW + days * DAY);
const owner = { personId: 'p', masterId: 'm', cardId: 'a', createdAt: day(-60), modifiedAt: day(-60), templateId: 't' };
const RECORDS: Readonly<Record<string, readonly object[]>> = {
  CardMaster: [{ id: 'm', brand: { key: 'leaf' } }, { id: 'n' }],
  Card: [
    { id: 'a', displayName: 'Tea club', createdAt: day(-1) },
    { id: 'b', masterId: 'n', number: 'T 7', endTime: day(10) },
    { id: 'c', personId: 'q', state: 'pending', endTime: day(40) },
    { id: 'd', endTime: day(-1) },
    { id: 'x', hiddenAt: day(-1) },
  ],
  Offer: [
    { id: 'a', state: 'active', brand: 'Leaf', endTime: day(10), createdAt: day(-1) },
    { id: 'b', state: 'active', title: 'Tea', startTime: day(2), personId: 'q' },
    { id: 'c', state: 'pending', startTime: day(2) },
    { id: 'd', state: 'redeemed', when: { redeemed: day(-1) }, redemption: { remain: 0 } },
    { id: 'e', state: 'active', endTime: day(-1) },
    { id: 'x', state: 'active', deletedAt: day(-1) },
    // On a hidden card.
    { id: 'y', state: 'active', cardId: 'x' },
  ],
  Person: [
    { id: 'a', fullName: 'Mei Tan', phoneList: [{ fullNumber: '659', valid: true }], createdAt: day(-1) },
    {
      id: 'b',
      emailList: [{ address: 'tea@x.example', type: 'home' }],
      dateList: [{ name: 'birth', year: new Date(NOW).getFullYear() - 30 }],
    },
    { id: 'x', deletedAt: day(-1) },
  ],
  Permission: ['allowed', 'limited', 'blocked', 'denied', 'unknown'].map((status) => ({
    id: status,
    feature: status,
    status,
    lastChecked: '',
  })),
  Reward: [
    { id: 'a', levels: [{}] },
    { id: 'b', levels: [{}], cardId: 'other' },
  ],
  WidgetData: [{ id: 'a', key: 'bag' }],
};

let database: Database;
beforeEach(async () => {
  database = await openTestDatabase();
  database.write(() => {
    for (const [type, records] of Object.entries(RECORDS)) {
      for (const record of records) database.create(type, { ...owner, when: {}, ...record });
    }
  });
});
const wrapper = ({ children }: { children: ReactNode }) => (
  <RealmProvider database={database}>{children}</RealmProvider>
);
const isRecord = (found: unknown): found is object => typeof found === 'object' && found !== null && 'id' in found;
const idOf = (found: unknown) => getText(found, 'id') ?? getText(found, 'instance.id');

const QUESTIONS: ReadonlyArray<
  readonly [useAnswer: (...given: never[]) => unknown, given: readonly unknown[], string | number]
> = [
  [hooks.useActiveCards, [], 'abc'],
  [hooks.useActiveCardCount, [], 3],
  [hooks.useCardsByPerson, ['q'], 'c'],
  [hooks.useCardCountByPerson, ['p'], 3],
  [hooks.useCardsByState, ['pending'], 'c'],
  [hooks.usePendingCards, [], 'c'],
  [hooks.useExpiringCards, [], 'b'],
  [hooks.useExpiringCards, [50], 'bc'],
  [hooks.useRecentCards, [], 'a'],
  [hooks.useCardsByBrand, ['leaf'], 'acd'],
  [hooks.useOffers, [], 'abcdexy'],
  [hooks.useOfferInstancesByCard, ['a'], 'abde'],
  [hooks.useActiveOffers, [], 'a'],
  [hooks.useActiveOfferCount, [], 1],
  [hooks.useAvailableOffers, [], 'a'],
  [hooks.useAvailableOfferCount, [], 1],
  [hooks.usePendingOffers, [], 'c'],
  [hooks.usePendingOfferCount, [], 1],
  [hooks.useClaimedOffers, [], 'd'],
  [hooks.useExpiredOffers, [], 'e'],
  [hooks.useExpiringOffers, [], 'a'],
  [hooks.useRecentOffers, [], 'a'],
  [hooks.useOffersByBrand, ['Leaf'], 'a'],
  [hooks.useOffersByPerson, ['q'], 'b'],
  [hooks.useOffersByStatus, ['active'], 'abe'],
  [hooks.useSearchOffers, ['tea'], 'b'],
  [hooks.usePersons, [], 'abx'],
  [hooks.usePerson, ['a'], 'a'],
  [hooks.useActivePersons, [], 'ab'],
  [hooks.useActivePersonCount, [], 2],
  [hooks.usePersonsByVerification, [true], 'a'],
  [hooks.usePersonsRequiringVerification, [], 'b'],
  [hooks.useVerifiedPersonCount, [], 1],
  [hooks.usePersonsByAge, [30, 40], 'b'],
  [hooks.usePersonsByAge, [31, 40], ''],
  [hooks.usePersonsWithEmail, [], 'b'],
  [hooks.usePersonsWithPhone, [], 'a'],
  [hooks.useRecentPersons, [], 'a'],
  [hooks.useSearchPersons, ['TEA'], 'b'],
  [hooks.useGrantedPermissions, [], 'allowedlimited'],
  [hooks.useBlockedPermissions, [], 'blocked'],
  [hooks.useDeniedPermissions, [], 'denied'],
  [hooks.useUnknownPermissions, [], 'unknown'],
  [hooks.useRewardInstancesByCard, ['a'], 'a'],
  [hooks.useWidgetData, ['a'], 'a'],
  [hooks.useWidgetDataInstances, [], 'a'],
];

it.each(QUESTIONS.map(([useAnswer, ...more]) => [useAnswer.name, useAnswer, ...more] as const))(
  '%s answers',
  (_name, useAnswer, given, expected) => {
    const { current: found } = renderHook(() => useAnswer(...(given as never[])), { wrapper }).result;
    const ids = (records: unknown) => [records].flat().map(idOf).sort().join('');
    expect(typeof expected === 'number' ? found : ids(isRecord(found) ? found : [...(found as object[])])).toBe(
      expected,
    );
  },
);

it('writes all or nothing, and tells whoever listens to the type', () => {
  const onChange = jest.fn();
  const { current: write } = renderHook(
    () => {
      hooks.useRealmListener('Person', onChange);
      return hooks.useRealmWrite();
    },
    { wrapper },
  ).result;
  const rename = (fullName: string) =>
    write((all) => {
      all.create('Person', { id: 'a', fullName }, 'modified');
      if (!fullName) throw new Error('No name');
    });
  act(() => {
    expect(() => rename('')).toThrow('No name');
    write((all) => all.create('Offer', { ...owner, id: 'new' }));
  });
  expect(onChange).not.toHaveBeenCalled();
  act(() => rename('Mei'));
  expect(onChange).toHaveBeenCalledTimes(1);
});
