import { act, renderHook } from '@testing-library/react-native';
import { emptyBadgeCounts } from '@/cards/presentation/cardBadges';
import { givenCard, givenMaster } from '@/cards/testing/records';
import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import { useRecords } from '@/data/hooks/recordHooks';
import type { Row } from '@/data/records/base/rows';
import type { Card } from '@/data/records/cards/card';
import { CUSTOM_CARD } from '@/data/records/cards/cardMaster';
import { WidgetDataModel } from '@/data/records/cards/widgetData';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { surroundings } from '@/shared/ui/testing/draw';
import { useCardBadge } from './useCardBadge';
import { useCardRenderData } from './useCardRenderData';
import { useCardSearch, useCardsInitials, useCardsRenderData } from './useCardsRenderData';

let database: Database;

beforeEach(async () => {
  await globalI18nManager.init();
  database = await openTestDatabase();
  givenMaster(database, { brand: { short: 'Bean' }, images: [{ front: 'https://a.example/front' }] });
});

const run = <Result,>(hook: () => Result) => renderHook(hook, { wrapper: surroundings({ database }) }).result;
const change = (id: string, changes: Row) =>
  act(() => database.write(() => void Object.assign(database.objectForPrimaryKey('Card', id) ?? {}, changes)));

it('draws a card anew for what its face shows, and not for what synchronisation notes', () => {
  givenCard(database, { id: 'a', displayName: 'Ann Lee' });
  const drawings: unknown[] = [];
  const card = run(() => {
    const { renderData } = useCardRenderData('a');
    drawings.push(renderData);
    return renderData;
  });
  const count = drawings.length;
  change('a', { tags: { user: ['x'] }, modifiedAt: new Date() });
  expect(drawings).toHaveLength(count);
  change('a', { displayName: 'Amy Lim' });
  expect(card.current?.userDisplayName).toBe('Amy Lim');
  change('a', { options: { hideBalance: true }, storedValue: { balance: 5 } });
  expect(card.current?.front.balance).toBeUndefined();
  change('a', { number: '12', storedValue: null });
  expect(card.current?.shouldAutoFlip).toBe(true);
  change('a', { sharer: { name: 'Ben' } });
  expect(card.current?.shouldAutoFlip).toBe(false);
});

it('says of a card that ends while it is looked at that it has expired', async () => {
  givenCard(database, { id: 'a', endTime: new Date(Date.now() + 500) });
  const card = run(() => useCardRenderData('a').renderData);
  expect(card.current?.back?.isExpired).toBe(false);
  await act(() => until(() => card.current?.back?.isExpired === true));
});

it('tells apart only cards that look the same', () => {
  for (const [id, displayName, cardName, masterId] of [
    ['a', 'Ann Lee', undefined, 'm1'],
    ['b', 'Bo Lim', undefined, 'm1'],
    ['c', 'Ann Lee', 'Library', CUSTOM_CARD],
    ['d', 'Bo Lim', 'Library', CUSTOM_CARD],
    ['e', 'Bo Lim', 'Pool', CUSTOM_CARD],
    ['f', 'Bo Lim', undefined, 'm2'],
  ]) {
    givenCard(database, { id, displayName, masterId, formData: { cardName } });
  }
  const initials = run(() => useCardsInitials(useRecords<Card>('Card')));
  expect(Object.fromEntries(initials.current)).toEqual({ a: 'AL', b: 'BL', c: 'AL', d: 'BL', e: null, f: null });
});

it('keeps the faces of many cards that look as before, and finds them by their brand', () => {
  givenCard(database, { id: 'a', displayName: 'Ann Lee' });
  givenCard(database, { id: 'b', displayName: 'Bo Lim' });
  const badge = { ...emptyBadgeCounts('b'), total: { unread: 2, valid: 1 } };
  const masters = new Map([['m1', givenMaster(database, {})]]);
  const cards = [...database.objects<Card>('Card')];
  const none = new Map<string, null>();
  const { result, rerender } = renderHook(
    (badges: ReadonlyMap<string, typeof badge>) => useCardsRenderData(cards, masters, none, badges),
    { initialProps: new Map() },
  );
  const before = result.current;
  rerender(new Map([['b', badge]]));
  expect([result.current.get('a') === before.get('a'), result.current.get('b')?.front.badge]).toEqual([
    true,
    { attention: false, unread: 2, valid: 1 },
  ]);
  expect(before.get('a')?.image.source).toBe(before.get('b')?.image.source);
  const find = (query: string) => run(() => useCardSearch(cards, masters, query)).current.map(({ id }) => id);
  expect([find(' '), find('bean ann'), find('tea')]).toEqual([['a', 'b'], ['a'], []]);
});

it.each<[string, Partial<Card>, boolean]>([
  ['is ready', {}, false],
  ['has expired', { endTime: new Date(0) }, true],
  ['has to be registered', { flow: { steps: ['register', 'done'], at: 0 } }, true],
  ['has to be paid for', { flow: { steps: ['payment', 'done'], at: 0 } }, true],
  ['waits for a yes', { sharer: { name: 'Ben' } }, true],
])('marks a card that %s as the wallet does', (_what, fields, attention) => {
  const card = givenCard(database, { id: 'a', ...fields });
  const masters = new Map([['m1', givenMaster(database, {})]]);
  const faces = run(() => useCardsRenderData([card], masters, new Map()));
  expect(faces.current.get('a')?.front.badge?.attention).toBe(attention);
});

it('counts what waits on one card, and nothing on a card that is not there', () => {
  givenCard(database, { id: 'a' });
  const data = { key: 'bag', badge: { unread: 2, valid: 1 } };
  database.write(() => {
    for (const cardId of ['a', 'gone'])
      WidgetDataModel.create(database, { id: cardId, cardId, personId: 'p1', ...data });
  });
  expect([run(() => useCardBadge('a')).current.total, run(() => useCardBadge('gone')).current.total]).toEqual([
    { unread: 2, valid: 1 },
    { unread: 0, valid: 0 },
  ]);
});
