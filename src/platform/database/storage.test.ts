/*
 * The tests write records through a database, close it and look at what its file gives back when
 * it is opened again. The first group runs against every entry of `engines`, with a new path for
 * each test, and does its work through `use`, which waits for the flush before it closes. The
 * tests after it mostly put a connection together by hand, over memory or a temporary folder, so
 * that they can search raw files or make single calls fail. The last group runs a separate process
 * twice on one folder, and its order matters because the second run reads what the first one left.
 */
import { execFile } from 'node:child_process';
import * as fs from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDatabase } from '@/platform/database';
import { connectPhone, PHONE_SETTINGS } from './expoDriver';
import { openFile } from './objects/open';
import { engines, playPhoneLibrary } from './testing/engines';
import { DATABASE_FILE_DAMAGED, type DatabaseConfig, type ObjectSchema } from './types';
import { connect } from './wasm/connection';
import { openMemoryPlace } from './wasm/memoryPlace';
import { openNodePlace } from './wasm/nodePlace';
import { startSqlite } from './wasm/start';

const schema: ObjectSchema[] = [
  {
    name: 'Card',
    primaryKey: 'id',
    properties: { id: 'string', name: { type: 'string', indexed: true }, size: 'int?', rank: 'int?', _text: 'string?' },
  },
];
/**
 * Against `schema`, `size` changes its type, `rank` is no longer optional, `_text` is gone, and
 * `state`, `style` and `tags` are new.
 */
const newSchema: ObjectSchema[] = [
  { name: 'Style', embedded: true, properties: { color: 'string?' } },
  {
    name: 'Card',
    primaryKey: 'id',
    properties: {
      id: 'string',
      name: { type: 'string', indexed: true },
      size: 'string?',
      rank: 'int',
      state: 'string',
      style: 'Style',
      tags: 'string[]',
    },
  },
];

interface Card {
  id: string;
  name: string;
  /**
   * A number under `schema` and a string under `newSchema`.
   */
  size: unknown;
  state: string;
}

/**
 * Counts on across the engines, so no test meets a file that another one left behind.
 */
let files = 0;

describe.each(engines)('files of the $name', (engine) => {
  let config: DatabaseConfig;
  beforeEach(() => {
    config = { path: `test-${files++}.db`, schemaVersion: 3, schema };
  });

  /** Opens the file, lets `work` use it, and closes it again. */
  async function use<T>(work: (database: Awaited<ReturnType<typeof engine.openDatabase>>) => T, changes = {}) {
    // `changes` replaces settings for this one opening, so a test can reopen the same path with
    // another schema or version.
    const database = await engine.openDatabase({ ...config, ...changes });
    const result = work(database);
    // The next opening, or a direct read of the file, must find everything that `work` wrote.
    await database.flushed();
    database.close();
    return result;
  }
  const fill = (count = 2) =>
    use((database) =>
      database.write(() => {
        for (let index = 0; index < count; index++) {
          // The long text makes the file span many pages: 20 records hold 100,000 characters,
          // which the tests with damaged files rely on.
          database.create('Card', { id: `${index}`, name: `Card ${index}`, size: index, _text: 'x'.repeat(5000) });
        }
      }),
    );
  // Answers plain strings, which can still be compared after `use` has closed the database.
  const namesIn = (database: Awaited<ReturnType<typeof engine.openDatabase>>) =>
    database.objects<Card>('Card').map(({ name }) => name);

  it('finds its records again', async () => {
    await fill();
    expect(await use(namesIn)).toEqual(['Card 0', 'Card 1']);
  });

  it('shows the migration the old records, carried over where a property kept its type', async () => {
    await fill();
    const onMigration: DatabaseConfig['onMigration'] = (old, now) => {
      expect([old.schemaVersion, now.schemaVersion]).toEqual([3, 4]);
      expect(() => old.write(() => undefined)).toThrow('only be read');
      // The sizes are 0 and 1, so only record 1 passes the filter and record 0 shows what is
      // carried over without help.
      for (const card of old.objects<Card>('Card').filtered('size > 0')) {
        now.create('Card', { id: card.id, size: `size ${card.size}`, name: 'Changed' }, 'modified');
      }
      // The old side still gives the old name after the new side has changed it.
      expect(old.objects<Card>('Card')[1]?.name).toBe('Card 1');
    };
    const migrated = { schema: newSchema, schemaVersion: 4, onMigration };
    const read = (database: Parameters<typeof namesIn>[0]) => database.objects('Card').map((card) => card.toJSON());
    // What the properties get that had no value before: `rank` was empty and may not stay so, and
    // the others are new.
    const common = { rank: 0, state: '', style: null, tags: [] };
    const expected = [
      { id: '0', name: 'Card 0', size: null, ...common },
      { id: '1', name: 'Changed', size: 'size 1', ...common },
    ];
    expect(await use(read, migrated)).toEqual(expected);
    // The file now has version 4 and the new schema, so the callback must not run; if it did, its
    // own expectation would fail.
    expect(await use(read, { ...migrated, onMigration: () => expect('a second call').toBe('none') })).toEqual(expected);
  });

  it('leaves the file as it was when the migration fails', async () => {
    await fill();
    const onMigration = () => {
      throw new Error('no way');
    };
    await expect(use(namesIn, { schema: newSchema, schemaVersion: 4, onMigration })).rejects.toThrow('no way');
    // Opening with version 3 and the old schema works only if the failed migration left neither
    // its version nor its tables behind.
    expect(await use(namesIn)).toEqual(['Card 0', 'Card 1']);
  });

  it('migrates once when a schema changed under the same version', async () => {
    await fill();
    const onMigration = jest.fn();
    // `schemaVersion` stays 3, so the schema alone has to set the migration off.
    const changes = { schema: newSchema, onMigration };
    expect(await use(namesIn, changes)).toEqual(['Card 0', 'Card 1']);
    expect(await use(namesIn, changes)).toEqual(['Card 0', 'Card 1']);
    expect(onMigration).toHaveBeenCalledTimes(1);
  });

  it('refuses a file of a newer version', async () => {
    await fill();
    await expect(use(namesIn, { schemaVersion: 2 })).rejects.toThrow('schema version 3, newer than 2');
  });

  it.each<[string, (file: Uint8Array) => Uint8Array]>([
    ['text', () => new TextEncoder().encode('no database at all '.repeat(500))],
    ['a cut-short file', (file) => file.slice(0, 20_000)],
    ['a file with an overwritten page', (file) => file.slice().fill(0x55, 8192, 30_000)],
    // Bytes 68 to 71 of the head name the program that the file belongs to.
    ["another program's database", (file) => file.slice().fill(0, 68, 72)],
  ])('says of %s that it is no database', async (_what, damage) => {
    // Enough records to reach past byte 30,000, so that cutting or overwriting really hits stored
    // content.
    await fill(20);
    const file = await engine.files.read(config.path);
    await engine.files.write(config.path, damage(file ?? new Uint8Array()));
    await expect(use(namesIn)).rejects.toThrow(DATABASE_FILE_DAMAGED);
  });

  it('compacts when it is asked to', async () => {
    await fill(200);
    // Keeps the sizes 0 to 3, four of 200 records, and leaves most of the file's pages unused.
    await use((database) => database.write(() => database.delete(database.objects('Card').filtered('size > 3'))));
    const sizeOf = async () => (await engine.files.read(config.path))?.length ?? 0;
    const before = await sizeOf();
    // Answers true only if it is told the real file length and a used part below half of it.
    const shouldCompact = jest.fn((total: number, used: number) => total === before && used < total / 2);
    expect(await use(namesIn, { shouldCompact })).toHaveLength(4);
    expect(shouldCompact).toHaveBeenCalledTimes(1);
    expect(await sizeOf()).toBeLessThan(before / 4);
  });
});

it('leaves nothing of deleted records in the files of a phone', async () => {
  const folder = fs.mkdtempSync(join(tmpdir(), 'orvik-deleted-'));
  const place = openNodePlace(fs, folder);
  const connection = connect(await startSqlite(place.files), 'phone.db', place.flushed);
  // The phone's driver runs here on files in a real folder, so that their bytes can be searched.
  const phone = connectPhone({
    execSync: connection.exec,
    prepareSync: (sql) => playPhoneLibrary(connection.prepare(sql)),
    closeSync: connection.close,
  });
  // Alone with the file, SQLite needs no shared memory for its log.
  const settings = `PRAGMA locking_mode = EXCLUSIVE; ${PHONE_SETTINGS}`;
  const database = openFile({ path: 'phone.db', schemaVersion: 1, schema }, phone, settings);
  // Names the files in the folder whose raw bytes contain the text.
  const filesWith = (text: string) =>
    fs.readdirSync(folder).filter((name) => fs.readFileSync(join(folder, name)).includes(text));
  database.write(() => {
    for (let index = 0; index < 500; index++) {
      // The texts grow from nothing to 499 × 17 = 8,483 characters, so both short and long rows
      // have to be erased.
      database.create('Card', { id: `${index}`, name: `Mira ${index}`, _text: 'mira@example.com '.repeat(index) });
    }
  });
  // Shows that the search finds the text while it is there; without this, the empty lists below
  // would prove nothing.
  expect(filesWith('Mira')).toContain('phone.db-wal');
  database.write(() => database.delete(database.objects('Card')));
  await database.flushed();
  expect([filesWith('Mira'), filesWith('mira@')]).toEqual([[], []]);
  database.close();
  fs.rmSync(folder, { recursive: true });
});

it('opens a file that the disk has no room to compact', async () => {
  const { files, flushed } = openMemoryPlace();
  const connection = connect(await startSqlite(files), 'full.db', flushed);
  // Fails for the compaction alone and passes every other statement on.
  const exec = (sql: string) => {
    if (sql === 'VACUUM') throw new Error('database or disk is full');
    connection.exec(sql);
  };
  const config = { path: 'full.db', schemaVersion: 1, schema, shouldCompact: () => true };
  // `shouldCompact` always agrees, so the opening runs into the error and has to go on without
  // compacting.
  expect(openFile(config, { ...connection, exec }, '').objects('Card')).toHaveLength(0);
});

it('opens a file once at a time, because two would overwrite each other', async () => {
  const config = { path: 'twice.db', schemaVersion: 1, schema };
  const database = await openDatabase(config);
  await expect(openDatabase(config)).rejects.toThrow('unable to open');
  database.close();
  // Closing gives the path free again.
  (await openDatabase(config)).close();
});

it("reports the phone library's failures without its codes, which look like the app's own", () => {
  const fail = () => {
    throw Object.assign(new Error('disk is full'), { code: 'ERR_INTERNAL_SQLITE_ERROR' });
  };
  const statement = { executeSync: fail, executeForRawResultSync: fail, finalizeSync: fail };
  const connection = connectPhone({ execSync: fail, prepareSync: () => statement, closeSync: fail });
  const prepared = connection.prepare('');
  // `prepare` itself succeeds here, so each of the three calls meets the failure on its own.
  for (const call of [() => connection.exec(''), () => prepared.all([]), () => prepared.run([])]) {
    expect(call).toThrow(expect.not.objectContaining({ code: expect.anything() }));
    expect(call).toThrow('disk is full');
  }
});

describe('a process that is killed', () => {
  const folder = fs.mkdtempSync(join(tmpdir(), 'orvik-killed-'));
  afterAll(() => fs.rmSync(folder, { recursive: true }));

  const run = (task: 'write' | 'read') =>
    new Promise<string>((resolve) => {
      // The child is TypeScript, so it is started through tsx.
      const script = [require.resolve('tsx/cli'), '--tsconfig', 'tools/tsconfig.json'];
      const env = { ...process.env, ORVIK_DATA_DIR: folder };
      // The error is ignored because a killed child always reports one; what it printed before
      // still counts.
      execFile(process.execPath, [...script, join(__dirname, 'testing/killed.ts'), task], { env }, (_cause, output) =>
        resolve(output),
      );
    });

  it('leaves its last commit, and nothing of the write that it was in', async () => {
    expect(await run('write')).toBe('6000');
    // A new process shares no memory with the first, so its answer comes from the folder.
    expect(await run('read')).toBe('6000 old');
  });
});
