/** Real processes, one after the other, on real files. */
import { execFile } from 'node:child_process';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { FoundDatabase } from '@/data/testing/databaseProcess';

const SCRIPT = join(__dirname, '../testing/databaseProcess.ts');
const PAGE_BYTES = 4096;
jest.setTimeout(60_000);

/** Runs one process to its end and answers what it printed, or null when it was killed. */
function run(folder: string, task: string, dieAt = ''): Promise<FoundDatabase | null> {
  const env = { ...process.env, ORVIK_DATA_DIR: folder, DIE_AT: dieAt, TSX_TSCONFIG_PATH: 'tools/tsconfig.json' };
  return new Promise((resolve, reject) => {
    execFile(process.execPath, ['--import', 'tsx', SCRIPT, ...task.split(' ')], { env }, (failure, output) => {
      if (failure && failure.signal !== 'SIGKILL') reject(failure);
      else resolve(failure ? null : JSON.parse(output));
    });
  });
}

async function inFolder(work: (folder: string) => Promise<void>): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'orvik-'));
  try {
    await work(folder);
  } finally {
    await rm(folder, { recursive: true });
  }
}

const replaced = { upgradeOccurred: true, hasCursor: false, cards: [], kept: ['Edited'] };

it.concurrent('finds a write whose process ended with it', () =>
  inFolder(async (folder) => {
    expect(await run(folder, 'edit 4')).toBeNull();
    expect(await run(folder, 'open')).toEqual({ upgradeOccurred: false, hasCursor: true, cards: ['Edited'], kept: [] });
  }));

it.concurrent.each(['write orvik-unsent.json', 'delete orvik.realm', 'inflateAsset orvik.realm'])(
  'carries on an upgrade that ended before "%s"',
  (moment) =>
    inFolder(async (folder) => {
      await run(folder, 'edit 3');
      expect(await run(folder, 'open', moment)).toBeNull();
      expect(await run(folder, 'open')).toEqual(replaced);
      // Nobody has uploaded the card yet, so it is still there for the next one.
      expect(await run(folder, 'open')).toEqual(replaced);
    }),
);

it.concurrent('starts anew after a damaged record was found, and keeps what it had to upload', () =>
  inFolder(async (folder) => {
    await run(folder, 'edit 4 rest');
    const path = join(folder, 'orvik.realm');
    const file = await readFile(path);
    const page = file.indexOf('Edited') & -PAGE_BYTES;
    await writeFile(path, file.fill(0xff, page, page + PAGE_BYTES));
    await expect(run(folder, 'open')).rejects.toThrow('malformed');
    expect(await run(folder, 'open')).toEqual(replaced);
  }));

it.concurrent('keeps what a damaged file had to upload', () =>
  inFolder(async (folder) => {
    await run(folder, 'edit 4 rest');
    await writeFile(join(folder, 'orvik.realm'), 'damaged'.repeat(1000));
    expect(await run(folder, 'open')).toEqual(replaced);
  }));
