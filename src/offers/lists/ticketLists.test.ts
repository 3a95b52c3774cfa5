import type { Offer } from '@/data/records/offers/offer';
import { givenOffer } from '../testing/given';
import { groupTicketsByDate } from './ticketDates';
import { groupTickets } from './ticketOrder';
import { pageOfNext, stackTickets, type TicketPage } from './ticketStacks';

const NOW = new Date(2026, 2, 10, 12);
const hours = (count: number): Date => new Date(NOW.getTime() + count * 3_600_000);
const ticket = (id: string, more: Record<string, unknown> = {}): Offer =>
  givenOffer({ id, kind: 'ticket', title: 'Gala', startTime: hours(6), endTime: hours(9), ...more });
const idsOf = (tickets: readonly { id: string }[]) => tickets.map(({ id }) => id);
const shape = (items: readonly TicketPage[]) => items.map(({ ids }) => ids.join('+'));

const open = { checkin: { startTime: hours(-1), endTime: hours(1) } };

it('puts the ticket for the door first, and those of one visit together', () => {
  const used = (minutes: number) => ({
    when: { redeemed: new Date(2026, 2, 9, 10, minutes) },
    startTime: hours(-30),
    endTime: hours(-20),
  });
  const tickets = [
    ticket('used at 10:05', used(5)),
    ticket('another event', { ...used(20), title: 'Film' }),
    ticket('used at 10:40', used(40)),
    ticket('waits for the server', { state: 'pending' }),
    ticket('next week', { startTime: hours(160), endTime: hours(170) }),
    ticket('now', open),
  ];
  expect(idsOf(groupTickets(tickets, NOW).sorted)).toEqual([
    'now',
    'next week',
    'used at 10:05',
    'used at 10:40',
    'another event',
    'waits for the server',
  ]);
});

it.each([
  ['upcoming', 'a festival on its second day', { startTime: hours(-30), endTime: hours(30) }],
  [
    'upcoming',
    'one checked in yesterday that goes on',
    { startTime: hours(-30), endTime: hours(9), when: { redeemed: hours(-29) } },
  ],
  ['past', 'one that was used', { startTime: hours(-8), endTime: hours(-5), when: { redeemed: hours(-7) } }],
  ['past', 'one given away last week', { state: 'transferred', startTime: hours(-160) }],
  ['upcoming', 'one without any date', { startTime: null, endTime: null, createdAt: null }],
] as const)('counts as %s: %s', (group, _what, more) => {
  expect(groupTicketsByDate([ticket('t', more)], NOW)[group]).toHaveLength(1);
});

it('stacks what can still be used of one event, where its first ticket was', () => {
  const used = { when: { redeemed: hours(-1) } };
  const tickets = [ticket('x', { title: 'Film' }), ticket('a'), ticket('b', used), ticket('c'), ticket('d')];
  expect(shape(stackTickets(tickets, NOW))).toEqual(['x', 'a+c+d', 'b']);
});

it('lays the tickets of an event side by side', () => {
  const tickets = [
    ticket('x', { title: 'Film' }),
    ticket('a'),
    ticket('b'),
    ticket('used', { when: { redeemed: NOW } }),
  ];
  const event = stackTickets(tickets, NOW)[1]?.event ?? '';
  const spread = stackTickets(tickets, NOW, [event]);
  expect(shape(spread)).toEqual(['x', 'a', 'b', 'used']);
  expect(spread[2]).toMatchObject({ id: 'b', spread: { index: 2, total: 2 } });
});

it.each([
  ['the same ticket, which lets four more in', 1, ['film', 'gala 1', 'gala 2'], 1],
  ['the next seat', 1, ['film', 'gala 2'], 2],
  ['a seat before it', 2, ['gala 1', 'film'], 1],
  ['nobody, though a film is still to come', 2, ['film'], 2],
])('lets in after somebody else: %s', (_who, index, open, place) => {
  const tickets = [ticket('film', { title: 'Film' }), ticket('gala 1'), ticket('gala 2')];
  const pages = tickets.flatMap((one) => stackTickets([one], NOW));
  expect(pageOfNext(pages, index, pages[1]?.event ?? '', (id) => open.includes(id))).toBe(place);
});
