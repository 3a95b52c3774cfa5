/**
 * The object database against the same statements in bare SQLite: the same engine, file
 * system and settings, without records, results and listeners.
 */
import * as fs from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { SqlConnection, SqlStatement, SqlValue } from '@/platform/database/driver';
import type { Database, Results } from '@/platform/database/types';
import { compare, type Measure, medianOf, milliseconds } from './support/measures';

/**
 * Divided among 60 merchants this gives 50 records each, the number that the names of the measures
 * promise. Change both together.
 */
const RECORDS = 3000;
const MERCHANTS = 60;
const READ_GOAL = 1.5;
const WRITE_GOAL = 2;

/**
 * The number in hexadecimal, filled up to 24 digits: 120 ends in 78. `measureLiveResults` turns it
 * back into the number to find the merchant.
 */
const idOf = (index: number): string => index.toString(16).padStart(24, '0');
const merchantOf = (index: number): string => `merchant-${index % MERCHANTS}`;

/** About 4 KB as a server sends them: short fields, embedded objects, documents kept as text. */
function cardMaster(index: number): Partial<CardMaster> {
  // The length counts sentences, not characters.
  const text = (length: number) => `Card ${index} of a program that rewards every visit. `.repeat(length);
  return {
    id: idOf(index),
    name: `Program ${index}`,
    description: text(4),
    brand: { key: null, short: `Brand ${index}`, long: text(1), color: '#336699', style: null, logos: [] },
    images: [0, 1].map((image) => ({
      front: `https://images.example/${idOf(index)}/${image}/front.png`,
      thumbnail: `https://images.example/${idOf(index)}/${image}/thumbnail.png`,
      irregularShape: false,
      width: 1012,
      height: 638,
      pHash: null,
      transparency: false,
    })),
    barcodeTypes: ['QRCODE', 'CODE128'],
    userCount: index,
    priority: index % 100,
    merchantId: merchantOf(index),
    createdAt: new Date(1.7e12 + index),
    modifiedAt: new Date(1.7e12 + index),
    _details: JSON.stringify({ terms: text(20) }),
    _forms: JSON.stringify([{ name: 'join', fields: text(12) }]),
    _flows: JSON.stringify({ signup: { steps: ['register', 'done'] } }),
  };
}

export async function measure(): Promise<Measure[]> {
  const folder = fs.mkdtempSync(join(tmpdir(), 'orvik-bench-'));
  // The platform reads its setting when it is loaded, so it is loaded below.
  process.env.ORVIK_DATA_DIR = folder;
  try {
    // Awaited here, because a promise returned as it is would let the folder be removed while the
    // databases in it are still in use.
    return await measureIn(folder);
  } finally {
    fs.rmSync(folder, { recursive: true });
  }
}

/**
 * Uses three fields, one of them inside an embedded object, so that records are really read and
 * not merely found. `Bare.read` builds the same text from a row.
 */
const read = (master: Pick<CardMaster, 'name' | 'priority' | 'brand'>): string =>
  `${master.name} ${master.priority} ${master.brand?.short}`;

async function measureIn(folder: string): Promise<Measure[]> {
  const { openDatabase } = await import('@/platform/database');
  const { allSchemas } = await import('@/data/database/schemas');
  const open = (path: string) => openDatabase({ path, schemaVersion: 1, schema: allSchemas });
  const records = Array.from({ length: RECORDS }, (_, index) => cardMaster(index));

  // Comes before the other openings, so that what the engine costs once a process is not counted
  // in them.
  const engineStart = await milliseconds(async () => {
    (await openDatabase({ path: ':memory:', schemaVersion: 1, schema: [] })).close();
  });
  const filled = await open('ours.db');
  filled.write(() => {
    for (const record of records) filled.create('CardMaster', record);
  });
  // Closed before it is copied: only the one file is taken along, and anything still held beside
  // it would be missing from the copy.
  filled.close();
  fs.copyFileSync(join(folder, 'ours.db'), join(folder, 'bare.db'));
  const bare = await openBare(folder);

  const openings: number[] = [];
  for (let round = 0; round < 15; round++) {
    const startedAt = performance.now();
    const database = await open('ours.db');
    // Another merchant each round, and its 50 records are read within the time that is taken.
    merchantsCards(database, round).map(read);
    openings.push(performance.now() - startedAt);
    database.close();
  }

  const ours = new Reopened(() => open('ours.db'));
  // These run one after the other on the same two files. The bulk write has to stay last, since it
  // deletes all the records that the others look for.
  const measures = [
    {
      name: 'opening and the first query of 50 records',
      value: medianOf(openings),
      unit: 'ms',
      goal: 20,
      detail: `and once a process ${engineStart.toFixed(0)} ms to compile the engine, which a phone has compiled`,
    },
    await measureQuery(ours, bare),
    ...(await measureKeys(ours, bare)),
    await measureWrites(ours, bare),
    await measureLiveResults(ours, bare),
    await measureBulkWrite(ours, bare, records),
  ];
  // Both are closed before `measure` removes their folder.
  ours.current?.close();
  bare.connection.close();
  return measures;
}

/** Opened anew for a round, so that nothing is answered from what the last one left in memory. */
class Reopened {
  /**
   * Null until `again` has been called for the first time.
   */
  current: Database | null = null;

  constructor(private readonly open: () => Promise<Database>) {}

  /**
   * An arrow function, so that it keeps its object when it is handed over bare as `prepare`. The
   * old database is closed before the same file is opened again.
   */
  readonly again = async (): Promise<void> => {
    this.current?.close();
    this.current = await this.open();
  };

  /**
   * Ask for it within each run and don't keep it: `again` puts another database in its place.
   */
  get database(): Database {
    if (!this.current) throw new Error('Not open yet');
    return this.current;
  }
}

const merchantsCards = (database: Database, merchant: number): Results<CardMaster> =>
  database.objects<CardMaster>('CardMaster').filtered('merchantId == $0', merchantOf(merchant));

interface Bare {
  readonly connection: SqlConnection;
  readonly columns: readonly string[];
  /** Reads all columns, in the order of `columns`. */
  select(condition: string): SqlStatement;
  /** The three values that `read` uses. */
  read(row: readonly SqlValue[]): string;
}

/** A second engine of the same make on a copy of the same file. */
async function openBare(folder: string): Promise<Bare> {
  const { openNodePlace } = await import('@/platform/database/wasm/nodePlace');
  const { startSqlite } = await import('@/platform/database/wasm/start');
  const { connect, settingsFor } = await import('@/platform/database/wasm/connection');
  const { CardMasterSchema } = await import('@/data/records/cards/cardMaster');
  const place = openNodePlace(fs, folder);
  const connection = connect(await startSqlite(place.files), 'bare.db', place.flushed);
  connection.exec(settingsFor(place.journalMode));
  // The order of the schema's properties decides the order of the selected columns, and so the
  // places at which `read` finds its values.
  const columns = Object.keys(CardMasterSchema.properties);
  const positionOf = (column: string) => columns.indexOf(column);
  // Looked up once, so that reading a row costs no search by name.
  const [name, priority, brand] = [positionOf('name'), positionOf('priority'), positionOf('brand')];
  return {
    connection,
    columns,
    // The list of quoted names is joined by commas when it becomes text. The condition goes in as
    // it stands; values belong in its question marks.
    select: (condition) =>
      connection.prepare(`SELECT ${columns.map((column) => `"${column}"`)} FROM "CardMaster" WHERE ${condition}`),
    // The brand is kept as JSON text, so this side, too, pays for taking an embedded object apart.
    read: (row) => `${row[name]} ${row[priority]} ${JSON.parse(String(row[brand])).short}`,
  };
}

function measureQuery(ours: Reopened, bare: Bare): Promise<Measure> {
  const byMerchant = bare.select('"merchantId" = ?');
  let merchant = 0;
  // 300 rounds, five times through all merchants.
  return compare(
    { name: '50 records by an indexed query', goal: READ_GOAL, rounds: MERCHANTS * 5 },
    {
      // A remainder other than zero ends the expression, so the file is opened anew only at
      // merchants 0, 60, 120 and so on. The first of these also opens it at all.
      prepare: () => merchant % MERCHANTS || ours.again(),
      // Only this side moves the counter on; the bare side takes the merchant that it then stands
      // at. The work is the same, as each merchant has 50 records.
      run: () => merchantsCards(ours.database, merchant++).map(read),
    },
    {
      // What a reopened file has lost: the pages that were read before.
      prepare: () => merchant % MERCHANTS || bare.connection.exec('PRAGMA shrink_memory'),
      run: () => byMerchant.all([merchantOf(merchant)]).map(bare.read),
    },
  );
}

/** As the database answers, and as features ask: through a repository, which also times each operation. */
async function measureKeys(ours: Reopened, bare: Bare): Promise<Measure[]> {
  const { CardMasterRepositoryService } = await import('@/cards/records/cardMasterRepository');
  const { globalEventEmitter } = await import('@/core/events/bus');
  const byKey = bare.select('"id" = ?');
  // 7 shares no factor with 3,000, so every record comes up once before any repeats, and
  // neighbouring reads are not neighbours in the file: 0, 7, 14, and after 2,996 comes 3. The
  // 10,000 keys make three full passes and a third of another.
  const keys = Array.from({ length: 10_000 }, (_, index) => idOf((index * 7) % RECORDS));
  // Both measures below are held against this same work, so their difference is what the
  // repository adds.
  const yardstick = {
    run: () => {
      for (const key of keys) for (const row of byKey.all([key])) bare.read(row);
    },
  };
  const direct = () => {
    for (const key of keys) {
      const master = ours.database.objectForPrimaryKey<CardMaster>('CardMaster', key);
      if (master) read(master);
    }
  };
  const throughRepository = async () => {
    // Made within the run, because `again` has replaced the database by then. Waiting for each key
    // is part of what is timed.
    const masters = new CardMasterRepositoryService(ours.database, globalEventEmitter);
    for (const key of keys) {
      const master = await masters.findById(key);
      if (master) read(master);
    }
  };
  return [
    await compare({ name: '10,000 reads by key', goal: READ_GOAL }, { prepare: ours.again, run: direct }, yardstick),
    await compare(
      { name: 'the same through a repository', goal: READ_GOAL },
      { prepare: ours.again, run: throughRepository },
      yardstick,
    ),
  ];
}

/**
 * Every third record from 0 to 2,997, so all of them exist. They belong to 20 of the 60 merchants.
 */
const WRITTEN = Array.from({ length: 1000 }, (_, index) => idOf(index * 3));

/** Counts one more user of a card master, in a transaction of its own. */
function writeEach(database: Database): void {
  // One transaction for each key, not one around the loop: the cost of committing is part of the
  // measure.
  for (const key of WRITTEN) {
    database.write(() => {
      const master = database.objectForPrimaryKey<CardMaster>('CardMaster', key);
      if (!master) return;
      master.userCount = (master.userCount ?? 0) + 1;
      master.modifiedAt = new Date();
    });
  }
}

/**
 * Prepares its statements once and returns the run itself, so that preparing them is not timed.
 */
function writeEachBare({ connection }: Bare, afterEach: (key: string) => void = () => undefined): () => void {
  const [begin, commit] = [connection.prepare('BEGIN'), connection.prepare('COMMIT')];
  const update = connection.prepare(
    'UPDATE "CardMaster" SET "userCount" = "userCount" + 1, "modifiedAt" = ? WHERE "id" = ?',
  );
  return () => {
    for (const key of WRITTEN) {
      begin.run([]);
      update.run([Date.now(), key]);
      commit.run([]);
      // After the commit, as a list would be asked for again once a write is done.
      afterEach(key);
    }
  };
}

const measureWrites = (ours: Reopened, bare: Bare): Promise<Measure> =>
  compare(
    { name: '1,000 single-record writes', goal: WRITE_GOAL },
    { prepare: ours.again, run: () => writeEach(ours.database) },
    { run: writeEachBare(bare) },
  );

/** Against code that knows by itself which one list a write concerns, and asks for its rows again. */
function measureLiveResults(ours: Reopened, bare: Bare): Promise<Measure> {
  // More lists than merchants: list 60 shows the same merchant as list 0, so one write can concern
  // two lists.
  const lists = Array.from({ length: 100 }, (_, index) => index);
  // The bare side asks this after each write. A key ending in 78 is record 120, which belongs to
  // merchant-0, so that merchant's ids are read again.
  const ids = bare.connection.prepare('SELECT "id" FROM "CardMaster" WHERE "merchantId" = ?');
  return compare(
    { name: '100 live results under 1,000 writes', goal: WRITE_GOAL },
    {
      // The listeners hang on the database that was just opened, so they are added anew after each
      // opening and before the writes.
      prepare: async () => {
        await ours.again();
        for (const list of lists) {
          merchantsCards(ours.database, list).addListener((results, { modifications }) => {
            // Reads just the records that were reported as changed, each through a slice of one.
            for (const index of modifications) for (const changed of results.slice(index, index + 1)) read(changed);
          });
        }
      },
      run: () => writeEach(ours.database),
    },
    { run: writeEachBare(bare, (key) => ids.all([merchantOf(Number.parseInt(key, 16))])) },
  );
}

/**
 * Does not open the database itself but goes on with the one that earlier measures left open. Run
 * first, it would end in 'Not open yet'.
 */
function measureBulkWrite(ours: Reopened, bare: Bare, records: readonly Partial<CardMaster>[]): Promise<Measure> {
  const { connection, columns } = bare;
  // Names and question marks come from the same list, and the values are put in that order, too.
  const insert = connection.prepare(
    `INSERT INTO "CardMaster" (${columns.map((name) => `"${name}"`)}) VALUES (${columns.map(() => '?')})`,
  );
  const toColumn = (value: unknown): SqlValue => {
    // Has to come before the test for objects: a date is one as well and would be stored as JSON
    // text instead of milliseconds.
    if (value instanceof Date) return value.getTime();
    if (typeof value === 'boolean') return Number(value);
    if (typeof value === 'object' && value !== null) return JSON.stringify(value);
    // A field that the record leaves out arrives as undefined and is stored as null.
    return typeof value === 'string' || typeof value === 'number' ? value : null;
  };
  return compare(
    { name: 'one write of 3,000 records', goal: WRITE_GOAL, rounds: 9 },
    {
      // Every round writes the same ids, so the records of the last one have to go first.
      prepare: () => ours.database.write(() => ours.database.delete(ours.database.objects('CardMaster'))),
      run: () =>
        ours.database.write(() => {
          for (const record of records) ours.database.create('CardMaster', record);
        }),
    },
    {
      prepare: () => connection.exec('DELETE FROM "CardMaster"'),
      run: () => {
        // One transaction around all rows, to match the single `write` on the other side.
        connection.exec('BEGIN');
        for (const record of records) {
          const values = record as Record<string, unknown>;
          insert.run(columns.map((name) => toColumn(values[name])));
        }
        connection.exec('COMMIT');
      },
    },
  );
}
