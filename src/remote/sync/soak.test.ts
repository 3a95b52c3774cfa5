/**
 * A phone in real life, at random: two people in turn edit, lose the network, see the app killed
 * and sign out, while the server changes the same records. In the end device and server agree,
 * every edit has arrived, and nobody finds anything of the other.
 *
 * A seed tells the same story again as far as the timing of the replies lets it. For a longer
 * look: `ORVIK_SOAK_SEEDS=200 npx jest src/remote/sync/soak`, from `ORVIK_SOAK_FIRST=<seed>` on.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { cacheStorage } from '@/core/storage/stores';
import { generateId } from '@/core/util/ids';
import { CURRENT_SCHEMA_VERSION } from '@/data/database/databaseFile';
import { setRealmInstance } from '@/data/database/handle';
import { getModelClass } from '@/data/database/models';
import { allSchemas } from '@/data/database/schemas';
import { deleteSyncCursors, syncCursorKey } from '@/data/database/syncCursors';
import { DELETED_MARKER, type Row } from '@/data/records/base/rows';
import { serializeForSync } from '@/data/records/base/stringified';
import { SettingsModel } from '@/data/records/device/settings';
import { createWidgetDataRepositoryService } from '@/data/repositories/widgetData';
import { databaseFiles, openDatabase } from '@/platform/database';
import { standIns } from '@/platform/standIns';
import { createSettingsService } from '@/settings/service/settingsService';
import type { Fault } from '../../../tools/backend/http/faults';
import type { Row as ServerRow } from '../../../tools/backend/records';
import { type Backend, startBackend } from '../../../tools/backend/server';
import type { World } from '../../../tools/backend/world/world';
import { NetworkMonitor } from '../network/networkMonitor';
import { createRemoteService, setRemoteService } from '../service';
import { getSyncEngine, getSyncOrchestrator, resetSyncEngine, resetSyncOrchestrator } from './models/models';

const STEPS = 500;
const FIRST_SEED = Number(process.env.ORVIK_SOAK_FIRST ?? 1);
const SEEDS = Number(process.env.ORVIK_SOAK_SEEDS ?? 3);

const FILE = 'soak.db';
const PEOPLE = ['a'.repeat(24), 'b'.repeat(24)] as const;
const MASTERS = ['1', '2', '3'].map((digit) => digit.repeat(24));
const WIDGETS = ['bag', 'game'];

/** The fields that change here: of each type a text, and an object where it has one. */
const FIELDS: Readonly<Record<string, readonly string[]>> = {
  Card: ['displayName', 'formData'],
  Person: ['givenName', 'preference'],
  UserSettings: ['tax', 'social'],
  Place: ['name', 'pickup'],
  WidgetData: ['value', 'data'],
  CardMaster: ['name', 'details'],
};
const EDITED = ['Card', 'Person', 'UserSettings', 'Place', 'WidgetData'];
/** The server knows them by what they are for, whatever their ids. */
const ONE_OF_EACH = ['UserSettings', 'WidgetData'];
const OBJECTS = new Set(['formData', 'preference', 'tax', 'social', 'pickup', 'data', 'details']);
const SYNCED = Object.keys(FIELDS);
/** Belong to nobody and stay on the device. */
const SHARED = new Set(['CardMaster', 'Widget', 'Merchant', 'Settings']);

/** Numbers from 0 to 1 that a seed repeats. */
function randomOf(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

const world = (): World => [
  ...MASTERS.map((id, index) => ({
    owner: null,
    row: { id, _model: 'cardmaster', name: id, features: { managed: index === 0 } },
  })),
  ...PEOPLE.flatMap((personId, index) => [
    { owner: personId, row: { id: `account-${index}`, _model: 'account', personId } },
    { owner: personId, row: { id: personId, _model: 'person', givenName: 'new' } },
    ...MASTERS.map((masterId) => ({
      owner: personId,
      row: { id: personId.slice(1) + masterId.slice(0, 1), _model: 'card', personId, masterId },
    })),
  ]),
];

/** The same record by the same name here and there: some have another id on the server until it has answered. */
const nameOf = (type: string, { id, cardId, key }: Row): string => {
  if (type === 'UserSettings') return type;
  return type === 'WidgetData' ? `${type} ${cardId} ${key}` : `${type} ${id}`;
};

const nextTurn = () => new Promise((resolve) => setImmediate(resolve));

/** What one process of the app holds. */
async function openApp(url: string) {
  const database = await openDatabase({ path: FILE, schemaVersion: CURRENT_SCHEMA_VERSION, schema: allSchemas });
  setRealmInstance(database);
  const host = { kind: 'APIs', data: { host: { orvik: url, orvikFallbacks: [] } } };
  if (database.objects('Settings').length === 0) database.write(() => SettingsModel.create(database, host));
  const settings = createSettingsService(globalEventEmitter);
  await settings.init();
  const service = await createRemoteService(settings);
  setRemoteService(service);
  await service.initializeToken();
  return {
    database,
    service,
    engine: getSyncEngine(),
    widgets: createWidgetDataRepositoryService(globalEventEmitter),
    kill: (): void => {
      endSession();
      service.dispose();
      settings.dispose();
      database.close();
    },
  };
}

function endSession(): void {
  resetSyncOrchestrator();
  resetSyncEngine();
}

class Story {
  private readonly random: () => number;
  /** The value that the person gave each field last; null stands for the deletion of a record. */
  private readonly edits = new Map<string, string | null>();
  private readonly arrived = new Set<string>();
  private readonly running: Promise<unknown>[] = [];
  private values = 0;
  private personId: string = PEOPLE[0];

  private constructor(
    seed: number,
    private readonly backend: Backend,
    private app: Awaited<ReturnType<typeof openApp>>,
  ) {
    this.random = randomOf(seed);
    const put = backend.records.put.bind(backend.records);
    backend.records.put = (row, ...rest) => {
      for (const [value] of JSON.stringify(row).matchAll(/edit-\d+/g)) this.arrived.add(value);
      return put(row, ...rest);
    };
  }

  static async begin(seed: number): Promise<Story> {
    const backend = await startBackend({ world: world() });
    const story = new Story(seed, backend, await openApp(backend.url));
    await story.signIn();
    return story;
  }

  async end(): Promise<void> {
    this.app.kill();
    await Promise.all(this.running);
    await this.backend.close();
    await databaseFiles.delete(FILE);
  }

  async run(): Promise<void> {
    const steps: ReadonlyArray<readonly [weight: number, step: () => unknown]> = [
      [30, () => this.edit()],
      [5, () => this.create()],
      [4, () => this.delete()],
      [20, () => this.changeOnServer()],
      [20, () => this.start(this.app.engine.sync(this.pick(SYNCED)))],
      [3, () => this.start(getSyncOrchestrator().syncAll())],
      [
        4,
        () =>
          this.start(
            this.app.engine.fetch(
              'Card',
              this.live('Card').map(({ id }) => String(id)),
            ),
          ),
      ],
      [6, () => this.loseConnections()],
      [2, () => standIns.goOffline()],
      [8, () => this.restoreNetwork()],
      [3, () => this.restart()],
      [1, () => this.changePerson()],
      [5, () => Promise.all(this.running)],
    ];
    const deck = steps.flatMap(([weight, step]) => Array.from({ length: weight }, () => step));
    for (let count = 0; count < STEPS; count++) {
      await this.pick(deck)();
      await this.passTurns();
    }
  }

  /** Exchanges until neither side has anything left. */
  async settle(): Promise<void> {
    this.restoreNetwork();
    await this.restart();
    await this.syncAll(SYNCED);
    for (const row of ONE_OF_EACH.flatMap((type) => this.liveOnServer(type))) this.beginAnewOnServer(row);
    for (let moved = 1; moved > 0; ) moved = await this.syncAll(SYNCED);
  }

  /** What the person did and the server does not know. */
  lostEdits(): string[] {
    return [...this.edits].flatMap(([place, value]) =>
      (value === null ? this.isDeletedOnServer(place) : this.arrived.has(value))
        ? []
        : `${place}: ${value ?? 'deleted'}`,
    );
  }

  /** What the person sees on the device, or would see from the server alone. */
  view(where: 'device' | 'server'): string[] {
    const rowsOf = (type: string): readonly Row[] => (where === 'device' ? this.live(type) : this.liveOnServer(type));
    const describe = (type: string, row: Row): string =>
      `${nameOf(type, row)} ${JSON.stringify((FIELDS[type] ?? []).map((field) => row[field] || null))}`;
    return SYNCED.flatMap((type) => rowsOf(type).map((row) => describe(type, row))).sort();
  }

  /** Records and cursors that do not belong to who is signed in. */
  foreign(): unknown[] {
    const { database } = this.app;
    const types = database.schema.filter(({ embedded, name }) => !embedded && !SHARED.has(name));
    return types.flatMap(({ name }) =>
      database
        .objects<{ personId?: string }>(name)
        .filter((record) => {
          const owner = name === 'Person' ? record.toJSON().id : record.toJSON().personId;
          return owner !== undefined && owner !== this.personId;
        })
        .map((record) => record.toJSON()),
    );
  }

  private pick<T>(items: readonly T[]): T {
    const item = items[Math.floor(this.random() * items.length)];
    if (item === undefined) throw new Error('Nothing to pick from');
    return item;
  }

  /** Replies arrive between the steps, at any point of what they answer. */
  private async passTurns(): Promise<void> {
    for (let turns = Math.floor(this.random() * 4); turns > 0; turns--) await nextTurn();
  }

  private start(work: Promise<unknown>): void {
    this.running.push(work.catch(() => undefined));
  }

  private live(type: string): Row[] {
    const fields = getModelClass(type)?.stringifyObjects ?? [];
    const records = this.app.database.objects(type).filtered('deletedAt == null');
    return records.map((record) => serializeForSync(record, fields));
  }

  private liveOnServer(type: string): ServerRow[] {
    const owner = SHARED.has(type) ? null : this.personId;
    const rows = this.backend.records.all(type.toLowerCase()).filter((stored) => stored.owner === owner);
    return rows.map(({ row }) => row).filter(({ deletedAt }) => !deletedAt);
  }

  /** A field's next value, which nobody has given before. */
  private valueOf(field: string, who: 'edit' | 'server'): unknown {
    const value = `${who}-${++this.values}`;
    return OBJECTS.has(field) ? { note: value } : value;
  }

  private note(type: string, record: Row, fields: Row): void {
    const name = nameOf(type, record);
    this.edits.delete(`${name} deleted`);
    for (const [field, value] of Object.entries(fields)) {
      const [text] = JSON.stringify(value).match(/edit-\d+/) ?? [];
      if (text) this.edits.set(`${name} ${field}`, text);
    }
  }

  private async edit(): Promise<void> {
    const type = this.pick(EDITED);
    const field = this.pick(FIELDS[type] ?? []);
    const change = { [field]: this.valueOf(field, 'edit') };
    if (type === 'WidgetData') return this.saveWidget(change);
    const records = this.live(type);
    if (records.length === 0) return;
    const record = this.pick(records);
    const { database } = this.app;
    database.write(() => {
      const stored = database.objectForPrimaryKey(type, String(record.id));
      if (stored) getModelClass(type)?.update(database, stored, change);
    });
    this.note(type, record, change);
  }

  private async saveWidget(change: Row): Promise<void> {
    const cards = this.live('Card');
    if (cards.length === 0) return;
    const place = { personId: this.personId, cardId: String(this.pick(cards).id), key: this.pick(WIDGETS) };
    await this.app.widgets.save({ ...place, ...change });
    this.note('WidgetData', place, change);
  }

  private create(): void {
    const { database, personId } = { ...this.app, personId: this.personId };
    const made: Readonly<Record<string, Row>> = {
      Card: { personId, masterId: this.pick(MASTERS), displayName: this.valueOf('displayName', 'edit') },
      Place: { personId, custom: true, name: this.valueOf('name', 'edit') },
      UserSettings: { tax: this.valueOf('tax', 'edit') },
    };
    const type = this.pick(Object.keys(made));
    if (type === 'UserSettings' && this.live(type).length > 0) return;
    const record = database.write(() => getModelClass(type)?.create(database, made[type] ?? {}));
    if (record) this.note(type, record.toJSON(), made[type] ?? {});
  }

  private async delete(): Promise<void> {
    const type = this.pick(['Card', 'Place', 'WidgetData']);
    const records = this.live(type);
    if (records.length === 0) return;
    const record = this.pick(records);
    const { database, widgets } = this.app;
    const now = new Date();
    const mark = { id: record.id, deletedAt: now, modifiedAt: now, _delta: [DELETED_MARKER] };
    if (type === 'WidgetData') await widgets.delete(String(record.id));
    else database.write(() => database.create(type, mark, 'modified'));
    const name = nameOf(type, record);
    for (const place of this.edits.keys()) if (place.startsWith(`${name} `)) this.edits.delete(place);
    this.edits.set(`${name} deleted`, null);
  }

  private isDeletedOnServer(place: string): boolean {
    return !EDITED.some((type) => this.liveOnServer(type).some((row) => place === `${nameOf(type, row)} deleted`));
  }

  private changeOnServer(): void {
    const { records } = this.backend;
    const type = this.pick(SYNCED);
    const model = type.toLowerCase();
    const rows = this.liveOnServer(type);
    const field = this.pick(FIELDS[type] ?? []);
    const change = { _model: model, [field]: this.valueOf(field, 'server') };
    const owner = SHARED.has(type) ? null : this.personId;
    if (rows.length > 0) {
      const row = this.pick(rows);
      const isRare = this.random() < 0.1;
      if (type === 'Card' && isRare) records.remove(model, row.id);
      else if (ONE_OF_EACH.includes(type) && isRare) this.beginAnewOnServer({ ...row, ...change });
      else records.put({ ...change, id: row.id }, owner);
    } else if (type === 'UserSettings') records.put({ ...change, id: generateId() }, owner);
    else if (type === 'WidgetData') this.saveWidgetOnServer(change);
  }

  /** What there is one of gets a new record; the mark of the deleted one may travel before or after it. */
  private beginAnewOnServer(row: ServerRow): void {
    const { records } = this.backend;
    const steps = [
      () => records.remove(row._model, row.id),
      () => records.put({ ...row, id: generateId() }, this.personId),
    ];
    for (const step of this.random() < 0.5 ? steps : steps.reverse()) step();
  }

  /** A widget that had a document before gets the same one again. */
  private saveWidgetOnServer(change: Omit<ServerRow, 'id'> & { _model: string }): void {
    const { records } = this.backend;
    const place = {
      personId: this.personId,
      cardId: this.personId.slice(1) + this.pick(['1', '2', '3']),
      key: this.pick(WIDGETS),
    };
    const name = nameOf('WidgetData', place);
    const former = records.all('widgetdata').find(({ row }) => nameOf('WidgetData', row) === name);
    records.put({ ...change, ...place, id: former?.row.id ?? generateId(), deletedAt: null }, this.personId);
    this.edits.delete(`${name} deleted`);
  }

  private loseConnections(): void {
    const faults: Fault[] = [
      { kind: 'drop', when: 'before' },
      { kind: 'drop', when: 'after' },
      { kind: 'status', status: 503 },
      { kind: 'status', status: 500 },
      { kind: 'brokenJson' },
      { kind: 'fewRows' },
      { kind: 'portal' },
      { kind: 'delay', ms: 10 },
    ];
    this.backend.faults.add({ call: 'Sync', times: 1 + Math.floor(this.random() * 4), fault: this.pick(faults) });
  }

  private restoreNetwork(): void {
    this.backend.faults.clear();
    standIns.goOnline();
    // Gives the endpoints that failed too often a new chance, also when the phone saw no loss.
    globalEventEmitter.emit(Events.NETWORK_ONLINE);
  }

  private async restart(): Promise<void> {
    this.app.kill();
    this.app = await openApp(this.backend.url);
  }

  private async syncAll(models: readonly string[]): Promise<number> {
    const results = await Promise.all(models.map((model) => this.app.engine.sync(model, { force: true })));
    expect(results.filter(({ success }) => !success)).toEqual([]);
    return results.reduce((sum, { itemCount }) => sum + itemCount, 0);
  }

  private signIn(): Promise<void> {
    return this.app.service.setAuthToken(this.backend.signIn(this.personId));
  }

  /** Signs out as the app does: what is left goes up, then everything personal goes away. */
  private async changePerson(): Promise<void> {
    this.restoreNetwork();
    await this.syncAll(EDITED);
    expect(this.lostEdits()).toEqual([]);
    // The app may be synchronising for reasons of its own.
    this.changeOnServer();
    for (const model of SYNCED) this.start(this.app.engine.sync(model));
    this.start(this.app.engine.fetch('Person', [this.personId]));
    await this.passTurns();
    endSession();
    const { database, service } = this.app;
    database.write(() => {
      for (const { name, embedded } of database.schema) {
        if (!embedded && !SHARED.has(name)) database.delete(database.objects(name));
      }
    });
    deleteSyncCursors(SHARED);
    await service.clearAuthToken();
    await Promise.all(this.running);
    this.edits.clear();
    this.personId = this.personId === PEOPLE[0] ? PEOPLE[1] : PEOPLE[0];
    expect(this.foreign()).toEqual([]);
    expect(EDITED.filter((model) => cacheStorage.contains(syncCursorKey(model)))).toEqual([]);
    this.app.engine = getSyncEngine();
    await this.signIn();
  }
}

beforeAll(async () => {
  await NetworkMonitor.initialize();
  // Failed calls are made again after seconds. Time limits, which are longer, stay.
  const { setTimeout } = globalThis;
  jest
    .spyOn(globalThis, 'setTimeout')
    .mockImplementation(((work: () => void, ms = 0) => setTimeout(work, ms < 20_000 ? 0 : ms)) as typeof setTimeout);
});
afterAll(() => {
  NetworkMonitor.cleanup();
  jest.restoreAllMocks();
});

it.each(Array.from({ length: SEEDS }, (_, index) => FIRST_SEED + index))(
  'seed %i',
  async (seed) => {
    deleteSyncCursors();
    const story = await Story.begin(seed);
    try {
      await story.run();
      await story.settle();
      expect(story.view('device')).toEqual(story.view('server'));
      expect(story.lostEdits()).toEqual([]);
      expect(story.foreign()).toEqual([]);
    } finally {
      await story.end();
    }
  },
  60_000,
);
