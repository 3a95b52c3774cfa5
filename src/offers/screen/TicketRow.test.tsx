import { screen } from '@testing-library/react-native';
import { PlaceModel } from '@/data/records/places/place';
import type { Database } from '@/platform/database/types';
import { draw } from '@/shared/ui/testing/draw';
import { groupTicketEvents } from '../lists/ticketEvents';
import { dropCards, holdCards, storedOffer } from '../testing/cards';
import { TicketListItem, TicketRow } from './TicketRow';

const hour = 3_600_000;
const at = (ms: number) => new Date(Date.now() + ms);
const gala = { kind: 'ticket', title: 'Gala', startTime: at(48 * hour), endTime: at(50 * hour) };
const gift = { id: 'gift', sourceType: 'ticket', sourceId: 'offer', mode: 'transfer', createdAt: at(-2 * hour) };
const given = { ...gift, recipient: { name: 'Kenji', mobile: '' }, when: {} };

let database: Database;
beforeEach(async () => {
  database = await holdCards();
});
afterEach(dropCards);

it.each([
  ['to whom it is on its way', { state: 'transferring', sharings: [given] }, 'Sent to Kenji 2 hours ago'],
  ['that it goes on', { startTime: at(-2 * hour) }, 'On now'],
  ['that it went on yesterday, too', { startTime: at(-30 * hour) }, 'On now'],
])('says of a ticket %s', (_what, more, text) => {
  storedOffer(database, { ...gala, ...more });
  draw(<TicketRow id="offer" onPress={jest.fn()} />, { database });
  expect(screen.getByText(text)).toBeTruthy();
});

it('writes an event’s day and time by the clock of its venue, as the ticket does', () => {
  const locale = { timeZone: 'Asia/Tokyo', country: 'JP' };
  database.write(() => PlaceModel.create(database, { id: 'hall', locale }));
  const [startTime, endTime] = [new Date('2040-05-01T20:00:00Z'), new Date('2040-05-01T22:00:00Z')];
  storedOffer(database, { ...gala, startTime, endTime, place: { placeId: 'hall' } });
  draw(<TicketRow id="offer" onPress={jest.fn()} />, { database });
  expect([screen.getByText('MAY'), screen.getByText('2'), screen.getByText('5am in Japan')]).toHaveLength(3);
});

it('shows all tickets of an event as one', () => {
  const tickets = ['a', 'b', 'c'].map((id) => storedOffer(database, { ...gala, id, ...(id === 'c' && { title: '' }) }));
  const [event, other] = groupTicketEvents(tickets);
  expect([event, other]).toMatchObject([
    { title: 'Gala', ticketCount: 2, primaryStatus: 'upcoming' },
    { title: 'Ticket', ticketCount: 1 },
  ]);
  draw(<TicketListItem event={event} onPress={jest.fn()} />, { database });
  expect([screen.getByText('Gala'), screen.getByLabelText('× 2')]).toHaveLength(2);
});
