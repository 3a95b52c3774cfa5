import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getCountry, setResidenceCountry } from '@/core/locale/locale';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import type { BaseModel } from '@/data/records/base/baseModel';
import type { Row } from '@/data/records/base/rows';
import { CardModel } from '@/data/records/cards/card';
import { WidgetDataModel } from '@/data/records/cards/widgetData';
import { MessageModel } from '@/data/records/message';
import { PersonModel } from '@/data/records/person/person';
import { type PersonContext, PersonContextModel } from '@/data/records/person/personInsights';
import { UserSettingsModel } from '@/data/records/person/userSettings';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { createAppEventRepositoryService } from '@/settings/events/appEventRepository';
import { createPersonRepositoryService } from '@/settings/person/personRepository';
import type { World } from '../../../../tools/backend/world/world';
import { nextSyncTick } from '../engine/pacing';
import { type AppletLibrary, setAppletLibrary } from './applets';
import { ModelSyncConfigurationService, validateModelConfigurations } from './configurations';
import {
  getBackgroundSyncModels,
  getModelsByPriority,
  getSyncEngine,
  MODEL_SYNC_CONFIGS,
  resetSyncEngine,
} from './models';

const MIA = 'aaaaaaaaaaaaaaaaaaaaaaaa';
const WORLD: World = [
  { owner: MIA, row: { id: 'account', _model: 'account', personId: MIA } },
  {
    owner: MIA,
    row: { id: MIA, _model: 'person', givenName: 'Mia', phoneList: [{ fullNumber: '4915112345678' }] },
  },
];

let remote: TestRemote;
beforeEach(async () => {
  remote = await startTestRemote({ world: WORLD });
  await remote.signIn(MIA);
});
afterEach(() => {
  clearPartyServices();
  setAppletLibrary(null);
  resetSyncEngine();
});

const sync = (model: string) => getSyncEngine().sync(model);
const sent = (call: string) => remote.backend.received(call).at(-1)?.fields ?? {};
const inSession = (services: object) => setPartyServices(services as PartyServices);
const create = (model: typeof BaseModel, row: Row) => remote.database.write(() => model.create(remote.database, row));

it('knows each model by the record type that holds it, and the order in which they matter', () => {
  const shared = Object.entries(MODEL_SYNC_CONFIGS).filter(([key, { modelName }]) => key !== modelName);
  expect(shared.map(([key, { modelName }]) => [key, modelName])).toEqual([['DiscoverMessage', 'Message']]);
  const urgent = ['Person', 'Settings', 'UserSettings', 'Card', 'CardMaster', 'Action'];
  expect(getModelsByPriority(2).map(({ modelType }) => modelType)).toEqual(urgent);
  expect(getModelsByPriority()).toHaveLength(15);
  expect(getBackgroundSyncModels()).toHaveLength(10);
});

it('has a whole table of models, and tells what another lacks', () => {
  const service = new ModelSyncConfigurationService();
  expect(service.validateConfigurations()).toEqual({ valid: true, errors: [] });
  const { Card, DiscoverMessage } = service.getAllConfigs();
  expect([Card?.modelClass, DiscoverMessage?.modelClass]).toEqual([CardModel, MessageModel]);
  expect(validateModelConfigurations({ Card: { modelName: 'Bard', modelClass: CardModel }, Offer: {} }).errors).toEqual(
    ['Card: modelName mismatch (expected Card, got Bard)', 'Offer: missing modelName', 'Offer: missing modelClass'],
  );
});

describe('on its way up', () => {
  it.each([
    {
      model: CardModel,
      row: { masterId: 'm', personId: MIA, formData: { a: 1 }, welcomeOffer: { name: 'Cake' } },
      wire: { formData: { a: 1 } },
      without: 'welcomeOffer',
    },
    {
      model: UserSettingsModel,
      row: { reminders: { card: { days: 3 } }, tax: { id: 't' } },
      wire: { reminders: { card: { days: 3 } }, tax: { id: 't' } },
      without: '_tax',
    },
    {
      model: WidgetDataModel,
      row: { personId: MIA, cardId: 'c', key: 'bag', data: { items: [1] } },
      wire: { cardId: 'c', key: 'bag', data: { items: [1] } },
      without: 'id',
    },
  ])('a record has its objects as objects: $model.className', async ({ model, row, wire, without }) => {
    create(model, row);
    await sync(model.className);
    const { objectsUp } = sent(`Sync.sync.${model.className.toLowerCase()}`);
    expect(objectsUp).toMatchObject([wire]);
    expect(Object.keys([objectsUp].flat()[0] ?? {})).not.toContain(without);
  });

  it("a widget's document that was begun anew is not followed by the deletion of the old one", async () => {
    const bag = { personId: MIA, cardId: 'c', key: 'bag' };
    create(WidgetDataModel, { ...bag, data: { items: [1] }, _delta: ['data'] });
    create(WidgetDataModel, { ...bag, deletedAt: new Date(), _delta: ['__deleted__'] });
    await sync('WidgetData');
    expect(sent('Sync.sync.widgetdata').objectsUp).toMatchObject([{ data: { items: [1] } }]);
  });

  it('a person carries what was learnt, also when nothing else has changed, and once', async () => {
    await sync('Person');
    // The phone's time runs a little behind that of the server.
    const modifiedAt = new Date(Date.now() - 1000);
    create(PersonContextModel, { personId: MIA, contextType: 'brand', contextData: { cups: 3 }, modifiedAt });
    await sync('Person');
    const [person] = [sent('Sync.sync.person').objectsUp].flat();
    expect(person).toMatchObject({ id: MIA, contexts: [{ contextType: 'brand', contextData: { cups: 3 } }] });
    expect(person).not.toHaveProperty('phoneList');
    await sync('Person');
    expect(sent('Sync.sync.person').objectsUp).toEqual([]);
    expect(remote.database.objects('PersonContext')).toHaveLength(1);
  });

  it('an application event leaves the device, and later ones stay', async () => {
    inSession({ appEventRepository: createAppEventRepositoryService(globalEventEmitter) });
    remote.database.write(() => {
      for (let index = 0; index < 130; index++) {
        const now = new Date(index);
        remote.database.create('AppEvent', { object: 'card', action: 'opened', occurredAt: now, createdAt: now });
      }
    });
    await sync('AppEvent');
    expect(remote.database.objects('AppEvent')).toHaveLength(30);
    expect(remote.backend.records.all('appevent')).toHaveLength(100);
  });
});

describe('after the synchronisation', () => {
  const put = (row: Row & { id: string; _model: string }) => remote.backend.records.put(row, MIA);
  const contexts = () => remote.database.objects<PersonContext>('PersonContext').map((context) => context.toJSON());

  it('of a person, contexts with content replace the stored ones, and those without leave them', async () => {
    const modifiedAt = new Date(0);
    create(PersonContextModel, { personId: MIA, contextType: 'general', contextData: { old: 1 }, modifiedAt });
    put({ id: MIA, _model: 'person', categoryContexts: [{ id: 'x' }], contexts: [{ type: 'unheard of', data: {} }] });
    await sync('Person');
    expect(contexts()).toMatchObject([{ _contextData: '{"old":1}' }]);
    put({ id: MIA, _model: 'person', categoryContexts: [{ id: 'x', dining: 2 }] });
    await sync('Person');
    expect(contexts()).toMatchObject([{ contextType: 'category', priority: 1, isActive: true }]);
  });

  it('of a person, their phone tells where they live', async () => {
    await sync('Person');
    expect(getCountry()).toBe('DE');
    put({ id: MIA, _model: 'person', phoneList: [{ id: 'p', fullNumber: '+6591234567' }] });
    await sync('Person');
    expect(getCountry()).toBe('SG');
    setResidenceCountry(null);
  });

  it('of settings, their kinds are announced, also when there are none', async () => {
    const told: unknown[] = [];
    const stop = globalEventEmitter.on(Events.SETTINGS_SYNC_COMPLETED, (data) => told.push(data));
    remote.backend.records.put({ id: 's', _model: 'settings', kind: 'Payments', data: {} }, null);
    await sync('Settings');
    await sync('Settings');
    stop();
    expect(told).toEqual([
      { kinds: ['Payments'], count: 1 },
      { kinds: [], count: 0 },
    ]);
  });

  it('of card masters, the files of applets in use are fetched, and those of removed ones go', async () => {
    const body = { html: 'page.html', resources: [] };
    const widget = (key: string, applet?: unknown) => ({
      kind: 'applet',
      key,
      ...(applet !== undefined && { applet }),
    });
    const widgets = [
      widget('used', { key: 'a', version: '1', body }),
      widget('unused', { key: 'b', body }),
      widget('removed', null),
      widget('broken', { key: 'c', body: {} }),
      widget('built-in'),
      { kind: 'bag', key: 'bag' },
    ];
    remote.backend.records.put({ id: 'm', _model: 'cardmaster', widgets }, null);
    const fetched = new Promise((resolve) => {
      const library: AppletLibrary = {
        mergeWidgetTemplate: (_key, merged) => merged,
        isActive: (key) => key === 'm/a',
        recomputeActive: async () => undefined,
        fetchResources: async (entries) => resolve(entries),
      };
      setAppletLibrary(library);
    });
    await sync('CardMaster');
    expect(await fetched).toMatchObject([
      { key: 'used', applet: { key: 'm/a', version: '1', body } },
      { key: 'removed', applet: null },
      { key: 'broken', applet: null },
    ]);
  });

  it('of the Discover feed, pages that have changed are fetched at once', async () => {
    const fetched: unknown[] = [];
    inSession({
      messageRepository: { findByIds: async (ids: readonly string[]) => ids },
      messageResourceService: { fetchResources: async (messages: unknown) => fetched.push(messages) },
    });
    const when = { rsrcUpdated: '2025-01-01T00:00:00Z' };
    put({ id: 'letter', _model: 'message', templateId: 't', when });
    put({ id: 'story', _model: 'message', templateId: 't', kind: 'discover', when });
    put({ id: 'same', _model: 'message', templateId: 't', kind: 'discover' });
    await sync('Message');
    await sync('DiscoverMessage');
    await nextSyncTick();
    await nextSyncTick();
    expect(fetched).toEqual([['story']]);
  });
});

it('replaces the Discover feed by the one of other countries when all of it is here', async () => {
  const put = (id: string, deletedAt?: string) =>
    remote.backend.records.put({ id, _model: 'message', templateId: 't', kind: 'discover', deletedAt }, null);
  const feed = () => remote.database.objects('Message').map((message) => message.toJSON().id);
  create(MessageModel, { id: 'letter', templateId: 't', kind: 'message' });
  create(MessageModel, { id: 'there', templateId: 't', kind: 'discover' });
  put('here');
  getSyncEngine().setLastSyncTimestamp('DiscoverMessage', 1);
  await sync('DiscoverMessage');
  expect(feed()).toEqual(['letter', 'there', 'here']);
  getSyncEngine().resetCursor('DiscoverMessage');
  await sync('DiscoverMessage');
  expect(feed()).toEqual(['letter', 'here']);
});

it('lets the server choose the Discover feed by what it knows of the person', async () => {
  await sync('DiscoverMessage');
  expect(sent('Sync.sync.discovermessage')).not.toHaveProperty('signals');

  create(PersonModel, { id: MIA, _delta: [] });
  create(PersonContextModel, { personId: MIA, contextType: 'brand', contextData: { cups: 3 } });
  inSession({
    personRepository: createPersonRepositoryService(globalEventEmitter),
    locationService: { getCurrentPosition: async () => ({ lat: 1, lng: 2, accuracy: 5 }) },
  });
  await sync('DiscoverMessage');
  expect(sent('Sync.sync.discovermessage')).toMatchObject({
    contexts: { personId: MIA, contexts: [{ type: 'brand', data: { cups: 3 } }] },
    signals: { location: { lat: 1, lng: 2 }, timestamp: expect.any(Number) },
  });
});
