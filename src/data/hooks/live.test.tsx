import { act, renderHook } from '@testing-library/react-native';
import { type ReactNode, useLayoutEffect } from 'react';
import type { Card } from '@/data/records/cards/card';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database, Stored } from '@/platform/database/types';
import { useCardMaster, useCardMastersForCards } from './cardMasters';
import { RealmProvider, useRealmCount, useRealmObject, useRealmQuery } from './live';

const owner = { personId: 'p', createdAt: new Date(0) };
let database: Database;

beforeEach(async () => {
  database = await openTestDatabase();
  database.write(() => {
    const times = { createdAt: new Date(0), modifiedAt: new Date(0) };
    for (const id of ['m1', 'm2']) database.create('CardMaster', { ...times, id, name: id });
    database.create('Card', { ...owner, id: 'a', masterId: 'm1', _forms: '[{"title":"Join"}]' });
    database.create('Card', { ...owner, id: 'b', masterId: 'm1' });
  });
});

const wrapper = ({ children }: { children: ReactNode }) => (
  <RealmProvider database={database}>{children}</RealmProvider>
);

/** Renders the hook and counts how often it was drawn. */
function draw<T, P>(useHook: (props: P) => T, initialProps?: NoInfer<P>) {
  let drawn = 0;
  const view = renderHook(
    (props: P) => {
      drawn += 1;
      return useHook(props);
    },
    { wrapper, initialProps },
  );
  return { ...view, drawn: () => drawn };
}

function change(id: string, values: Partial<Card>): void {
  act(() => database.write(() => Object.assign(database.objectForPrimaryKey<Card>('Card', id) ?? {}, values)));
}

describe('useRealmQuery', () => {
  it('is drawn again for what a screen shows, not for what synchronisation notes', () => {
    const { result, drawn } = draw(() => useRealmQuery<Card>('Card', (all) => all.filtered('state == "active"')));
    const [before, untouched] = result.current;
    change('a', { _delta: [], lastSyncedAt: new Date(), _lastUsed: new Date() });
    expect(drawn()).toBe(1);
    change('a', { displayName: 'New' });
    expect(drawn()).toBe(2);
    expect(result.current.map(({ displayName }) => displayName)).toEqual(['New', null]);
    expect(result.current[0]).not.toBe(before);
    expect(result.current[1]).toBe(untouched);
    change('a', { state: 'expired' });
    expect(result.current.map(({ id }) => id)).toEqual(['b']);
  });

  it('watches only the given fields, and builds its query again for its dependencies', () => {
    const { result, drawn, rerender } = draw(
      (id: string) => useRealmQuery<Card>('Card', (all) => all.filtered('id == $0', id), [id], ['number', 'options']),
      'a',
    );
    change('a', { displayName: 'New' });
    change('b', { number: '1' });
    expect(drawn()).toBe(1);
    const results = result.current;
    rerender('a');
    expect(result.current).toBe(results);
    rerender('b');
    expect(result.current[0]?.number).toBe('1');
    change('b', { number: '2' });
    change('b', { options: { hideBalance: true } });
    expect(drawn()).toBe(5);
  });

  it('misses no change made while the screen was being put together', () => {
    const { result } = draw(() => {
      const cards = useRealmQuery<Card>('Card', (all) => all);
      useLayoutEffect(() => database.write(() => database.delete(database.objects('Card'))), []);
      return cards.length;
    });
    expect(result.current).toBe(0);
  });

  it('is drawn once when something else was stored while the screen was being put together', () => {
    const { drawn } = draw(() => {
      const cards = useRealmQuery<Card>('Card', (all) => all);
      useLayoutEffect(() => database.write(() => database.delete(database.objects('CardMaster'))), []);
      return cards.length;
    });
    expect(drawn()).toBe(1);
  });

  it('stops listening when the screen goes away', () => {
    const { unmount, drawn } = draw(() => useRealmQuery<Card>('Card', (all) => all));
    unmount();
    change('a', { displayName: 'New' });
    expect(drawn()).toBe(1);
  });
});

describe('useRealmObject', () => {
  it('follows one record to its deletion', () => {
    const { result, drawn } = draw(() => useRealmObject<Card>('Card', 'a'));
    expect(result.current?.forms).toEqual([{ title: 'Join' }]);
    change('b', { displayName: 'Other' });
    change('a', { displayName: 'New' });
    expect([result.current?.displayName, drawn()]).toEqual(['New', 2]);
    act(() => database.write(() => database.delete(database.objects('Card'))));
    expect(result.current).toBeNull();
  });

  it.each([null, undefined, '', 'x'])('has nothing for the key %p', (key) => {
    expect(draw(() => useRealmObject('Card', key)).result.current).toBeNull();
  });
});

it('counts once for the same question', () => {
  const { result, rerender } = draw((masterId: string) => useRealmCount('Card', 'masterId == $0', masterId), 'm1');
  change('a', { masterId: 'm2' });
  rerender('m1');
  expect(result.current).toBe(2);
  rerender('m2');
  expect(result.current).toBe(1);
});

it('finds a card master by its id, none without one', () => {
  const { result, rerender } = draw((id?: string) => useCardMaster(id)?.name, 'm2');
  expect(result.current).toBe('m2');
  rerender(undefined);
  expect(result.current).toBeUndefined();
});

it('finds the card masters of cards once each, and keeps the first ones when asked to', () => {
  const mastersOf = (refresh: boolean) => (cards: Stored<Card>[]) =>
    useCardMastersForCards(cards, refresh).map(({ id }) => id);
  const cards = [...database.objects<Card>('Card')];
  const fresh = draw(mastersOf(true), cards);
  const kept = draw(mastersOf(false), cards);
  expect([fresh.result.current, kept.result.current]).toEqual([['m1'], ['m1']]);
  change('b', { masterId: 'm2' });
  const changed = [...database.objects<Card>('Card')].slice(1);
  fresh.rerender(changed);
  kept.rerender(changed);
  expect([fresh.result.current, kept.result.current]).toEqual([['m2'], ['m1']]);
});
