/** The browser's database, used as named shelves of values by key. */
export interface BrowserShelf<T> {
  get(key: string): Promise<T | undefined>;
  entries(): Promise<Array<[key: string, value: T]>>;
  /** All changes or none; an undefined value removes its key. Nothing is changed while the key `unless` exists. */
  put(changes: Iterable<readonly [key: string, value: T | undefined]>, unless?: string): Promise<void>;
  /** Keeps a value that is already there and answers the one that is kept. */
  putIfAbsent(key: string, value: T): Promise<T>;
}

const STORE = 'values';

const answerOf = <R>(request: IDBRequest<R>): Promise<R> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

function openDatabase(name: string): Promise<IDBDatabase> {
  const request = indexedDB.open(`orvik-${name}`, 1);
  request.onupgradeneeded = () => request.result.createObjectStore(STORE);
  return answerOf(request);
}

const completed = (transaction: IDBTransaction): Promise<void> =>
  new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
  });

async function tryBlob(): Promise<boolean> {
  const database = await openDatabase('blobs');
  try {
    const transaction = database.transaction(STORE, 'readwrite');
    transaction.objectStore(STORE).put(new Blob(['any']), 'any');
    await completed(transaction);
    return true;
  } catch {
    return false;
  } finally {
    database.close();
  }
}

let blobs: Promise<boolean> | undefined;

/**
 * Whether the browser's database takes blobs. Safari's doesn't in private windows, and one in which a refused blob
 * was committed never answers again: so one is tried where nothing else lies, without `commit`.
 */
export const keepsBlobs = (): Promise<boolean> => {
  blobs ??= tryBlob();
  return blobs;
};

export function openBrowserShelf<T>(name: string): BrowserShelf<T> {
  let opening: Promise<IDBDatabase> | undefined;

  async function begin(mode: IDBTransactionMode): Promise<IDBTransaction> {
    opening ??= openDatabase(name).catch((cause) => {
      opening = undefined;
      throw cause;
    });
    return (await opening).transaction(STORE, mode);
  }

  return {
    get: async (key) => answerOf<T | undefined>((await begin('readonly')).objectStore(STORE).get(key)),
    entries: async () => {
      const store = (await begin('readonly')).objectStore(STORE);
      const [keys, values] = await Promise.all([answerOf(store.getAllKeys()), answerOf<T[]>(store.getAll())]);
      return values.map((value, index) => [String(keys[index]), value]);
    },
    put: async (changes, unless) => {
      const transaction = await begin('readwrite');
      const store = transaction.objectStore(STORE);
      if (unless !== undefined) {
        // Adding a key that exists fails, and the whole transaction with it: no answer to wait for.
        store.add(null, unless);
        store.delete(unless);
      }
      for (const [key, value] of changes) {
        if (value === undefined) store.delete(key);
        else store.put(value, key);
      }
      const done = completed(transaction);
      // Said at once, a page that closes now still leaves its changes behind.
      transaction.commit();
      await done;
    },
    putIfAbsent: async (key, value) => {
      const transaction = await begin('readwrite');
      const store = transaction.objectStore(STORE);
      const present = await answerOf<T | undefined>(store.get(key));
      if (present !== undefined) return present;
      store.put(value, key);
      await completed(transaction);
      return value;
    },
  };
}
