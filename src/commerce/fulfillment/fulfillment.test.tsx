import { act, fireEvent, screen } from '@testing-library/react-native';
import { sealed } from '@/actions/command/data';
import { globalI18nManager } from '@/core/i18n/manager';
import { translate, translateFromData } from '@/core/i18n/translate';
import { setPartyServices } from '@/core/services';
import { getTimeInTimezone } from '@/core/time/timeZone';
import type { PlainObject } from '@/core/util/objects';
import type { Place } from '@/data/records/places/place';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw, startShowing } from '@/shared/ui/testing/draw';
import { Bag } from '../bag';
import type { BagFulfillment } from '../bagRecord';
import { mapMethodToFulfillmentInfo } from '../service/fulfillments';
import { FulfillmentPicker } from './picker';
import { refuseOtherPrograms, spotOf } from './spotCodes';
import { AddressStep } from './steps/AddressStep';
import { availabilityOf } from './steps/availability';
import { answerOf } from './steps/deliveryAddress';
import { TimeStep } from './steps/TimeStep';
import { summarize } from './summary';
import { requiresCheckIn } from './types';

beforeAll(() => globalI18nManager.init());

it.each([
  ['dinein', undefined, true],
  ['dinein', { dinein: { methods: [] } }, false],
  ['dinein', { dinein: { methods: ['scan'] } }, true],
  ['deliver', { deliver: {} }, false],
] as const)('knows whether a code is needed for %s', (type, rules, expected) => {
  expect(requiresCheckIn(type, rules as never)).toBe(expected);
});

const bag = new Bag({ name: 'default', currency: { code: 'SGD' }, items: [] });

it('delivers to the country in which the address lies', () => {
  const address = { street: '信義路五段7號', district: '信義區', city: '台北市', postCode: '110', country: 'TW' };
  const choice = { type: 'deliver', ...answerOf({ ...address, type: 'home' }) } as const;
  expect(choice).toMatchObject({ addressLabel: 'Home', address: expect.stringContaining('信義路五段7號') });
  const { destination } = mapMethodToFulfillmentInfo(choice, bag, null);
  expect(destination).toMatchObject({ country: 'TW', postCode: '110', city: '台北市' });
});

const TABLE = { placeId: 'p', type: 'table', name: 'Table 3', position: [] };
it.each<[string, string, PlainObject | undefined, string | undefined]>([
  ['a plain code', JSON.stringify(TABLE), undefined, 'Table 3'],
  ['one that orders', '', { object: 'order', action: 'at', data: { spot: TABLE } }, 'Table 3'],
  ['one that only checks in', '', { object: 'location', action: 'checkin', data: TABLE }, 'Table 3'],
  [
    'a machine',
    '',
    { object: 'bag', action: 'additems', data: { through: { location: { placeId: 'p' } } } },
    'Vending',
  ],
  ['a table without a name', JSON.stringify({ ...TABLE, name: '' }), undefined, undefined],
  ['any text', 'hello', undefined, undefined],
  ['another code of ours', '', { object: 'offer', action: 'redeem' }, undefined],
])('reads where somebody is from %s', (_, text, payload, name) => {
  const read = () => spotOf(text, payload);
  if (name) expect(read()).toMatchObject({ placeId: 'p', name });
  else expect(read).toThrow();
});

it.each([
  ['no brand', {}, true],
  ['this one', { cardMasters: ['ours'] }, true],
  ['another one', { cardMasters: ['theirs'] }, false],
  ['another one in its data, as tables do', { data: sealed({ cardMasterIds: ['theirs'] }) }, false],
  ['another one in its data, as a text', { data: sealed({ cardMasterIds: '["theirs"]' }) }, false],
])('heeds whose table a code is for: %s', (_, payload, isTaken) => {
  const check = () => refuseOtherPrograms(payload, 'ours');
  if (isTaken) expect(check).not.toThrow();
  else expect(check).toThrow();
});

const summaryOf = (fulfillment: Partial<BagFulfillment>) =>
  summarize({ type: 'dinein', price: 0, ...fulfillment }, bag, {
    t: translate,
    tFromData: translateFromData,
    locale: 'en-SG',
    country: 'SG',
  });

it('says at which table, and what the way costs', () => {
  const position = [{ key: 'table', label: 'Table', value: '12' }];
  expect(summaryOf({ destination: { type: 'dinein', name: 'Umaroku', position } })).toMatchObject({
    title: 'Table 12',
    subtitle: 'Umaroku',
  });
  const paid = {
    type: 'deliver',
    price: 5,
    discount: { amount: 5, allocations: [] },
    recipient: { phone: '6581234567' },
  } as const;
  expect(summaryOf(paid)).toMatchObject({ price: 'Free', contact: '8123 4567' });
});

it('says when, by the clock at the place', () => {
  const scheduled = { minTime: '2030-05-02T07:00:00Z', maxTime: '2030-05-02T07:15:00Z' };
  const whenAt = (timeZone: string) =>
    summaryOf({ type: 'pickup', scheduled, destination: { type: 'store', name: 'Umaroku', timeZone } }).lines[0];
  expect(['Asia/Singapore', 'Europe/Lisbon'].map(whenAt)).toEqual([
    expect.stringContaining('3pm'),
    expect.stringContaining('8am'),
  ]);
});

it('offers the days of the place, its special ones as well', () => {
  const week = [0, 1, 2, 3, 4, 5, 6].map((day) => ({ open: { day, time: 900 }, close: { day, time: 1700 } }));
  const place = { openingHours: { periods: week }, locale: { timeZone: 'Asia/Singapore' } } as unknown as Place;
  expect(availabilityOf(place, 'pickup', 7).specific).toHaveLength(9);
  expect(availabilityOf(undefined, 'deliver', 7).periods).toHaveLength(7);
});

it('asks first in which way the order is wanted, and then only for a note', async () => {
  draw();
  const { answer } = await startShowing(() =>
    FulfillmentPicker.show({ bag, options: [{ type: 'pickup' }, { type: 'dinein' }], known: {}, notesOnly: true }),
  );
  const press = (name: string) => act(async () => void fireEvent.press(screen.getByRole('button', { name })));
  await press('At the table');
  const note = await screen.findByLabelText(/^Note/);
  await act(async () => void fireEvent.changeText(note, ' No leek '));
  resetGlobalThrottle();
  await press('Continue');
  expect(await act(() => answer)).toEqual({ type: 'dinein', pickupType: undefined, note: 'No leek' });
});

it('keeps what was entered for who steps back and comes again', async () => {
  setPartyServices({
    personService: { getPerson: () => null },
    placeListService: { getPlacesForCard: async () => [] },
    locationService: {},
  } as never);
  draw();
  const method = { type: 'deliver', prescheduled: true } as const;
  const address = { address: '22 Joo Chiat Walk', addressParts: { street: '22 Joo Chiat Walk', country: 'HK' } };
  const { answer } = await startShowing(() =>
    FulfillmentPicker.show({ bag, method, known: { address, recipient: { name: 'Mira Tan', phone: '6581234567' } } }),
  );
  const press = async (name: string) => {
    resetGlobalThrottle();
    await act(async () => void fireEvent.press(await screen.findByRole('button', { name })));
  };
  await press('Confirm');
  fireEvent.changeText(await screen.findByLabelText(/^Name/), 'Grandma Lim');
  await press('Back');
  await press('Confirm');
  fireEvent.changeText(await screen.findByLabelText(/^Special/), 'Ring twice');
  await press('Continue');
  await screen.findByText('Delivery time');
  await press('Back');
  await press('Continue');
  await screen.findByText('Delivery time');
  await press('Confirm');
  expect(await act(() => answer)).toMatchObject({ recipient: { name: 'Grandma Lim' }, note: 'Ring twice' });
});

it('says what an address lacks to whoever confirms it', async () => {
  setPartyServices({ personService: { getPerson: () => null } } as never);
  const current = { address: '12 Joo Chiat Walk', addressParts: { street: '12 Joo Chiat Walk', country: 'SG' } };
  await draw(<AddressStep {...sheet} current={current} />);
  resetGlobalThrottle();
  await act(async () => void fireEvent.press(screen.getByRole('button', { name: 'Confirm' })));
  await screen.findByText('Postal code: Please fill this in');
  await act(async () => void fireEvent.changeText(screen.getByLabelText(/^Postal code/), '427581'));
  expect(screen.queryByText(/Please fill this in/)).toBeNull();
});

const sheet = {
  title: 'Pickup time',
  hasBack: false,
  onAnswer: jest.fn(),
  onClose: jest.fn(),
  setFooter: jest.fn(),
  safeAreaBottomInset: 0,
};

it('says so when a store hands nothing out on any of the days', async () => {
  const never = { openingHours: { periods: [], specific: [{ date: '2020-01-01', periods: [] }] } } as unknown as Place;
  await draw(<TimeStep {...sheet} method={{ type: 'pickup', scheduleDayRange: 2 }} place={never} />);
  expect(screen.getByText('Please choose another time or another store.')).toBeTruthy();
  expect(screen.getByRole('button', { name: 'Confirm' })).toBeDisabled();
});

// Whatever the time is, and the phone's own zone: it is never within these hours in both.
it.each(['Asia/Singapore', 'America/Lima'])('delivers from 9 to 6 by the clock of the address: %s', async (zone) => {
  const onAnswer = jest.fn();
  resetGlobalThrottle();
  await draw(<TimeStep {...sheet} onAnswer={onAnswer} method={{ type: 'deliver' }} timeZone={zone} />);
  await act(async () => void fireEvent.press(screen.getByRole('button', { name: 'Confirm' })));
  const time = Number(getTimeInTimezone(onAnswer.mock.lastCall?.[0].minTime, zone));
  expect([time >= 900, time < 1800]).toEqual([true, true]);
});
