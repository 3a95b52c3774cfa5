/**
 * Builds the database that the app ships with from the invented world's public records, so
 * that a first start shows card programmes before any reply.
 *
 * It is built anew for every bundle and not kept in the repository: a seed of an older schema
 * would be thrown away at the first start, and its links must lead to the bundle's backend.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { CURRENT_SCHEMA_VERSION, DB_PATH } from '@/data/database/databaseFile';
import { capitalizeModelName, getModelClass } from '@/data/database/models';
import { allSchemas } from '@/data/database/schemas';
import { databaseFiles, openDatabase } from '@/platform/database';
import { WORLD_ORIGIN } from '../backend/origin';
import type { Row } from '../backend/records';
import { publicWorld } from '../backend/world/world';
import { ROOT } from '../run';

/** The browser fetches the one, the Android package takes in the other. */
const PLACES = ['public/orvik-seed.realmgz', 'assets/seed/orvik-seed.realmgz'];

async function main(): Promise<void> {
  const world = JSON.stringify(publicWorld().map(({ row }) => row));
  const rows: Row[] = JSON.parse(world.replaceAll(WORLD_ORIGIN, BASE_SETTINGS.APIs.host.orvik));
  // Older than anything the server has, so that the first synchronisation brings its state of it all.
  const modifiedAt = new Date(0).toISOString();

  const database = await openDatabase({ path: DB_PATH, schemaVersion: CURRENT_SCHEMA_VERSION, schema: allSchemas });
  database.write(() => {
    for (const row of rows) {
      const model = getModelClass(capitalizeModelName(row._model));
      if (!model) throw new Error(`No model stores ${row._model}`);
      model.create(database, { ...row, modifiedAt, _delta: [] });
    }
  });
  await database.flushed();
  database.close();

  const file = await databaseFiles.read(DB_PATH);
  if (!file) throw new Error('The database left no file');
  const packed = gzipSync(file, { level: 9 });
  for (const place of PLACES) {
    mkdirSync(dirname(join(ROOT, place)), { recursive: true });
    writeFileSync(join(ROOT, place), packed);
  }
  console.log(`${rows.length} records, ${Math.round(packed.length / 1024)} KiB`);
}

main().catch((cause: unknown) => {
  console.error(cause);
  process.exitCode = 1;
});
