/**
 * Files in the browser's database: whole in memory while open, and kept in blocks.
 *
 * Only blocks that changed are written, all of a commit's or none, so that a page that ends
 * in the middle leaves the last good state. Two pages that wrote blocks of one file would mix
 * them up: whoever opens a file takes it over, and the earlier page can write it no more.
 */
import type { BrowserShelf } from '../../indexedDb';
import { BLOCK_BYTES, MemoryFile, MemoryFiles } from './memoryFiles';
import type { DatabasePlace } from './place';

/** Stands under the file's own name; null as size: no such file. */
interface FileHead {
  readonly size: number | null;
  /** Counts the takeovers. */
  readonly generation: number;
}

export type FileShelf = BrowserShelf<FileHead | Uint8Array | true>;

interface OpenedFile {
  readonly file: MemoryFile;
  readonly generation: number;
  storedBlocks: number;
  /** Blocks on their way, by attempt. A later one takes them along: alone it could arrive without them. */
  readonly underway: Set<readonly number[]>;
  /** How the last attempt ends; whoever finds nothing more to store depends on it. */
  stored: Promise<void>;
}

/** Time for a burst of commits to end; the page's end does not wait for it. */
const SAVE_AFTER_MS = 50;
/** No page lives through this many takeovers of its file, so their marks may go. */
const REMEMBERED_TAKEOVERS = 100;

const blockKey = (path: string, index: number): string => `${path}/${index}`;
/** Exists once the generation has been taken over. */
const endMark = (path: string, generation: number): string => `${path}!${generation}`;
const blocksIn = (size: number): number => Math.ceil(size / BLOCK_BYTES);
const isMarked = (cause: unknown): boolean => cause instanceof Error && cause.name === 'ConstraintError';

interface BrowserPlace extends DatabasePlace {
  save(): Promise<void>;
  /** Whether another page has taken over a file that this one opened, whose changes are lost since. */
  isTakenOver(): Promise<boolean>;
}

export function openBrowserPlace(shelf: FileShelf): BrowserPlace {
  const files = new MemoryFiles();
  const opened = new Map<string, OpenedFile>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let saving: Promise<unknown> = Promise.resolve();

  async function headOf(path: string): Promise<FileHead> {
    const head = await shelf.get(path);
    return head && typeof head === 'object' && 'generation' in head ? head : { size: null, generation: 0 };
  }

  const isLost = async (path: string, { generation }: OpenedFile): Promise<boolean> =>
    (await shelf.get(endMark(path, generation))) !== undefined;

  /** Makes this page the only one that may write the file. */
  async function takeOver(path: string): Promise<FileHead> {
    await saving;
    const head = await headOf(path);
    const next = { size: head.size, generation: head.generation + 1 };
    const mark = endMark(path, head.generation);
    try {
      await shelf.put(
        [
          [mark, true],
          [endMark(path, head.generation - REMEMBERED_TAKEOVERS), undefined],
          [path, next],
        ],
        mark,
      );
      return next;
    } catch (cause) {
      // Another page was faster: now it is the one to take over from.
      if (isMarked(cause)) return takeOver(path);
      throw cause;
    }
  }

  async function readBlocks(path: string, size: number): Promise<Uint8Array> {
    const bytes = new Uint8Array(size);
    await Promise.all(
      Array.from({ length: blocksIn(size) }, async (_, index) => {
        const block = await shelf.get(blockKey(path, index));
        if (block instanceof Uint8Array) bytes.set(block, index * BLOCK_BYTES);
      }),
    );
    return bytes;
  }

  function saveFile(path: string, entry: OpenedFile): Promise<void> {
    const { file, storedBlocks } = entry;
    if (file.changedBlocks.size > 0 || blocksIn(file.size) !== storedBlocks) entry.stored = storeChanges(path, entry);
    return entry.stored;
  }

  async function storeChanges(path: string, entry: OpenedFile): Promise<void> {
    const { file, generation } = entry;
    const blocks = blocksIn(file.size);
    const unstored = new Set([...file.changedBlocks, ...[...entry.underway].flat()]);
    const written = [...unstored].filter((index) => index < blocks);
    file.changedBlocks.clear();
    entry.underway.add(written);
    const surplus = Array.from({ length: Math.max(0, entry.storedBlocks - blocks) }, (_, index) => blocks + index);
    entry.storedBlocks = blocks;
    try {
      await shelf.put(
        [
          [path, { size: file.size, generation }],
          ...written.map((index) => [blockKey(path, index), file.block(index)] as const),
          ...surplus.map((index) => [blockKey(path, index), undefined] as const),
        ],
        endMark(path, generation),
      );
    } catch (cause) {
      if (isMarked(cause)) return;
      for (const index of written) file.changedBlocks.add(index);
      throw cause;
    } finally {
      entry.underway.delete(written);
    }
  }

  function save(): Promise<void> {
    clearTimeout(timer);
    timer = undefined;
    const saved = Promise.all([...opened].map(([path, entry]) => saveFile(path, entry))).then(() => undefined);
    saving = Promise.all([saving, saved.catch(() => undefined)]);
    return saved;
  }

  const scheduleSave = () => {
    // A failure shows in `flushed`; the blocks wait for the next change.
    timer ??= setTimeout(() => saving.then(save).catch(() => undefined), SAVE_AFTER_MS);
  };

  async function replace(path: string, bytes: Uint8Array | null): Promise<void> {
    const { size, generation } = await takeOver(path);
    opened.delete(path);
    files.delete(path);
    const file = new MemoryFile(bytes ?? undefined);
    const blocks = blocksIn(file.size);
    await shelf.put(
      [
        [path, { size: bytes ? file.size : null, generation }],
        ...Array.from({ length: Math.max(blocks, blocksIn(size ?? 0)) }, (_, index) => {
          return [blockKey(path, index), index < blocks ? file.block(index) : undefined] as const;
        }),
      ],
      endMark(path, generation),
    );
  }

  const isTakenOver = async (): Promise<boolean> =>
    (await Promise.all([...opened].map(([path, entry]) => isLost(path, entry)))).includes(true);

  return {
    files,
    journalMode: 'MEMORY',
    load: async (path) => {
      const known = opened.get(path);
      // Nobody else has written it, and its last changes may not be stored yet. One that is still open, SQLite refuses.
      if (known && (known.file.isOpen || !(await isLost(path, known)))) return;
      const { size, generation } = await takeOver(path);
      const file = new MemoryFile(await readBlocks(path, size ?? 0), scheduleSave);
      files.held.set(path, file);
      const storedBlocks = blocksIn(file.size);
      opened.set(path, { file, generation, storedBlocks, underway: new Set(), stored: Promise.resolve() });
    },
    save,
    isTakenOver,
    flushed: async () => {
      await saving;
      await save();
      if (await isTakenOver()) throw new Error('Another page writes this file now');
    },
    exists: async (path) => (await headOf(path)).size !== null,
    read: async (path) => {
      await saving;
      await save();
      const { size } = await headOf(path);
      return size === null ? null : readBlocks(path, size);
    },
    write: replace,
    delete: (path) => replace(path, null),
  };
}
