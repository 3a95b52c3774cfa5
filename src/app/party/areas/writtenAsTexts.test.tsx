/**
 * Links, codes and filled placeholders write numbers, flags and records as texts. Whoever carries out a command has to
 * make the same of it.
 */
import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, PERSON_ID } from '@/actions/testing/wallet';
import type { ActionObject } from '@/actions/vocabulary';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { isObject, type PlainObject } from '@/core/util/objects';
import { calculateDistance } from '@/location/types';
import { standIns } from '@/platform/standIns';
import { commandTable } from '../services/areaServices';

const isRead = (value: unknown): boolean => ['number', 'boolean'].includes(typeof value);

/** At every depth, and records and lists of the first one as JSON. */
function asTexts(data: PlainObject): PlainObject {
  const inside: PlainObject = JSON.parse(JSON.stringify(data), (_name, value) =>
    isRead(value) ? String(value) : value,
  );
  const members = Object.entries(inside);
  return Object.fromEntries(
    members.map(([name, value]) => [name, typeof value === 'string' ? value : JSON.stringify(value)]),
  );
}

/** What services and the interface are handed, and then what is answered. */
const seen: unknown[] = [];
function noting<Answer>(answer: Answer) {
  return async (...given: readonly unknown[]): Promise<Answer> => {
    seen.push(...given.filter(isObject));
    return answer;
  };
}

beforeEach(async () => {
  const { services, bus, addMaster, addCard } = await openWallet();
  const master = addMaster('cafe', { payments: { currency: { code: 'SGD' } } });
  addCard('c1', 'cafe', { personId: PERSON_ID });
  for (const event of [Events.UI_TOAST_SHOW, Events.UI_MODAL_SHOW]) {
    bus.on<string>(event, (request) => {
      seen.push(request);
      (request as { onResult?: (answer: object) => void }).onResult?.({ dismissed: true });
    });
  }
  const checkIn = noting({ success: true, errors: [] });
  const bag = { currency: { code: 'SGD' }, toJSON: () => ({}) };
  setPartyServices({
    ...services,
    bagService: { buildTransientBag: noting(bag) },
    cardMasterRepository: { findById: async () => master },
    paymentService: { getAvailableMethods: async () => [] },
    paymentSheet: { show: noting({ status: 'cancelled' }) },
    permissionRepository: { requestPermission: async () => true },
    remoteService: { call: async () => undefined },
    spotSessionManager: { ...services.spotSessionManager, checkIn, getActiveSessionsByCard: async () => [] },
  } as unknown as PartyServices);
});
afterEach(() => {
  clearPartyServices();
  standIns.reset();
});

const spot = { placeId: 'p1', name: '12', ttl: 45, radius: 50, position: [{ key: 'Table', value: 'A' }] };
const [from, to] = [
  { lat: 1.3, lng: 103.8 },
  { lat: 1.4, lng: 103.9 },
];
const [oat, soy] = [
  { id: 'oat', price: 0.5, selected: true },
  { id: 'soy', price: 0.7, selected: false },
];
const latte = { id: 'latte', title: 'Latte', price: 4, options: [{ key: 'milk', values: [oat, soy] }] };
const startDate = '2030-01-01T10:00:00Z';

it.each<[name: `${ActionObject}.${string}`, data: PlainObject, expected: PlainObject]>([
  ['order.at', { spot }, spot],
  ['engage.checkin', { spot }, spot],
  ['bag.build', { items: [latte] }, { items: [{ price: 4, options: [{ key: 'milk', values: [oat] }] }] }],
  ['pay.request', { totalPrice: 5, options: { saveMethod: false } }, { order: { options: { saveMethod: false } } }],
  ['pay.request', { totalPrice: 5, limits: { max: 3 } }, { config: { limits: { max: 3 } } }],
  ['interact.toast', { message: 'Hi', duration: 900 }, { message: 'Hi', duration: 900 }],
  ['form.showpicker', { type: 'time', options: { minuteInterval: 15 } }, { options: { minuteInterval: 15 } }],
  ['location.distance', { from, to }, { distance: calculateDistance(from, to) }],
  ['communicate.call', { number: 6591234567 }, { number: '6591234567' }],
  ['media.addcalendar', { title: 'Tea', details: { startDate, allDay: true } }, { event: { allDay: true } }],
])('%s makes the same of %j when all of it is texts', async (name, data, expected) => {
  const [object, action = ''] = name.split('.') as [ActionObject, string];
  for (const written of [data, asTexts(data)]) {
    seen.length = 0;
    seen.push((await runCommand(commandTable[object](), action, written, { cardId: 'c1' })).data);
    expect(seen[0]).toMatchObject(expected);
  }
});
