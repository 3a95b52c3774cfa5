import { calculateOfferState, calculateTicketState, canCheckIn, type OfferFacts } from './offerState';

const at = new Date('2025-06-01T12:00:00Z');
const before = new Date('2025-06-01T11:59:59Z');
const after = new Date('2025-06-01T12:00:01Z');

it.each<[expected: string, why: string, offer: OfferFacts]>([
  ['active', 'the end itself still counts', { state: 'active', endTime: at }],
  ['expired', 'its end has passed', { state: 'active', endTime: before }],
  ['upcoming', 'it is not active yet, whatever its start', { activeTime: after, startTime: before }],
  ['scheduled', 'it is active from now and starts later', { activeTime: at, startTime: after }],
  ['upcoming', 'it starts later', { startTime: after }],
  ['active', 'it starts now', { startTime: at }],
  ['transferring', 'a transfer hides a redemption', { state: 'transferring', when: { redeemed: before } }],
  ['expired', 'a transfer ends with the offer', { state: 'transferring', endTime: before }],
  ['redeemed', 'authorised means redeemed, even before the start', { state: 'authorized', startTime: after }],
  ['pending', 'a pending offer waits for the server', { state: 'pending', endTime: before }],
  ['cancelled', 'a cancelled offer stays so', { state: 'cancelled', startTime: after }],
  ['active', 'there are uses left', { state: 'redeemed', redemption: { remain: 2 }, when: { redeemed: before } }],
  ['redeemed', 'no use is left', { state: 'redeemed', redemption: { remain: 0 }, when: { redeemed: before } }],
  ['active', 'no use is left, but none was made', { redemption: { remain: 0 } }],
  ['redeemed', 'its one use is authorised', { redemption: { limit: 1 }, when: { authorized: before } }],
  ['redeemed', 'the last use is authorised', { redemption: { remain: 0 }, when: { authorized: before } }],
  ['active', 'nobody counts its uses', { when: { authorized: before } }],
])('an offer is %s: %s', (expected, _why, offer) => {
  expect(calculateOfferState(offer, at)).toBe(expected);
});

const window = { startTime: at.toISOString(), endTime: at };

it.each<[expected: string, why: string, ticket: OfferFacts]>([
  ['used', 'it was redeemed and has no end', { when: { redeemed: before } }],
  ['checkedin', 'it was redeemed and goes on', { when: { redeemed: before }, endTime: after, state: 'cancelled' }],
  ['used', 'it was redeemed and ends now', { when: { redeemed: before }, endTime: at }],
  ['tocheckin', 'both ends of the window count', { state: 'active', checkin: window }],
  ['tocheckin', 'check-in opens before the start', { startTime: after, checkin: window }],
  ['inprogress', 'the window has no end', { state: 'active', checkin: { startTime: before } }],
  ['inprogress', 'the window cannot be read', { state: 'active', checkin: { startTime: 'soon', endTime: after } }],
  ['pending', 'the window does not matter yet', { state: 'pending', checkin: window }],
  ['expired', 'the window no longer matters', { endTime: before, checkin: window }],
])('a ticket is %s: %s', (expected, _why, ticket) => {
  expect(calculateTicketState(ticket, at)).toBe(expected);
});

it('lets nobody check in without a window', () => {
  expect(canCheckIn({}, at)).toBe(false);
  expect(canCheckIn({ checkin: window }, at)).toBe(true);
});
