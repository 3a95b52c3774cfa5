import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getSyncEngine } from '@/remote/sync/models/models';
import { type ConfigurationSources, PaymentConfigurations, selectProvider } from './configuration';

/** On the phone by now. */
let lists: { id: string; ids: string[]; masterIds: string[] }[];
jest.mock('@/remote/sync/models/models', () => ({ getSyncEngine: jest.fn() }));

const a = { provider: 'a', priority: 2 };
const b = { provider: 'b', priority: 1, countries: ['MY'] };
const c = { provider: 'c' };

it.each([
  { countries: ['SG'], expected: a },
  { countries: ['MY'], expected: b },
  { countries: [], expected: a },
  { countries: ['MY'], preferred: 'c', expected: c },
])('picks for $countries, preferring $preferred', ({ countries, preferred, expected }) => {
  expect(selectProvider([a, b, c], countries, preferred)).toBe(expected);
});

it('keeps to the country among the accounts of one company', () => {
  const accounts = ['HK', 'SG'].map((country) => ({ provider: 'a', countries: [country], account: country }));
  expect(selectProvider(accounts, ['SG'], 'a')).toMatchObject({ account: 'SG' });
});

const programs: Record<string, object> = {
  stand: { payments: { methods: { card: { provider: 'stripe', stripeAccount: 'stand' } } } },
  cafe: {
    placeListIds: ['shops'],
    payments: { payee: 'Café', methods: { card: { provider: 'stripe', stripeAccount: 'cafe' } } },
  },
  books: { payments: { methods: { card: { provider: 'stripe', stripeAccount: 'books' }, alipay: null } } },
  plain: { payments: { methods: { card: null } } },
  fresh: { placeListIds: ['fresh'] },
};
const places: Record<string, object> = {
  kiosk: { settingList: [{ name: 'payment', value: '{"methods":{"paynow":{"provider":"stripe"}}}' }] },
  stall: { settingList: [{ name: 'payment', value: '{"methods":{}}' }] },
};

let reads: jest.Mock;
let configurations: PaymentConfigurations;

beforeEach(() => {
  lists = [{ id: 'shops', ids: Object.keys(places), masterIds: ['stand'] }];
  const fetch = async (model: string, [id = '']: readonly string[]) => {
    if (model === 'PlaceList') lists.push({ id, ids: ['new'], masterIds: [] });
    else places[id] = places.kiosk ?? {};
  };
  jest.mocked(getSyncEngine).mockReturnValue({ fetch } as never);
  reads = jest.fn(async (id: string) => programs[id] ?? null);
  const sources = {
    eventEmitter: bus,
    cardRepository: { findById: async (id: string) => ({ id, masterId: id.replace('card of ', '') }) },
    cardMasterRepository: { findById: reads },
    placeRepository: { findById: async (id: string) => places[id] ?? Promise.reject(new Error('gone')) },
    placeListRepository: {
      findByIds: async (wanted: string[]) => lists.filter(({ id }) => wanted.includes(id)),
      findByPlaceId: async (place: string) => lists.filter(({ ids }) => ids.includes(place)),
    },
    settingsService: { getPayments: () => ({ config: { card: [a, b] }, intentTemplates: { alipay: {} } }) },
  } as unknown as ConfigurationSources;
  configurations = new PaymentConfigurations(sources);
});
afterEach(() => configurations.dispose());

it.each([
  { query: { masterId: 'cafe', placeId: 'kiosk' }, tier: 'place', config: { paynow: { provider: 'stripe' } } },
  { query: { masterId: 'stand', placeId: 'kiosk' }, tier: 'place', config: { paynow: { provider: 'stripe' } } },
  { query: { masterId: 'fresh', placeId: 'new' }, tier: 'place', config: { paynow: { provider: 'stripe' } } },
  { query: { masterId: 'books', placeId: 'kiosk' }, tier: 'cardmaster', config: { card: { stripeAccount: 'books' } } },
  { query: { masterId: 'cafe', placeId: 'stall' }, tier: 'cardmaster', config: { card: { stripeAccount: 'cafe' } } },
  { query: { masterId: 'cafe', placeId: 'lost' }, tier: 'cardmaster', config: { card: { stripeAccount: 'cafe' } } },
  { query: { masterId: 'plain', country: 'MY' }, tier: 'app', config: { card: b } },
])('takes the settings of the $tier for $query', async ({ query, tier, config }) => {
  const { selectedTier, settings } = await configurations.resolve(query);
  expect([selectedTier, settings]).toMatchObject([tier, { config, intentTemplates: { alipay: {} } }]);
});

it('never pays one brand by the settings of another', async () => {
  for (const brand of ['cafe', 'books']) {
    const { settings } = await configurations.resolve({ cardId: `card of ${brand}` });
    expect(settings.config).toMatchObject({ card: { stripeAccount: brand } });
  }
});

it('reads a program once, until it changes', async () => {
  const resolve = () => configurations.resolve({ masterId: 'cafe' });
  await resolve();
  await resolve();
  expect(reads).toHaveBeenCalledTimes(1);
  bus.emit<string>(Events.CARDMASTER_UPDATED, { id: 'books' });
  await resolve();
  expect(reads).toHaveBeenCalledTimes(1);
  bus.emit<string>(Events.CARDMASTER_UPDATED, { id: 'cafe' });
  await resolve();
  expect(reads).toHaveBeenCalledTimes(2);
});
