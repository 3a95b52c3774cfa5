import { screen } from '@testing-library/react-native';
import { AppError } from '@/core/errors/appError';
import { NETWORK, OFFER } from '@/core/errors/codes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getPartyServices } from '@/core/services';
import type { PlainObject } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import type { TravelTime } from '@/location/caches';
import { TransportMode } from '@/location/types';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { encodePayload } from '@/scanning/ownCodes';
import { draw } from '@/shared/ui/testing/draw';
import { TicketCard } from './TicketCard';
import {
  answer,
  checkIn,
  dropCards,
  holdCards,
  holdPosition,
  lastOptions,
  pointCameraAt,
  press,
  redeemOffer,
  see,
  storedOffer,
} from './testing/cards';

let database: Database;
const arrivals: unknown[] = [];
let stopHearing: () => void;
beforeEach(async () => {
  database = await holdCards();
  standIns.setNfc({ isSupported: false });
  arrivals.length = 0;
  stopHearing = globalEventEmitter.on(Events.WIDGET_CHECKIN, (news) => arrivals.push(news));
});
afterEach(() => {
  stopHearing();
  dropCards();
});

const hour = 3_600_000;
const at = (ms: number) => new Date(Date.now() + ms);
const open = (mode: string) => ({ checkin: { mode, startTime: at(-hour), endTime: at(hour) } });

function show(more: object, others: readonly string[] = [], eta?: TravelTime) {
  const event = { kind: 'ticket', name: 'Gala', barcode: 'SEAT1', startTime: at(hour), endTime: at(3 * hour), ...more };
  const ticket = storedOffer(database, { id: 'seat1', ...event });
  const stack = [ticket, ...others.map((id) => storedOffer(database, { ...event, id }))];
  const told = { onBusy: jest.fn(), onCheckedIn: jest.fn() };
  const card = <TicketCard ticket={ticket} stack={stack} groupCheckin width={340} height={600} eta={eta} {...told} />;
  return { ...draw(card, { database }), ...told };
}
const alerts = () => standIns.shownAlerts.map(({ message }) => message);

it('lets the holder in with the ticket’s own code, and keeps the card still until they know', async () => {
  const { onBusy, onCheckedIn } = show(open('display'));
  await press('Check in');
  await answer('Check in');
  await see(() => screen.getByRole('button', { name: /^Code SEAT1/ }));
  expect([lastOptions()?.channel, onBusy.mock.lastCall]).toEqual(['manual', [true]]);
  await press(/^Done/);
  await see(() => expect(onCheckedIn).toHaveBeenCalledTimes(1));
  await see(() => expect(onBusy.mock.calls).toEqual([[true], [false]]));
});

it('lets nobody in whom the server refuses while the code shows', async () => {
  const refusal = delay(50).then(() => new AppError({ code: OFFER.OFFER_WAS_REDEEMED, message: 'Used' }));
  redeemOffer.mockResolvedValue({ refusal });
  const { onBusy, onCheckedIn } = show({
    ...open('display'),
    checkin: { ...open('display').checkin, resourceId: 'A1' },
  });
  await press('Check in');
  await answer('Check in');
  await see(() => expect(alerts()).toEqual([expect.stringMatching(/already been used/)]));
  await answer('OK');
  await see(() => expect(onBusy).toHaveBeenLastCalledWith(false));
  expect([onCheckedIn.mock.calls, arrivals]).toEqual([[], []]);
});

const spot = { placeId: 'hall', type: 'cinema', name: 'Hall 3' };
const venue = (data: PlainObject) => ({ object: 'engage', action: 'checkin', data });
const link = (parameter: string) => `https://code.orvik.example/door?${parameter}`;

it.each([
  { who: 'its own event', data: { ticket: { masterIds: ['template'] }, spot }, isLetIn: true },
  { who: 'everybody', data: { spot }, isLetIn: true },
  { who: 'another event', data: { ticket: { masterIds: ['other'] } }, isLetIn: false },
  { who: 'another brand', data: { cardMasterIds: ['other'] }, isLetIn: false },
])('reads a venue’s code for $who', async ({ data, isLetIn }) => {
  show(open('scan'));
  await press('Check in');
  await pointCameraAt('QRCODE', link(`q=${encodePayload(venue(data))}`));
  await see(() => expect([arrivals.length, alerts().length]).toEqual(isLetIn ? [1, 0] : [0, 1]));
  expect(redeemOffer).toHaveBeenCalledTimes(isLetIn ? 1 : 0);
  if (!isLetIn) return;
  expect(lastOptions()).toMatchObject({ channel: 'qr', spot, isAuthorized: false });
  expect(checkIn).toHaveBeenCalledWith(
    spot,
    expect.objectContaining({ sessionOptions: { cardMasterIds: ['club'] } }),
    'qr',
  );
  expect(arrivals).toMatchObject([{ cardId: 'card', spot }]);
});

it('trusts a sealed code without a network, also from the door’s tag', async () => {
  standIns.setNfc({ isSupported: true });
  await SecureStorageService.storeCredentials(SecurityDomain.APP, 'orvik', { orvikcode: { key: 'a key' } });
  show(open('auto'));
  await press('Check in');
  const sealed = await getPartyServices().orvikCodeService.encode(venue({ ticket: { masterIds: ['template'] } }));
  // Nothing reads a tag before the sheet is there.
  await see(() => expect(standIns.presentTag(sealed)).toBe(true));
  await see(() => expect(lastOptions()).toMatchObject({ channel: 'nfc', isAuthorized: true }));
});

it('checks a group in one by one, until somebody is refused', async () => {
  redeemOffer.mockResolvedValueOnce({ refusal: Promise.resolve(null) }).mockRejectedValue(new Error('Used'));
  show(open('scan'), ['seat2', 'seat3']);
  await press('Check in (3)');
  // Everybody holds the phone to the same code.
  await pointCameraAt('QRCODE', link(`q=${encodePayload(venue({ spot }))}`));
  await see(() => expect(alerts()).toHaveLength(1));
  expect(redeemOffer.mock.calls.map(([id]) => id)).toEqual(['seat1', 'seat2']);
});

it('leaves it to the dialog about the network to say that the server has to agree', async () => {
  redeemOffer.mockRejectedValue(new AppError({ code: NETWORK.NETWORK_REQUIRED, message: 'Network required' }));
  const { onBusy } = show(open('scan'));
  await press('Check in');
  await pointCameraAt('QRCODE', link(`q=${encodePayload(venue({ spot }))}`));
  await see(() => expect(redeemOffer).toHaveBeenCalled());
  await see(() => expect(onBusy).toHaveBeenLastCalledWith(false));
  expect(alerts()).toEqual([]);
});

it('says how far the venue is, or that it is here', () => {
  const venue = { shortAddress: '1 Pier' };
  const eta = { duration: 690, distance: 900, mode: TransportMode.WALKING, timestamp: 0, atPlace: false } as TravelTime;
  const { unmount } = show({ venue }, [], eta);
  expect([screen.getByText('1 Pier'), screen.getByText('12 min')]).toHaveLength(2);
  unmount();
  show({ id: 'seat2', venue }, [], { ...eta, atPlace: true });
  expect([screen.getByText('@ 1 Pier'), screen.queryByText('12 min')]).toEqual([expect.anything(), null]);
});

it('lets nobody in from elsewhere', async () => {
  const { onBusy } = show({ ...open('display'), geofence: { lat: 1, lng: 103, radius: 50 } });
  holdPosition(null);
  await press('Check in');
  await see(() => expect(alerts()).toHaveLength(1));
  await answer('OK');
  await see(() => expect(onBusy).toHaveBeenLastCalledWith(false));
  expect(redeemOffer).not.toHaveBeenCalled();
});

it.each([
  ['a reminder while there is time for one', 2 * hour, [60], 'You will be reminded 60 minutes before.'],
  ['none when the event begins sooner', hour / 2, [], ''],
])('writes an event into the calendar with %s', async (_case, ahead, alarms, message) => {
  standIns.setPermission('calendar', 'granted');
  show({ startTime: at(ahead) });
  await press('Add to calendar');
  await see(() => expect(alerts()).toEqual([message]));
  expect(standIns.calendarEvents()).toMatchObject([{ alarms }]);
});
