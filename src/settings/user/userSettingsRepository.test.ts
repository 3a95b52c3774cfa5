import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { UserSettings } from '@/data/records/person/userSettings';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database, Stored } from '@/platform/database/types';
import { createUserSettingsRepositoryService, type UserSettingsRepositoryService } from './userSettingsRepository';

let database: Database;
let preferences: UserSettingsRepositoryService;
let events: Array<[string, unknown]>;

beforeEach(async () => {
  database = await openTestDatabase();
  const bus = new OrvikEventEmitter();
  preferences = createUserSettingsRepositoryService(bus);
  events = [];
  for (const event of Object.values(Events)) bus.on(event, (data: unknown) => events.push([event, data]));
});

const store = (values: Partial<UserSettings>): Stored<UserSettings> =>
  database.write(() => database.create<UserSettings>('UserSettings', { createdAt: new Date(0), ...values }));
const stored = () => database.objects<UserSettings>('UserSettings')[0]?.toJSON();

describe('discover regions', () => {
  it('replaces them, marks the change and asks for its upload', async () => {
    const region = { type: 'country', name: 'Japan', country: 'JP' };
    const { id } = store({ discover: { cards: false, regions: [region] }, _delta: ['scan'] });
    await preferences.updateDiscoverRegions(['SG', 'MY', '']);
    expect(stored()).toMatchObject({
      discover: { cards: false, regions: [{ name: 'Singapore', country: 'SG' }, { country: 'MY' }, { name: '' }] },
      _delta: expect.arrayContaining(['scan', 'discover']),
      modifiedAt: expect.any(Date),
    });
    expect(await preferences.getDiscoverRegions()).toEqual(['SG', 'MY']);
    expect(events).toEqual([
      [Events.USER_SETTINGS_UPDATED, expect.objectContaining({ id })],
      [Events.SETTINGS_REGIONS_UPDATED, { regions: ['SG', 'MY', ''] }],
      [Events.SYNC_MODEL_REQUESTED, { models: 'UserSettings' }],
    ]);
    await preferences.updateDiscoverRegions([]);
    expect(await preferences.getDiscoverRegions()).toEqual([]);
  });

  it('stores them also in a record that had no discover preferences', async () => {
    await preferences.setTaxPreference('t1');
    expect(stored()?.discover).toBeNull();
    await preferences.updateDiscoverRegions(['SG']);
    expect(stored()?.discover).toMatchObject({ cards: true, regions: [{ country: 'SG' }] });
  });

  it('creates the record when there is none, and announces the choice all the same', async () => {
    expect(await preferences.getDiscoverRegions()).toEqual([]);
    await preferences.updateDiscoverRegions(['SG']);
    expect(stored()).toMatchObject({ discover: { cards: true }, bioAuth: true });
    expect(events).toContainEqual([Events.SETTINGS_REGIONS_UPDATED, { regions: ['SG'] }]);
  });
});

it('keeps the rest of the card and tax preferences', async () => {
  const { id } = store({ card: { view: 'big', displayName: 'full' }, _tax: '{"id":"t1","name":"Mei"}' });
  await preferences.updateCardView(id, 'small');
  await preferences.setTaxPreference('t2');
  expect(stored()?.card).toEqual({ view: 'small', displayName: 'full' });
  expect(await preferences.getTaxPreference()).toEqual({ id: 't2', name: 'Mei' });
  expect(events).toContainEqual([
    Events.USER_SETTINGS_CARD_VIEW_CHANGED,
    expect.objectContaining({ preferenceId: id, view: 'small' }),
  ]);
});

it('switches the sign-in by fingerprint or face', async () => {
  const { id } = await preferences.create({ scan: false });
  expect(stored()).toMatchObject({ scan: false, bioAuth: true });
  await preferences.updateBioAuth(id, false);
  expect((await preferences.findByPersonId('anybody'))?.bioAuth).toBe(false);
  expect(events.at(-1)).toEqual([Events.USER_SETTINGS_BIOAUTH_CHANGED, expect.objectContaining({ enabled: false })]);
});

it.each([
  { why: 'an unknown card view', ask: (id: string) => preferences.updateCardView(id, 'list') },
  { why: 'a deletion by update', ask: (id: string) => preferences.update(id, { deletedAt: new Date() }) },
  { why: 'a record without preferences', ask: () => preferences.create({ colour: 'red' }) },
  {
    why: 'a view of no record',
    ask: () => preferences.updateCardView('none', 'small'),
    code: 'USER_SETTINGS_NOT_FOUND',
  },
])('refuses $why', async ({ ask, code = 'INVALID_USER_SETTINGS_DATA' }) => {
  const { id } = store({ scan: true });
  await expect(ask(id)).rejects.toMatchObject({ name: 'UserSettingsError', code });
  expect(stored()).toMatchObject({ card: null, deletedAt: null, modifiedAt: null });
  expect(events).toEqual([]);
});
