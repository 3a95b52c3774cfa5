/** Real processes, one after the other, on real files. */
import { execFile } from 'node:child_process';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { CURRENT_SCHEMA_VERSION } from '@/data/database/databaseFile';
import type { FoundDatabase } from '@/data/testing/databaseProcess';

const ROOT = join(__dirname, '../../..');
const PAGE_BYTES = 4096;

/** Runs a script to its end and answers what it printed, or null when it was killed. */
function run(script: string, args: readonly string[], cwd: string, env: Record<string, string> = {}) {
  const settings = { cwd, env: { ...process.env, ...env, TSX_TSCONFIG_PATH: join(ROOT, 'tools/tsconfig.json') } };
  return new Promise<string | null>((resolve, reject) => {
    const command = ['--import', require.resolve('tsx'), join(ROOT, script), ...args];
    execFile(process.execPath, command, settings, (failure, output) => {
      if (failure && failure.signal !== 'SIGKILL') reject(failure);
      else resolve(failure ? null : output);
    });
  });
}

/** A folder with what the app ships, as its package has it. */
const appPackage = mkdtemp(join(tmpdir(), 'orvik-package-')).then(async (folder) => {
  await run('tools/seed/build.ts', [], folder);
  return folder;
});
afterAll(async () => rm(await appPackage, { recursive: true }));

async function start(folder: string, task: string, dieAt = ''): Promise<FoundDatabase | null> {
  const env = { ORVIK_DATA_DIR: folder, DIE_AT: dieAt };
  const found = await run('src/data/testing/databaseProcess.ts', task.split(' '), await appPackage, env);
  return found && JSON.parse(found);
}

async function inFolder(work: (folder: string) => Promise<void>): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'orvik-'));
  try {
    await work(folder);
  } finally {
    await rm(folder, { recursive: true });
  }
}

const shipped = ['CardMaster', 'Merchant'];
const firstStart = { upgradeOccurred: false, hasCursor: false, shipped, cards: [], kept: [] };
const replaced = { upgradeOccurred: true, hasCursor: false, shipped, cards: [], kept: ['Edited'] };

it.concurrent('starts the first time with the records that ship with the app', () =>
  inFolder(async (folder) => {
    expect(await start(folder, 'open')).toEqual(firstStart);
  }));

it.concurrent('finds a write whose process ended with it', () =>
  inFolder(async (folder) => {
    expect(await start(folder, `edit ${CURRENT_SCHEMA_VERSION}`)).toBeNull();
    expect(await start(folder, 'open')).toEqual({ ...firstStart, hasCursor: true, shipped: [], cards: ['Edited'] });
  }));

it.concurrent.each(['write orvik-unsent.json', 'delete orvik.realm', 'inflateAsset orvik.realm'])(
  'carries on an upgrade that ended before "%s"',
  (moment) =>
    inFolder(async (folder) => {
      await start(folder, 'edit 3');
      expect(await start(folder, 'open', moment)).toBeNull();
      expect(await start(folder, 'open')).toEqual(replaced);
      // Nobody has uploaded the card yet, so it is still there for the next one.
      expect(await start(folder, 'open')).toEqual(replaced);
    }),
);

it.concurrent('starts anew after a damaged record was found, and keeps what it had to upload', () =>
  inFolder(async (folder) => {
    await start(folder, `edit ${CURRENT_SCHEMA_VERSION} rest`);
    const path = join(folder, 'orvik.realm');
    const file = await readFile(path);
    const page = file.indexOf('Edited') & -PAGE_BYTES;
    await writeFile(path, file.fill(0xff, page, page + PAGE_BYTES));
    await expect(start(folder, 'open')).rejects.toThrow('malformed');
    expect(await start(folder, 'open')).toEqual(replaced);
  }));

it.concurrent('keeps what a damaged file had to upload', () =>
  inFolder(async (folder) => {
    await start(folder, `edit ${CURRENT_SCHEMA_VERSION} rest`);
    await writeFile(join(folder, 'orvik.realm'), 'damaged'.repeat(1000));
    expect(await start(folder, 'open')).toEqual(replaced);
  }));
