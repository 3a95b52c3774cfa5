import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { settled } from '@/core/testing/until';
import { getValue } from '@/core/util/objects';
import { CardMasterModel } from '@/data/records/cards/cardMaster';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { resolveBrandKey } from './brandKey';
import { type ContextDetectionService, clearAffinitySeedFlag, createContextDetectionService } from './contextDetection';
import { ContextDomainService } from './domainRules';

const DAY = 86_400_000;
const times = { createdAt: new Date(0), modifiedAt: new Date(0) };

let database: Database;
let service: ContextDetectionService;
let changes: string[];
let loadDiscover: () => void;
let discoverLoaded: Promise<void>;

const addMaster = (id: string, category: string[], key?: string) =>
  database.write(() => CardMasterModel.create(database, { id, tags: { category }, ...(key && { brand: { key } }) }));
const addCards = (masterId: string, count = 1, more: object = {}) =>
  database.write(() => {
    for (let index = 0; index < count; index += 1) {
      database.create('Card', { ...times, id: `${masterId}-${index}`, personId: 'p', masterId, ...more });
    }
  });
const cardCreated = (masterId: string) => globalEventEmitter.emit(Events.CARD_CREATED, { personId: 'p', masterId });
const cardsRestored = () => globalEventEmitter.emit(Events.PARTY_CARD_RESTORATION_COMPLETED, { personId: '' });

async function contexts() {
  const found = await service.getPersonContexts('p');
  return Object.fromEntries(found.map((context) => [context.contextType, context]));
}

async function start(): Promise<void> {
  service = createContextDetectionService();
  await service.initialize();
  await settled();
}

const follow = (change: unknown) => changes.push(`${getValue(change, 'contextType')} ${getValue(change, 'action')}`);

beforeEach(async () => {
  database = await openTestDatabase();
  clearAffinitySeedFlag();
  changes = [];
  discoverLoaded = Promise.resolve();
  globalEventEmitter.on(Events.PERSON_UPDATED, follow);
  setPartyServices({
    personService: { getPersonId: () => 'p' },
    settingsService: {
      ensureDiscover: () => discoverLoaded,
      getDiscover: () => [{ key: 'dining', tags: ['food', 'snacks'] }],
    },
  } as unknown as PartyServices);
});
afterEach(async () => {
  await service.dispose();
  globalEventEmitter.off(Events.PERSON_UPDATED, follow);
  clearPartyServices();
});

describe('the first count of the cards', () => {
  it('scores each card master once, however many cards there are of it', async () => {
    addMaster('m', ['Food', 'SNACKS'], ' acme ');
    addCards('m', 3);
    await start();
    const { category, brand } = await contexts();
    expect(category?.contextData).toMatchObject({ affinityScores: { dining: 2 }, preferences: [], frequency: 1 });
    expect(brand?.contextData).toMatchObject({
      brandAffinities: { acme: 2 },
      brandInteractions: { acme: 1 },
      brandPreferences: ['acme'],
    });
    for (const context of [category, brand]) {
      expect(context?.priority).toBe(5);
      expect(Math.round(((context?.expiresAt?.getTime() ?? 0) - Date.now()) / DAY)).toBe(90);
    }
    expect(changes).toEqual(['category context_created', 'brand context_created']);
  });

  it('happens once a sign-in, and adds to what the server has sent', async () => {
    addMaster('m', ['food'], 'acme');
    addCards('m');
    await start();
    cardsRestored();
    await settled();
    expect(changes).toHaveLength(2);
    clearAffinitySeedFlag();
    cardsRestored();
    await settled();
    expect((await contexts()).category?.contextData).toMatchObject({ affinityScores: { dining: 4 }, frequency: 2 });
    expect(changes.slice(2)).toEqual(['category context_updated', 'brand context_updated']);
  });

  it('is made by one run, though several are asked for while the settings load', async () => {
    discoverLoaded = new Promise((resolve) => {
      loadDiscover = resolve;
    });
    addMaster('m', ['food']);
    addCards('m');
    await start();
    cardsRestored();
    cardsRestored();
    loadDiscover();
    await settled();
    expect((await contexts()).category?.contextData).toMatchObject({ affinityScores: { dining: 2 } });
  });

  it('waits for card masters that are still on their way', async () => {
    addCards('m');
    await start();
    expect(changes).toEqual([]);
    addMaster('m', ['food']);
    cardsRestored();
    await settled();
    expect(changes).toEqual(['category context_created']);
  });

  it('is over when the cards say nothing, and ignores hidden and deleted ones', async () => {
    addMaster('hidden', ['food']);
    addMaster('deleted', ['food']);
    addCards('hidden', 1, { hiddenAt: new Date(0) });
    addCards('deleted', 1, { deletedAt: new Date(0) });
    await start();
    addMaster('dull', ['unknown']);
    addCards('dull');
    cardsRestored();
    await settled();
    addMaster('late', ['food']);
    addCards('late');
    cardsRestored();
    await settled();
    expect(changes).toEqual([]);
  });

  it('writes nothing after the person has signed out', async () => {
    discoverLoaded = new Promise((resolve) => {
      loadDiscover = resolve;
    });
    addMaster('m', ['food']);
    addCards('m');
    await start();
    await service.dispose();
    loadDiscover();
    await settled();
    expect(database.objects('PersonContext')).toHaveLength(0);
  });
});

describe('a new card', () => {
  beforeEach(start);

  it('raises its category and brand with every event, and keeps what else is known', async () => {
    addMaster('m', ['food'], 'acme');
    const contextData = { preferences: ['x'], affinityScores: {}, frequency: 7 };
    await service.createContext('p', { contextType: 'category', contextData, expiresAt: new Date(0) });
    cardCreated('m');
    cardCreated('m');
    const [category] = await service.getPersonContexts('p', { contextType: 'category', includeExpired: true });
    expect(category?.contextData).toMatchObject({ preferences: ['x'], affinityScores: { dining: 4 }, frequency: 9 });
    const { brand } = await contexts();
    expect(brand?.contextData).toMatchObject({ brandAffinities: { acme: 4 }, brandInteractions: { acme: 2 } });
  });

  it('of an unknown kind changes nothing', () => {
    addMaster('dull', ['unknown']);
    cardCreated('dull');
    cardCreated('missing');
    expect(changes).toEqual([]);
  });
});

describe('context records', () => {
  beforeEach(start);
  const general = { contextType: 'general', contextData: { interests: [] } };

  it('are changed field by field, and deleted for good', async () => {
    const { id } = await service.createContext('p', { ...general, priority: 8 });
    await service.updateContext(id, { contextData: { mood: 'good' }, isActive: false });
    expect(await service.getContext(id)).toMatchObject({
      contextData: { interests: [], mood: 'good' },
      isActive: false,
      priority: 8,
    });
    expect(await service.getPersonContexts('p', { isActive: true })).toEqual([]);
    expect(await service.getPersonContexts('p', { minPriority: 9 })).toEqual([]);
    await service.deleteContext(id);
    expect(await service.getContext(id)).toBeNull();
    expect(changes).toEqual(['general context_created', 'general context_updated', 'general context_deleted']);
  });

  it.each([
    { type: 'location', data: {}, message: 'Failed to create context', code: 'ANALYSIS_FAILED' },
    { type: 'mood', data: {}, message: 'Invalid context type: mood', code: 'INVALID_CONTEXT_TYPE' },
    {
      type: 'category',
      data: { preferences: [] },
      message: 'Context data validation failed: Category context must have affinityScores object',
      code: 'VALIDATION_FAILED',
    },
  ])('refuse $type with $data', async ({ type, data, message, code }) => {
    const created = service.createContext('p', { contextType: type, contextData: data });
    await expect(created).rejects.toMatchObject({ message, code });
  });

  it.each([
    { limit: 0, message: 'Invalid query options: Limit must be at least 1' },
    { limit: 1001, message: 'Invalid query options: Limit cannot exceed 1000 for performance reasons' },
    { offset: -1, message: 'Invalid query options: Offset cannot be negative' },
  ])('are not found with $message', async ({ message, ...options }) => {
    await expect(service.getPersonContexts('p', options)).rejects.toMatchObject({ message, code: 'VALIDATION_FAILED' });
  });

  it.each([
    { type: 'brand', data: null, errors: ['Context data must be a valid object'] },
    { type: 'brand', data: 'text', errors: ['Validation failed due to unexpected error'] },
    { type: 'social', data: 'text', errors: [] },
  ])('have their data checked: $type, $data', async ({ type, data, errors }) => {
    expect(await service.validateContextData(type, data)).toEqual({ isValid: !errors.length, errors, warnings: [] });
  });

  it.each([
    { count: 2, patterns: 0, recommendations: 0 },
    { count: 5, patterns: 1, recommendations: 0 },
    { count: 6, patterns: 1, recommendations: 1 },
  ])('make $patterns patterns and $recommendations recommendations out of $count', async ({ count, ...expected }) => {
    for (let index = 0; index < count; index += 1) await service.createContext('p', general);
    const analysis = await service.analyzeUserBehavior('p');
    expect(analysis.patterns).toHaveLength(expected.patterns);
    expect(analysis.recommendations).toHaveLength(expected.recommendations);
    const [insight] = await service.generateContextInsights('p');
    if (expected.patterns) expect(insight).toMatchObject({ insightType: 'behavioral', confidence: count / 10 });
  });
});

it('works only between its start and its end', async () => {
  service = createContextDetectionService();
  await expect(service.getContext('c')).rejects.toThrow('is not initialized');
  await service.initialize();
  await service.dispose();
  await expect(service.getContext('c')).rejects.toThrow('has been disposed');
});

it.each([
  { days: 60, expired: false },
  { days: 61, expired: true },
])('lets a brand context of $days days expire: $expired', ({ days, expired }) => {
  expect(ContextDomainService.shouldExpireContext(new Date(Date.now() - days * DAY), 'brand')).toBe(expired);
});

it.each([{ key: '  ' }, {}, null])('knows no brand by %j', (brand) => {
  expect(resolveBrandKey(brand)).toBeUndefined();
});
