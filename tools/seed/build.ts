/**
 * Builds the database that the app ships with from the invented world's public records, so
 * that a first start shows card programmes before any reply.
 *
 * It is built anew for every bundle and not kept in the repository: a seed of an older schema
 * would be thrown away at the first start, and its links must lead to the bundle's backend.
 * The files to write may be given as arguments.
 */
import { createHash } from 'node:crypto';
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { gzipSync } from 'node:zlib';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { CURRENT_SCHEMA_VERSION, DB_PATH } from '@/data/database/databaseFile';
import { capitalizeModelName, getModelClass } from '@/data/database/models';
import { allSchemas } from '@/data/database/schemas';
import { databaseFiles, openDatabase } from '@/platform/database';
import type { Database } from '@/platform/database/types';
import { WORLD_ORIGIN } from '../backend/http/origin';
import type { Row } from '../backend/records';
import { publicWorld } from '../backend/world/world';

/** In the folder in which this runs. The browser fetches the one, the Android package takes in the other. */
const USUAL_PLACES = ['public/orvik-seed.realmgz', 'assets/seed/orvik-seed.realmgz'];
const [, , ...givenPlaces] = process.argv;
const PLACES = givenPlaces.length > 0 ? givenPlaces : USUAL_PLACES;

/** The server's settings stay out: the app has its own, and a shipped one that was withdrawn since would rule. */
const MODELS = ['cardmaster', 'merchant'];

/**
 * Older than anything the server has, so that the first synchronisation brings its state of it all. Not the very
 * beginning: whoever asks from there is told nothing of deletions.
 */
const SEEDED_AT = new Date(1);

function store(database: Database, model: string, world: readonly Row[]): void {
  const type = capitalizeModelName(model);
  const modelClass = getModelClass(type);
  if (!modelClass) throw new Error(`No model stores ${model}`);
  const rows = world.filter(({ _model }) => _model === model);
  for (const row of rows) modelClass.create(database, { ...row, modifiedAt: SEEDED_AT, _delta: [] });
  const sourceSha256 = createHash('sha256').update(JSON.stringify(rows)).digest('hex');
  database.create('SeedSourceHash', { model: type, sourceSha256, rowCount: rows.length, seededAt: SEEDED_AT });
  console.log(`${type}: ${rows.length}`);
}

async function main(): Promise<void> {
  const text = JSON.stringify(publicWorld().map(({ row }) => row));
  const world: Row[] = JSON.parse(text.replaceAll(WORLD_ORIGIN, BASE_SETTINGS.APIs.host.orvik));

  const database = await openDatabase({ path: DB_PATH, schemaVersion: CURRENT_SCHEMA_VERSION, schema: allSchemas });
  database.write(() => {
    for (const model of MODELS) store(database, model, world);
  });
  await database.flushed();
  database.close();

  const file = await databaseFiles.read(DB_PATH);
  if (!file) throw new Error('The database left no file');
  const packed = gzipSync(file, { level: 9 });
  for (const place of PLACES) {
    mkdirSync(dirname(place), { recursive: true });
    writeFileSync(place, packed);
  }
  console.log(`${Math.round(packed.length / 1024)} KiB`);
}

main().catch((cause: unknown) => {
  console.error(cause);
  process.exitCode = 1;
});
