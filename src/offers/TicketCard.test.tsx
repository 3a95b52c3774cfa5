import { act, screen } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getPartyServices } from '@/core/services';
import type { PlainObject } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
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

function show(more: object, others: readonly string[] = []) {
  const event = { kind: 'ticket', name: 'Gala', barcode: 'SEAT1', startTime: at(hour), endTime: at(3 * hour), ...more };
  const ticket = storedOffer(database, { id: 'seat1', ...event });
  const stack = [ticket, ...others.map((id) => storedOffer(database, { ...event, id }))];
  const told = { onBusy: jest.fn(), onCheckedIn: jest.fn() };
  const card = <TicketCard ticket={ticket} stack={stack} groupCheckin width={340} height={600} {...told} />;
  return { ...draw(card, { database }), ...told };
}
const settle = (ms = 700) => act(() => delay(ms));
const alerts = () => standIns.shownAlerts.map(({ message }) => message);

it('lets the holder in with the ticket’s own code, and keeps the card still until they know', async () => {
  const { onBusy, onCheckedIn } = show(open('display'));
  await press('Check in');
  await answer('Check in');
  await settle();
  expect(screen.getByRole('button', { name: /^Code SEAT1/ })).toBeTruthy();
  expect([lastOptions()?.channel, onBusy.mock.lastCall]).toEqual(['manual', [true]]);
  await press(/^Done/);
  await settle(1000);
  expect([onBusy.mock.lastCall, onCheckedIn.mock.calls.length]).toEqual([[true], 0]);
  await settle(2200);
  expect([onBusy.mock.lastCall, onCheckedIn.mock.calls.length]).toEqual([[false], 1]);
});

const spot = { placeId: 'hall', type: 'cinema', name: 'Hall 3' };
const venue = (data: PlainObject) => ({ object: 'engage', action: 'checkin', data });
const link = (parameter: string) => `https://code.orvik.example/door?${parameter}`;

it.each([
  { who: 'its own event', data: { ticket: { masterIds: ['template'] }, spot }, reason: undefined },
  { who: 'everybody', data: { spot }, reason: undefined },
  { who: 'another event', data: { ticket: { masterIds: ['other'] } }, reason: 'not for this' },
  { who: 'another brand', data: { cardMasterIds: ['other'] }, reason: 'not for this' },
])('reads a venue’s code for $who', async ({ data, reason }) => {
  show(open('scan'));
  await press('Check in');
  await settle();
  await pointCameraAt('QRCODE', link(`q=${encodePayload(venue(data))}`));
  await settle();
  expect(redeemOffer).toHaveBeenCalledTimes(reason ? 0 : 1);
  expect(alerts()).toHaveLength(reason ? 1 : 0);
  if (reason) return;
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
  await settle();
  const sealed = await getPartyServices().orvikCodeService.encode(venue({ ticket: { masterIds: ['template'] } }));
  await act(async () => void standIns.presentTag(sealed));
  await settle(1500);
  expect(lastOptions()).toMatchObject({ channel: 'nfc', isAuthorized: true });
});

it('checks a group in one by one, until somebody is refused', async () => {
  redeemOffer.mockResolvedValueOnce({ refusal: Promise.resolve(null) }).mockRejectedValue(new Error('Used'));
  show(open('scan'), ['seat2', 'seat3']);
  await press('Check in (3)');
  await settle();
  // Everybody holds the phone to the same code.
  await pointCameraAt('QRCODE', link(`q=${encodePayload(venue({ spot }))}`));
  await settle(2500);
  expect(redeemOffer.mock.calls.map(([id]) => id)).toEqual(['seat1', 'seat2']);
});

it('lets nobody in from elsewhere', async () => {
  const { onBusy } = show({ ...open('display'), geofence: { lat: 1, lng: 103, radius: 50 } });
  holdPosition(null);
  await press('Check in');
  await settle();
  await answer('OK');
  expect([redeemOffer.mock.calls.length, onBusy.mock.lastCall]).toEqual([0, [false]]);
});
