/*
 * Runs `openBrowserPlace` under SQLite, over a `Map` that plays the browser's database. The shelf
 * from `playShelf` is what lasts; each `openPage` gets files of its own in memory, so a second
 * page over the same shelf sees only what the first one stored. Tests commit through one page and
 * often list the ids that a fresh one finds. `isFull` and `puts` let them provoke a failed save
 * and measure a good one.
 */
import type { BrowserShelf } from '../../indexedDb';
import { openFile } from '../objects/open';
import type { Database } from '../types';
import { type FileShelf, openBrowserPlace } from './browserPlace';
import { connect, settingsFor } from './connection';
import { startSqlite } from './start';

/** The browser's database as far as it matters here; `puts` counts the values of each transaction. */
function playShelf() {
  const values = new Map<string, unknown>();
  const puts: number[] = [];
  const state = { isFull: false };
  const shelf: Pick<BrowserShelf<unknown>, 'get' | 'put'> = {
    get: async (key) => values.get(key),
    // Both checks come before the first change and nothing in here waits, so a transaction arrives
    // whole or not at all, and `puts` counts only those that arrived.
    put: async (changes, unless) => {
      if (state.isFull) throw new Error('QuotaExceededError');
      if (unless !== undefined && values.has(unless)) throw Object.assign(new Error(), { name: 'ConstraintError' });
      const entries = [...changes];
      puts.push(entries.length);
      for (const [key, value] of entries) {
        if (value === undefined) values.delete(key);
        else values.set(key, value);
      }
    },
  };
  return { shelf: shelf as FileShelf, values, puts, state };
}

async function openPage(shelf: FileShelf) {
  const place = openBrowserPlace(shelf);
  const sqlite = await startSqlite(place.files);
  const open = async (): Promise<Database> => {
    await place.load('cards.db');
    const schema = [{ name: 'Card', primaryKey: 'id', properties: { id: 'string', text: 'string?' } }];
    const config = { path: 'cards.db', schemaVersion: 1, schema };
    return openFile(config, connect(sqlite, config.path, place.flushed), settingsFor(place.journalMode));
  };
  return { place, open };
}

const add = (database: Database, id: string, text = '') => database.write(() => database.create('Card', { id, text }));
const idsIn = (database: Database) => database.objects<{ id: string }>('Card').map(({ id }) => id);

describe('files in the browser', () => {
  it('writes a commit soon, and only the blocks that it changed', async () => {
    jest.useFakeTimers({ doNotFake: ['performance'] });
    const { shelf, puts } = playShelf();
    const page = await openPage(shelf);
    const database = await page.open();
    for (let index = 0; index < 100; index++) add(database, `${index}`, 'x'.repeat(20_000));
    await jest.advanceTimersByTimeAsync(100);
    expect(puts.at(-1)).toBeGreaterThan(30);
    await expect(page.open()).rejects.toThrow('unable to open');
    add(database, 'last');
    await jest.advanceTimersByTimeAsync(100);
    // The count includes the file's head, so one small commit sent at most four blocks.
    expect(puts.at(-1)).toBeLessThan(6);
    jest.useRealTimers();
    expect(idsIn(await (await openPage(shelf)).open())).toHaveLength(101);
  });

  it('lets the page that opened last write, and no other', async () => {
    const { shelf } = playShelf();
    const [first, second] = [await openPage(shelf), await openPage(shelf)];
    const old = await first.open();
    add(old, 'a');
    await old.flushed();
    expect(await first.place.isTakenOver()).toBe(false);
    const current = await second.open();
    // Opening moved the generation from 0 to 1 for the first page, then from 1 to 2 for the
    // second, which left the mark `cards.db!1`. The first page looks for exactly that mark.
    expect([await first.place.isTakenOver(), await second.place.isTakenOver()]).toEqual([true, false]);
    add(current, 'b');
    add(old, 'lost', 'x'.repeat(500_000));
    // The mark makes the shelf refuse these blocks, which `storeChanges` passes over in silence;
    // the error comes from the takeover check at the end of `flushed`.
    await expect(old.saved()).rejects.toThrow('Another page');
    await current.flushed();
    expect(idsIn(await (await openPage(shelf)).open())).toEqual(['a', 'b']);
  });

  it('keeps a change that could not be stored for the next attempt', async () => {
    const { shelf, state } = playShelf();
    const database = await (await openPage(shelf)).open();
    add(database, 'a');
    state.isFull = true;
    // Also for whoever asks while it is on its way.
    const full = { status: 'rejected', reason: new Error('QuotaExceededError') };
    // The first call takes the changed blocks along. The second finds none left and gets the
    // promise of the same attempt, so it fails too instead of reporting success.
    expect(await Promise.allSettled([database.saved(), database.saved()])).toEqual([full, full]);
    state.isFull = false;
    await database.flushed();
    expect(idsIn(await (await openPage(shelf)).open())).toEqual(['a']);
  });

  it('finds its last commits when a file is opened again at once', async () => {
    const { open } = await openPage(playShelf().shelf);
    const database = await open();
    add(database, 'a');
    database.close();
    // `load` keeps the file that it has in memory, closed but not taken over; the shelf may not
    // have the commit yet.
    expect(idsIn(await open())).toEqual(['a']);
  });

  it('stores no half of its changes when an earlier part of them found no room', async () => {
    const { shelf, state } = playShelf();
    const { open, place } = await openPage(shelf);
    const database = await open();
    await database.flushed();
    for (let index = 0; index < 20; index++) add(database, `${index}`, 'x'.repeat(20_000));
    state.isFull = true;
    // The shelf refuses during this call, but the blocks return to the changed ones only in a
    // later microtask. The next save starts before that and has to find them in `underway`, or it
    // would store the last commit without the 20 before it.
    const failed = place.save();
    state.isFull = false;
    add(database, 'last');
    await Promise.all([place.save(), expect(failed).rejects.toThrow('Quota')]);
    expect(idsIn(await (await openPage(shelf)).open())).toHaveLength(21);
  });

  it('replaces and deletes files, leaving no block behind', async () => {
    const { shelf, values } = playShelf();
    const { place } = await openPage(shelf);
    const bytes = Uint8Array.from({ length: 200_000 }, (_, index) => index % 251);
    await place.write('file', bytes);
    expect(Buffer.compare((await place.read('file')) ?? bytes.slice(1), bytes)).toBe(0);
    await place.write('file', bytes.slice(0, 10));
    expect(await place.read('file')).toEqual(bytes.slice(0, 10));
    await place.delete('file');
    expect([await place.exists('file'), await place.read('file')]).toEqual([false, null]);
    // The head `file` and marks such as `file!0` stay; only block keys have the slash.
    expect([...values.keys()].filter((key) => key.startsWith('file/'))).toEqual([]);
  });
});
