/**
 * Lets SQLite keep its files where we say: in memory, or in a folder of the machine.
 */
import type { SqliteModule } from './sqlite';

/** An open file, read and written at byte positions. */
export interface OpenFile {
  readonly size: number;
  /** Fills `target` as far as the file reaches and returns the number of bytes read. */
  read(target: Uint8Array, position: number): number;
  write(source: Uint8Array, position: number): void;
  truncate(size: number): void;
  sync(): void;
  close(): void;
}

/**
 * SQLite calls these in the middle of its own work and takes the result at once, so nothing here
 * can wait. To report a failure, throw: SQLite then gets an I/O error.
 */
export interface FilePlace {
  /** Creates the file when it is absent. */
  open(path: string): OpenFile;
  exists(path: string): boolean;
  delete(path: string): void;
}

const OK = 0;
const NOT_FOUND = 12;
const IO_ERROR = 10;
const CANNOT_OPEN = 14;
const IO_SHORT_READ = IO_ERROR | (2 << 8);
const ACCESS_EXISTS = 0;
const MAXIMUM_PATH = 512;
/** A file object of ours is only the pointer to its methods that SQLite demands. */
const FILE_OBJECT_BYTES = 4;
/** Julian day of 1970-01-01 in milliseconds. */
const UNIX_EPOCH = 210866760000000;

/** Registers `place` as the home of every file that this module opens. */
export function keepFilesIn(place: FilePlace, sqlite: SqliteModule): void {
  const { api } = sqlite;
  const openFiles = new Map<number, OpenFile>();
  const openPaths = new Map<number, string>();

  // Turns exceptions into a result code, the only kind of failure that SQLite's C code
  // understands. The cause itself is dropped.
  const guarded = (work: () => number | undefined): number => {
    try {
      return work() ?? OK;
    } catch {
      return IO_ERROR;
    }
  };
  const fileAt = (file: number): OpenFile => {
    const open = openFiles.get(file);
    if (!open) throw new Error('The file is not open');
    return open;
  };
  const writeWord = (pointer: number, value: number) => {
    sqlite.words[pointer >> 2] = value;
  };
  // A 64-bit number as two words, the low one first: 5,000,000,000 becomes 705,032,704 and 1. Bit
  // operators would cut it to 32 bits.
  const writeLong = (pointer: number, value: number) => {
    writeWord(pointer, value % 2 ** 32);
    writeWord(pointer + 4, Math.floor(value / 2 ** 32));
  };

  // Each signature has one letter per parameter; `l` is a 64-bit one, which arrives as a bigint.
  const methods = sqlite.addressesOf({
    close: [
      'i',
      (file: number) =>
        guarded(() => {
          fileAt(file).close();
          openFiles.delete(file);
          openPaths.delete(file);
          return OK;
        }),
    ],
    read: [
      'iiil',
      (file: number, buffer: number, length: number, position: bigint) =>
        guarded(() => {
          const target = sqlite.bytes.subarray(buffer, buffer + length);
          const read = fileAt(file).read(target, Number(position));
          if (read === length) return OK;
          // SQLite requires the rest of the buffer to be zero after a short read. If 100 of 4096
          // bytes were there, bytes 100 to 4095 are cleared. The code then says that the file
          // ended, not that reading failed.
          target.fill(0, read);
          return IO_SHORT_READ;
        }),
    ],
    write: [
      'iiil',
      (file: number, buffer: number, length: number, position: bigint) =>
        guarded(() => {
          // A view of SQLite's own memory, which it may reuse after this call: the file has to
          // take the bytes before returning.
          fileAt(file).write(sqlite.bytes.subarray(buffer, buffer + length), Number(position));
          return OK;
        }),
    ],
    truncate: [
      'il',
      (file: number, size: bigint) =>
        guarded(() => {
          fileAt(file).truncate(Number(size));
          return OK;
        }),
    ],
    sync: [
      'ii',
      (file: number) =>
        guarded(() => {
          fileAt(file).sync();
          return OK;
        }),
    ],
    fileSize: [
      'ii',
      (file: number, result: number) =>
        guarded(() => {
          writeLong(result, fileAt(file).size);
          return OK;
        }),
    ],
    // Each file has one connection (see `open`), so there is nobody to lock out.
    lock: ['ii', () => OK],
    checkReservedLock: [
      'ii',
      (_file: number, result: number) => {
        writeWord(result, 0);
        return OK;
      },
    ],
    fileControl: ['iii', () => NOT_FOUND],
    zero: ['i', () => 0],
    open: [
      'iiiii',
      (_vfs: number, name: number, file: number, flags: number, resultFlags: number) =>
        guarded(() => {
          const path = sqlite.readZeroEnded(name);
          // With locks that do nothing, a second connection to the same file would go unnoticed,
          // so it is refused here.
          if ([...openPaths.values()].includes(path)) return CANNOT_OPEN;
          // The place opens first: if that throws, neither map has an entry and the path stays
          // free.
          openFiles.set(file, place.open(path));
          openPaths.set(file, path);
          // The first word of the file object leads SQLite to read, write and the rest.
          // `ioMethods` is set further down, but before the registration that makes opens
          // possible.
          writeWord(file, ioMethods);
          if (resultFlags) writeWord(resultFlags, flags);
          return OK;
        }),
    ],
    delete: [
      'iii',
      (_vfs: number, name: number) =>
        guarded(() => {
          place.delete(sqlite.readZeroEnded(name));
          return OK;
        }),
    ],
    access: [
      'iiii',
      (_vfs: number, name: number, mode: number, result: number) =>
        guarded(() => {
          // Only the question whether a file exists is looked up; questions about access rights
          // get a yes.
          writeWord(result, mode !== ACCESS_EXISTS || place.exists(sqlite.readZeroEnded(name)) ? 1 : 0);
          return OK;
        }),
    ],
    fullPath: [
      'iiii',
      (_vfs: number, name: number, _size: number, result: number) => {
        // Paths count as full already and are copied with their closing zero: for `cards.db` at
        // 1000 the zero is at 1008, `end` is 1009, and nine bytes move.
        const end = sqlite.bytes.indexOf(0, name) + 1;
        sqlite.bytes.copyWithin(result, name, end);
        return OK;
      },
    ],
    randomness: [
      'iii',
      (_vfs: number, length: number, result: number) => {
        for (let index = 0; index < length; index++) sqlite.bytes[result + index] = Math.random() * 256;
        return length;
      },
    ],
    sleep: ['ii', () => 0],
    lastError: ['iii', () => 0],
    currentTime: [
      'ii',
      (_vfs: number, result: number) => {
        // Milliseconds since the start of the Julian calendar count, far beyond 32 bits, hence
        // `writeLong`.
        writeLong(result, UNIX_EPOCH + Date.now());
        return OK;
      },
    ],
  });

  // The two tables of function pointers that SQLite documents as sqlite3_io_methods, version 1,
  // and sqlite3_vfs, version 2.
  const table = (fields: readonly number[]) => {
    const pointer = api.malloc(fields.length * 4);
    sqlite.words.set(fields, pointer >> 2);
    return pointer;
  };
  // SQLite finds each method by its position, so the order is fixed. `lock` stands for locking and
  // unlocking; `zero` for the sector size, where it means the default, and for the device's
  // special abilities, of which it claims none.
  const ioMethods = table([
    1,
    methods.close,
    methods.read,
    methods.write,
    methods.truncate,
    methods.sync,
    methods.fileSize,
    methods.lock,
    methods.lock,
    methods.checkReservedLock,
    methods.fileControl,
    methods.zero,
    methods.zero,
  ]);
  const name = api.malloc(8);
  sqlite.bytes[name + sqlite.writeText('orvik', name)] = 0;
  // The run of four zeros stands where methods for loading libraries would go. The zero after
  // `sleep` is the older clock, which SQLite passes over for `currentTime` from version 2 on.
  const vfs = table([
    ...[2, FILE_OBJECT_BYTES, MAXIMUM_PATH, 0, name, 0],
    ...[methods.open, methods.delete, methods.access, methods.fullPath],
    ...[0, 0, 0, 0],
    ...[methods.randomness, methods.sleep, 0, methods.lastError, methods.currentTime],
  ]);
  // The 1 makes this the default, which is why `connect` can open files without naming it. It
  // comes last, when both tables are complete; they are not freed, as SQLite goes on using them.
  api.sqlite3_vfs_register(vfs, 1);
}
