import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { cacheStorage } from '@/core/storage/stores';
import { until } from '@/core/testing/until';
import { delay } from '@/core/util/timing';
import { setRealmInstance } from '@/data/database/handle';
import { deleteSyncCursors } from '@/data/database/syncCursors';
import type { BaseModel } from '@/data/records/base/baseModel';
import type { Row } from '@/data/records/base/rows';
import { type Card, CardModel } from '@/data/records/cards/card';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import type { BackendOptions } from '../../../../tools/backend/server';
import type { World } from '../../../../tools/backend/world/world';
import { getSyncEngine, resetSyncEngine } from '../models/models';
import type { SyncEngine, SyncResult } from './engine';
import { RowWriter } from './rows';

const MIA = 'aaaaaaaaaaaaaaaaaaaaaaaa';
const MASTER = 'bbbbbbbbbbbbbbbbbbbbbbbb';
const CARD = 'cccccccccccccccccccccccc';

const card = (fields: Row = {}) => ({
  owner: MIA,
  row: { id: CARD, _model: 'card', personId: MIA, masterId: MASTER, displayName: 'Mia', number: '1', ...fields },
});
const WORLD: World = [
  { owner: MIA, row: { id: 'account', _model: 'account', personId: MIA } },
  { owner: MIA, row: { id: MIA, _model: 'person', givenName: 'Mia', phoneList: [] } },
  { owner: null, row: { id: MASTER, _model: 'cardmaster', name: 'Cups', widgets: [{ kind: 'bag', key: 'bag' }] } },
  card(),
];

let remote: TestRemote;
let engine: SyncEngine;
let completed: string[];

async function start(world: World = WORLD, handlers?: BackendOptions['handlers']): Promise<void> {
  remote = await startTestRemote({ world, handlers });
  await remote.signIn(MIA);
  engine = getSyncEngine();
  completed = [];
  const stop = globalEventEmitter.on(Events.SYNC_MODEL_COMPLETED, ({ models, success }) =>
    completed.push(`${models} ${success}`),
  );
  ends.push(stop);
}

const ends: Array<() => void> = [];
afterEach(() => {
  for (const end of ends.splice(0)) end();
  resetSyncEngine();
  jest.restoreAllMocks();
});

const stored = (type = 'Card', id = CARD) => remote.database.objectForPrimaryKey<Card>(type, id);
const onServer = (model = 'card', id = CARD) => remote.backend.records.find(model, id)?.row;
const lastRequest = (call: string) => remote.backend.received(call).at(-1)?.fields;

function edit(changes: Row, model: typeof BaseModel = CardModel, id = CARD): void {
  const { database } = remote;
  database.write(() => {
    const record = database.objectForPrimaryKey(model.className, id);
    if (record) model.update(database, record, changes);
  });
}

/** Marks it deleted as repositories do. */
function deleteCard(): void {
  const now = new Date();
  const marked = { id: CARD, deletedAt: now, modifiedAt: now, _delta: ['__deleted__'] };
  remote.database.write(() => remote.database.create('Card', marked, 'modified'));
}

/** Runs `work` when the server has answered and the engine has not heard of it yet. */
function whileAnswerTravels(call: 'sync' | 'fetch', work: () => unknown): void {
  const transport = engine.getTransport();
  const send: (request: never) => Promise<unknown> = transport[call].bind(transport);
  jest.spyOn(transport, call).mockImplementationOnce((async (request: never) => {
    const reply = await send(request);
    await work();
    return reply;
  }) as never);
}

describe('a run', () => {
  it('asks for everything once, and then for what has changed', async () => {
    await start();
    expect(await engine.sync('Card')).toMatchObject({ success: true, itemCount: 1 });
    expect(lastRequest('Sync.sync.card')).toMatchObject({ syncUntil: 0, objectsUp: [], limit: 100, background: false });
    expect(stored()).toMatchObject({ displayName: 'Mia', _delta: [] });

    remote.backend.records.put({ id: CARD, _model: 'card', displayName: 'Mia H.' }, MIA);
    expect(await engine.sync('Card')).toMatchObject({ itemCount: 1 });
    expect(stored()?.displayName).toBe('Mia H.');
    expect(await engine.sync('Card', { background: true })).toMatchObject({ itemCount: 0 });
    expect(lastRequest('Sync.sync.card')).toMatchObject({ background: true });
    expect(completed).toEqual(['Card true', 'Card true', 'Card true']);
  });

  it('hears of what was deleted after a first run that was cut short', async () => {
    await start();
    // The process dies with the rows stored and the cursor still where it was.
    whileAnswerTravels('sync', () => engine.resetCursor('Card'));
    await engine.sync('Card');
    expect(stored()?.deletedAt).toBeNull();
    remote.backend.records.remove('card', CARD);
    await engine.sync('Card');
    expect(stored()?.deletedAt).toEqual(expect.any(Date));
  });

  it('carries an edit up, once, and leaves the rest to the server', async () => {
    await start();
    await engine.sync('Card');
    edit({ displayName: 'M.', formData: { cardName: 'Mine' } });
    remote.backend.records.put({ id: CARD, _model: 'card', number: '2' }, MIA);
    await engine.sync('Card');
    expect(onServer()).toMatchObject({ displayName: 'M.', formData: { cardName: 'Mine' }, number: '2' });
    expect(stored()).toMatchObject({ displayName: 'M.', number: '2', _delta: [] });
    await engine.sync('Card');
    expect(lastRequest('Sync.sync.card')).toMatchObject({ objectsUp: [] });
  });

  it.each([
    { what: 'the same field', change: () => edit({ displayName: 'second' }), kept: { displayName: 'second' } },
    { what: 'another field', change: () => edit({ number: '7' }), kept: { displayName: 'first', number: '7' } },
    { what: 'a deletion', change: deleteCard, kept: { deletedAt: expect.anything() } },
  ])('loses nothing that is changed while the server answers: $what', async ({ change, kept }) => {
    await start();
    await engine.sync('Card');
    edit({ displayName: 'first' });
    whileAnswerTravels('sync', change);
    await engine.sync('Card');
    expect(stored()).toMatchObject(kept);
    await engine.sync('Card');
    expect(onServer()).toMatchObject(kept);
    expect(stored()).toMatchObject({ ...kept, _delta: [] });
  });

  it('keeps what each of two phones has answered on one card, whichever comes first', async () => {
    const answers = { email: 'old', phone: 'old', note: 'old' };
    await start([...WORLD.slice(0, 3), card({ formData: answers })]);
    const phones = [remote.database, await openTestDatabase()];
    const use = (phone: number) => {
      resetSyncEngine();
      deleteSyncCursors();
      setRealmInstance(phones[phone] ?? remote.database);
      remote.database = phones[phone] ?? remote.database;
      engine = getSyncEngine();
    };
    const answer = (changes: Row) => edit({ formData: { ...(stored()?.formData as Row), ...changes } });
    for (const phone of [0, 1]) {
      use(phone);
      await engine.sync('Card');
    }
    answer({ phone: 'new' });
    use(0);
    answer({ email: 'new' });
    await engine.sync('Card');
    answer({ note: undefined });
    use(1);
    whileAnswerTravels('sync', () => answer({ phone: 'newer' }));
    await engine.sync('Card');
    expect(stored()).toMatchObject({ formData: { email: 'new', phone: 'newer', note: 'old' } });
    await engine.sync('Card');
    use(0);
    await engine.sync('Card');
    for (const record of [stored(), onServer()]) expect(record?.formData).toEqual({ email: 'new', phone: 'newer' });
    expect(stored()?._delta).toEqual([]);
  });

  it('that meets another of its model is refused, and made when that has ended', async () => {
    await start();
    const first = engine.sync('Card');
    expect(await engine.sync('Card')).toMatchObject({ success: false, bounceCode: 102 });
    await first;
    await new Promise((resolve) => globalEventEmitter.once(Events.SYNC_MODEL_COMPLETED, resolve));
    expect(completed).toEqual(['Card true', 'Card true']);
  });

  it('fails at once without a network', async () => {
    await start();
    await NetworkMonitor.initialize();
    ends.push(() => NetworkMonitor.cleanup());
    standIns.goOffline();
    const failure = { success: false, appError: { code: 'network_offline', message: 'Network unavailable' } };
    expect(await engine.sync('Card')).toMatchObject(failure);
    expect(await engine.fetch('Card', [CARD])).toMatchObject(failure);
    expect(completed).toEqual(['Card false']);
    expect(remote.backend.received('Sync.sync.card')).toEqual([]);
  });

  it('that cannot store what came is made again', async () => {
    await start();
    const write = jest.spyOn(remote.database, 'write').mockImplementation(() => {
      throw new Error('database or disk is full');
    });
    expect(await engine.sync('Card')).toMatchObject({
      success: false,
      appError: { code: 'repository_operation_failed' },
    });
    write.mockRestore();
    expect(await engine.sync('Card')).toMatchObject({ success: true, itemCount: 1 });
    expect(completed).toEqual(['Card false', 'Card true']);
  });

  it('sends an edit by itself when a dead network has come back to life', async () => {
    await start();
    await engine.sync('Card');
    edit({ displayName: 'M.' });
    const { setTimeout } = globalThis;
    const waits: number[] = [];
    jest.spyOn(globalThis, 'setTimeout').mockImplementation(((work: () => void, ms = 0) => {
      waits.push(ms);
      // The time limits of requests stay.
      return setTimeout(work, ms > 10_000 && ms < 60_000 ? ms : 0);
    }) as typeof setTimeout);
    remote.backend.faults.add({ call: 'Sync.sync', fault: { kind: 'drop', when: 'before' } });
    expect(await engine.sync('Card')).toMatchObject({ success: false });
    remote.backend.faults.clear();
    await until(() => onServer()?.displayName === 'M.');
    expect(waits).toContain(60_000);
  });

  it('asks anew at once for a person who does, while a server that was silent still owes an answer', async () => {
    await start();
    remote.backend.faults.add({ call: 'Sync.sync', fault: { kind: 'silence' } });
    const run = engine.sync('Card');
    await until(() => remote.backend.received('Sync.sync.card').length > 0);
    remote.backend.faults.clear();
    engine.askAfresh('Card');
    expect(await run).toMatchObject({ success: true, itemCount: 1 });
    expect(completed).toEqual(['Card true']);
  });

  it('leaves the cursor behind rows that the end of the app would take away', async () => {
    await start();
    jest.spyOn(remote.database, 'saved').mockRejectedValueOnce(new Error('QuotaExceededError'));
    expect(await engine.sync('Card')).toMatchObject({ success: false });
    expect(await engine.sync('Card')).toMatchObject({ success: true, itemCount: 1 });
  });

  it('fails for a model that nobody knows', async () => {
    await start();
    await expect(engine.sync('Cup')).rejects.toThrow('Unknown model: Cup');
    await expect(engine.fetch('toString', [])).rejects.toThrow('Unknown model: toString');
  });
});

describe('a long backlog', () => {
  const merchants = (count: number): World =>
    Array.from({ length: count }, (_, index) => ({
      owner: null,
      row: { id: `merchant-${index}`, _model: 'merchant', name: `Brand ${index}` },
    }));

  it('arrives in pages, eleven at most in a row, and the rest without anybody asking', async () => {
    await start([...WORLD, ...merchants(1150)]);
    expect(await engine.sync('Merchant')).toMatchObject({ success: true, itemCount: 1100 });
    expect(completed).toEqual(['Merchant true']);
    await until(() => completed.length === 2);
    expect(remote.database.objects('Merchant')).toHaveLength(1150);
    // Also when it is fetched again from its beginning.
    engine.resetCursor('Merchant');
    await engine.sync('Merchant');
    await until(() => completed.length === 4);
  });

  it('that never gets any shorter is not asked for again and again', async () => {
    await start(WORLD, {
      'Sync.sync.merchant': () => ({ objects: [{ id: 'm', name: 'M' }], syncUntil: 5, partial: true }),
    });
    const timers = jest.spyOn(globalThis, 'setTimeout');
    await engine.sync('Merchant');
    await until(() => completed.length === 2);
    expect(timers.mock.calls.filter(([, ms]) => ms === 1000)).toHaveLength(1);
  });

  it.each([1, 5])('misses nothing when the answer ends too soon: of %i', async (count) => {
    await start([...WORLD, ...merchants(count)]);
    remote.backend.faults.add({ call: 'Sync.sync', times: 1, fault: { kind: 'fewRows' } });
    await engine.sync('Merchant');
    await engine.sync('Merchant');
    expect(remote.database.objects('Merchant')).toHaveLength(count);
  });

  it('ends with the session', async () => {
    await start([...WORLD, ...merchants(300)]);
    whileAnswerTravels('sync', () => setImmediate(() => engine.dispose()));
    await engine.sync('Merchant');
    expect(remote.backend.received('Sync.sync.merchant').length).toBeLessThan(3);
    expect(completed).toEqual([]);
  });
});

describe('after sign-out', () => {
  it.each([
    ['sync', 'Card'],
    ['sync', 'Place'],
    ['fetch', 'Card'],
  ] as const)('a late answer of %s for %s writes and tells nothing, with rows or without', async (call, model) => {
    await start();
    whileAnswerTravels(call, () => engine.dispose());
    const run = (): Promise<SyncResult> => (call === 'sync' ? engine.sync(model) : engine.fetch(model, [CARD]));
    expect(await run()).toEqual({ success: false, itemCount: 0, createdCount: 0, duration: 0 });
    expect(remote.database.objects('Card')).toHaveLength(0);
    expect(cacheStorage.getNumber(`sync-until-${model}`)).toBeUndefined();
    expect(completed).toEqual([]);
    expect(await run()).toMatchObject({ success: false });
    expect(remote.backend.received()).toHaveLength(1);
  });

  it('a failed upload is not made again for whoever comes next', async () => {
    await start();
    await engine.sync('Card');
    edit({ displayName: 'M.' });
    remote.backend.faults.add({ call: 'Sync.sync', fault: { kind: 'drop', when: 'before' } });
    const before = remote.backend.received().length;
    const run = engine.sync('Card');
    await until(() => remote.backend.received().length > before);
    const tries = remote.backend.received().length;
    resetSyncEngine();
    await run;
    expect(remote.backend.received()).toHaveLength(tries);
  });
});

it('sends what a model of its own wants sent, and leaves the rest for another time', async () => {
  await start([...WORLD, card({ id: MASTER })]);
  await engine.sync('Card');
  for (const id of [CARD, MASTER]) edit({ displayName: 'M.' }, CardModel, id);
  resetSyncEngine();
  engine = getSyncEngine(remote.database, {
    Card: {
      modelName: 'Card',
      repository: { findPendingSync: async () => [...remote.database.objects('Card').filtered('_delta.@count > 0')] },
      beforeSync: (changes) => changes.filter(({ id }) => id === CARD),
    },
  });
  expect(getSyncEngine(remote.database, {})).toBe(engine);
  await engine.sync('Card');
  expect(lastRequest('Sync.sync.card')).toMatchObject({ objectsUp: [{ id: CARD }] });
  expect([stored()?._delta, stored('Card', MASTER)?._delta]).toEqual([[], ['displayName']]);
});

it('tells what waits for its upload, and forgets it when told to, as if nothing had been sent', async () => {
  await start();
  await engine.sync('Card');
  const lastSyncedAt = new Date(0);
  edit({ displayName: 'M.', lastSyncedAt });
  const status = await engine.getSyncStatus();
  expect(status.Card).toEqual({ pendingChanges: 1, lastSync: engine.getLastSyncTimestamp('Card') });
  expect(status.CardMaster).toMatchObject({ pendingChanges: 0 });
  engine.clearDeltas('Card', [CARD, 'unknown']);
  expect(await engine.getChangeCount('Card')).toBe(0);
  expect(stored()).toMatchObject({ displayName: 'M.', lastSyncedAt });
});

describe('the cursor', () => {
  it('of models that ship with the app begins with the newest record of the seed', async () => {
    await start();
    const [seededAt, later] = [new Date('2025-03-01'), new Date('2025-06-01')];
    remote.database.write(() => {
      for (const [id, modifiedAt] of Object.entries({ old: new Date('2025-01-01'), new: seededAt, reply: later })) {
        remote.database.create('CardMaster', { id, createdAt: modifiedAt, modifiedAt });
      }
    });
    // A record that came with a reply says nothing of the others.
    expect(engine.getLastSyncTimestamp('CardMaster')).toBe(0);
    const seed = { model: 'CardMaster', sourceSha256: '', rowCount: 2, seededAt };
    remote.database.write(() => remote.database.create('SeedSourceHash', seed));
    expect(engine.getLastSyncTimestamp('CardMaster')).toBe(seededAt.getTime());
  });

  it('stays reset when a run was under way', async () => {
    await start();
    whileAnswerTravels('sync', () => engine.resetCursor('Card'));
    await engine.sync('Card');
    expect(engine.getLastSyncTimestamp('Card')).toBe(0);
  });
});

it('does not lose what it has brought to the late reply of another call', async () => {
  await start(WORLD, {
    'Cards.fetch': async () => {
      const late = { ...onServer() };
      remote.backend.records.put({ id: CARD, _model: 'card', displayName: 'newer' }, MIA);
      await engine.sync('Card');
      return { sync: [late, { ...late, id: 'new' }] };
    },
  });
  await engine.sync('Card');
  await remote.service.call('Cards', 'fetch', {});
  expect(stored()?.displayName).toBe('newer');
  expect(stored('Card', 'new')?.displayName).toBe('Mia');
});

describe('fetching by id', () => {
  it('does not put an older row in the place of what a synchronisation has brought meanwhile', async () => {
    await start();
    await engine.sync('Card');
    whileAnswerTravels('fetch', async () => {
      remote.backend.records.put({ id: CARD, _model: 'card', displayName: 'newer' }, MIA);
      await engine.sync('Card');
    });
    await engine.fetch('Card', [CARD]);
    expect(stored()?.displayName).toBe('newer');
  });

  it('ends when the records are there, also those that a synchronisation is still writing', async () => {
    await start();
    const { bulkUpdate } = RowWriter.prototype;
    const slowly = jest.spyOn(RowWriter.prototype, 'bulkUpdate').mockImplementation(async function (
      this: RowWriter,
      ...args
    ) {
      await delay(50);
      return bulkUpdate.apply(this, args);
    });
    whileAnswerTravels('fetch', async () => {
      void engine.sync('Card');
      await until(() => slowly.mock.calls.length);
    });
    await engine.fetch('Card', [CARD]);
    slowly.mockRestore();
    expect(stored()?.displayName).toBe('Mia');
  });

  it.each(['objects', 'sync'])('does not undo an unsent edit, with the rows in "%s"', async (name) => {
    await start(WORLD, { 'Sync.fetch': () => ({ [name]: [card({ number: '2' }).row] }) });
    await engine.sync('Card');
    edit({ displayName: 'M.' });
    await engine.fetch('Card', [CARD]);
    expect(stored()).toMatchObject({ displayName: 'M.', number: '2', _delta: ['displayName'] });
  });

  it('completes cards with their card masters, and keeps those of managed programmes fresh', async () => {
    await start();
    const put = (fields: Row) => remote.backend.records.put({ id: MASTER, _model: 'cardmaster', ...fields }, null);
    const masterName = () => remote.database.objectForPrimaryKey('CardMaster', MASTER)?.name;
    await engine.sync('Card');
    expect(masterName()).toBe('Cups');
    put({ name: 'Bowls' });
    await engine.fetch('Card', [CARD]);
    expect(masterName()).toBe('Cups');
    put({ features: { managed: true } });
    await engine.fetch('CardMaster', [MASTER]);
    put({ name: 'Plates' });
    await engine.fetch('Card', [CARD]);
    expect(masterName()).toBe('Plates');
  });
});
