import { renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { RealmProvider } from '@/data/hooks/live';
import type { Database } from '@/platform/database/types';
import { dropCards, holdCards, storedOffer } from './testing/cards';
import { useOffer, useOfferInstance, useOfferInstances } from './useOffers';
import { useTicketEvents, useTickets } from './useTickets';

const hour = 3_600_000;
const at = (ms: number) => new Date(Date.now() + ms);
let database: Database;
beforeEach(async () => {
  database = await holdCards();
});
afterEach(dropCards);

function read<Answer>(hook: () => Answer): Answer {
  const wrapper = ({ children }: { children: ReactNode }) => (
    <RealmProvider database={database}>{children}</RealmProvider>
  );
  return renderHook(hook, { wrapper }).result.current;
}
const idsOf = (offers: readonly { id: string }[]) => offers.map(({ id }) => id);

it('gives screens what the person can see, and what of it is on', () => {
  const offers = {
    on: {},
    later: { startTime: at(hour) },
    used: { when: { redeemed: at(-hour) }, redemption: { remain: 0 } },
    hidden: { visible: false },
    cancelled: { state: 'cancelled' },
  };
  for (const [id, more] of Object.entries(offers)) storedOffer(database, { id, cardId: null, ...more });
  const { offers: shown, activeOffers, loading, error } = read(() => useOfferInstances());
  const ids = [shown, activeOffers].map((views) => idsOf(views.map(({ instance }) => instance)).sort());
  expect([...ids, loading, error]).toEqual([['later', 'on', 'used'], ['on'], false, null]);
  expect(read(() => useOffer('on')).offer?.id).toBe('on');
  expect([read(() => useOfferInstance('on')).offer?.computedState, read(() => useOffer('none')).offer]).toEqual([
    'active',
    null,
  ]);
});

it('gives screens the tickets, and the events that they are for', () => {
  const gala = { kind: 'ticket', cardId: null, title: 'Gala', startTime: at(hour), endTime: at(2 * hour) };
  for (const id of ['a', 'b']) storedOffer(database, { id, ...gala });
  storedOffer(database, { ...gala, id: 'c', title: 'Film', startTime: at(-50 * hour), endTime: at(-48 * hour) });
  storedOffer(database, { id: 'cup', cardId: null });
  expect(idsOf(read(() => useTickets()).tickets).sort()).toEqual(['a', 'b', 'c']);
  const { groupedEvents, allEvents } = read(() => useTicketEvents());
  expect(groupedEvents).toMatchObject({ upcoming: [{ title: 'Gala', ticketCount: 2 }], past: [{ title: 'Film' }] });
  expect(allEvents).toHaveLength(2);
});
