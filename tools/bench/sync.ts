/**
 * A first synchronisation of 10,000 records from a local backend, against parsing the same
 * replies and writing the same rows to bare SQLite in one batch.
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { monitorEventLoopDelay } from 'node:perf_hooks';
import type { PlainObject } from '@/core/util/objects';
import type { Database } from '@/platform/database/types';
import { compare, type Measure, medianOf, milliseconds } from './support/measures';
import { COUNTS } from './sync/counts';

const RECORDS = Object.values(COUNTS).reduce((sum, count) => sum + count, 0);
const ROUNDS = 7;
const MODELS = Object.keys(COUNTS);
/** What the engine calls them; all are synchronised side by side. */
const SIDE_BY_SIDE = [
  'CardMaster',
  'Card',
  'Merchant',
  'Offer',
  'Reward',
  'Message',
  'DiscoverMessage',
  'PlaceList',
  'Place',
];

interface Server {
  url: string;
  token: string;
}

export async function measure(): Promise<Measure[]> {
  const backend = fork(join(__dirname, 'sync/backend.ts'));
  try {
    const [server]: Server[] = await once(backend, 'message');
    if (!server) throw new Error('No backend');
    process.env.EXPO_PUBLIC_API_HOST = server.url;
    return await measureWith(server);
  } finally {
    backend.kill();
  }
}

async function measureWith(server: Server): Promise<Measure[]> {
  const app = await startApp(server);
  const bare = await openBare();
  const replies = await readReplies(server);
  const memory = process.memoryUsage().rss;
  let grown = 0;
  const blocks: number[] = [];
  const times: number[] = [];
  const ratio = await compare(
    { name: `first synchronisation of ${RECORDS} records`, goal: 3, rounds: ROUNDS },
    {
      prepare: app.startAfresh,
      run: async () => {
        const delays = monitorEventLoopDelay({ resolution: 1 });
        delays.enable();
        times.push(await milliseconds(app.syncEverything));
        delays.disable();
        blocks.push(delays.max / 1e6);
        grown ||= process.memoryUsage().rss - memory;
      },
    },
    { prepare: bare.clear, run: () => bare.write(replies) },
  );
  const count = app.countRecords();
  app.end();
  if (count !== RECORDS) throw new Error(`${count} records arrived of ${RECORDS}`);
  return [
    ratio,
    {
      name: 'longest block of the application thread',
      value: medianOf(blocks),
      unit: 'ms',
      goal: 50,
      detail: `worst of ${ROUNDS} rounds ${Math.max(...blocks).toFixed(0)} ms`,
    },
    { name: 'records a second', value: (RECORDS / medianOf(times)) * 1000, unit: '' },
    { name: 'memory that the process took for it', value: grown / 2 ** 20, unit: 'MB' },
  ];
}

/** The app from its requests to its database, without a screen. */
async function startApp({ token }: Server) {
  const { openDatabase } = await import('@/platform/database');
  const { allSchemas } = await import('@/data/database/schemas');
  const { setRealmInstance } = await import('@/data/database/handle');
  const { deleteSyncCursors } = await import('@/data/database/syncCursors');
  const { capitalizeModelName } = await import('@/data/database/models');
  const { createSettingsService } = await import('@/settings/service/settingsService');
  const { globalEventEmitter } = await import('@/core/events/bus');
  const { createRemoteService, setRemoteService } = await import('@/remote/service');
  const { getSyncEngine, resetSyncEngine } = await import('@/remote/sync/models/models');

  let database: Database | null = null;
  let opened = 0;
  /** A run ends after eleven pages; the next one goes on. */
  const syncWhole = async (model: string): Promise<void> => {
    for (let count = 1; count > 0; ) count = (await getSyncEngine().sync(model)).itemCount;
  };
  return {
    startAfresh: async (): Promise<void> => {
      resetSyncEngine();
      database?.close();
      deleteSyncCursors();
      database = await openDatabase({ path: `ours-${++opened}.db`, schemaVersion: 1, schema: allSchemas });
      setRealmInstance(database);
      const settings = createSettingsService(globalEventEmitter);
      await settings.init();
      const service = await createRemoteService(settings);
      setRemoteService(service);
      await service.setAuthToken(token);
    },
    syncEverything: async (): Promise<void> => {
      await Promise.all(SIDE_BY_SIDE.map(syncWhole));
    },
    /** The engine would ask for more when the backend has gone. */
    end: resetSyncEngine,
    countRecords: (): number =>
      MODELS.reduce((sum, model) => sum + (database?.objects(capitalizeModelName(model)).length ?? 0), 0),
  };
}

/** Everything that the server sends, page by page, as the replies hold it. */
async function readReplies({ url, token }: Server): Promise<string[]> {
  const replies: string[] = [];
  const headers = { authorization: `Bearer ${token}` };
  for (const model of [...MODELS, 'discovermessage']) {
    for (let syncUntil = 0, partial = true; partial; ) {
      const body = JSON.stringify({ objectsUp: [], syncUntil, limit: 100 });
      const reply = await fetch(`${url}/sync/${model}`, { method: 'POST', headers, body });
      const text = await reply.text();
      replies.push(text);
      ({ syncUntil, partial } = JSON.parse(text.trimEnd().split('\n').at(-1) ?? ''));
    }
  }
  return replies;
}

/** The same engine, settings and tables, and no code of ours around them. */
async function openBare() {
  const { openFile } = await import('@/platform/database/objects/open');
  const { openMemoryPlace } = await import('@/platform/database/wasm/memoryPlace');
  const { startSqlite } = await import('@/platform/database/wasm/start');
  const { connect, settingsFor } = await import('@/platform/database/wasm/connection');
  const { allSchemas, getSchema } = await import('@/data/database/schemas');
  const { capitalizeModelName } = await import('@/data/database/models');
  const { partOf } = await import('@/data/records/base/schema');
  const place = openMemoryPlace();
  const sqlite = await startSqlite(place.files);
  const path = 'bare.db';
  const settings = settingsFor(place.journalMode);
  openFile({ path, schemaVersion: 1, schema: allSchemas }, connect(sqlite, path, place.flushed), settings).close();
  const connection = connect(sqlite, path, place.flushed);
  connection.exec(settings);

  type Write = (row: PlainObject) => void;
  const writers = new Map<string, Write>();
  /** Also writes the records that a row brings for its links; they go by their ids then. */
  const makeWriter = (type: string): Write => {
    const columns = Object.entries(getSchema(type)?.properties ?? {}).map(([name, definition]) => ({
      name,
      field: name.replace(/^_(?!model)/, ''),
      isDate: (typeof definition === 'string' ? definition : definition.type).startsWith('date'),
      linked: partOf(definition)?.primaryKey ? partOf(definition)?.name : undefined,
    }));
    const names = columns.map(({ name }) => `"${name}"`);
    const insert = connection.prepare(`INSERT INTO "${type}" (${names}) VALUES (${names.map(() => '?')})`);
    return (row) =>
      insert.run(
        columns.map(({ field, isDate, linked }) => {
          const value = row[field];
          if (typeof value === 'string') return isDate ? Date.parse(value) : value;
          if (typeof value === 'number') return value;
          if (typeof value === 'boolean') return Number(value);
          if (value === null || value === undefined) return null;
          if (!linked) return JSON.stringify(value);
          for (const record of [value].flat()) writerOf(linked)(record as PlainObject);
          return JSON.stringify([value].flat().map((record) => Reflect.get(record as object, 'id')));
        }),
      );
  };
  const writerOf = (type: string): Write => {
    const known = writers.get(type) ?? makeWriter(type);
    writers.set(type, known);
    return known;
  };
  return {
    clear: () => connection.exec([...writers.keys()].map((type) => `DELETE FROM "${type}"`).join(';')),
    write: (replies: readonly string[]): void => {
      connection.exec('BEGIN');
      for (const reply of replies) {
        // The last line tells how far the rows reach.
        for (const line of reply.trimEnd().split('\n').slice(0, -1)) {
          const row: PlainObject = JSON.parse(line);
          writerOf(capitalizeModelName(String(row._model)))(row);
        }
      }
      connection.exec('COMMIT');
    },
  };
}
