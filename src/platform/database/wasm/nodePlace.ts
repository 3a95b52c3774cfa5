import type { FilePlace, OpenFile } from './files';
import type { DatabasePlace } from './place';

type NodeFileSystem = typeof import('node:fs');

const journalOf = (path: string): string => `${path}-journal`;

/** Files of a folder of the machine. What is written is the operating system's before the call returns. */
export function openNodePlace(fs: NodeFileSystem, root: string): DatabasePlace {
  const locate = (path: string) => `${root}/${path}`;

  const open = (path: string): OpenFile => {
    fs.mkdirSync(root, { recursive: true });
    const file = fs.openSync(locate(path), fs.constants.O_RDWR | fs.constants.O_CREAT);
    return {
      get size() {
        return fs.fstatSync(file).size;
      },
      read: (target, position) => fs.readSync(file, target, 0, target.length, position),
      write: (source, position) => {
        fs.writeSync(file, source, 0, source.length, position);
      },
      truncate: (size) => fs.ftruncateSync(file, size),
      sync: () => fs.fdatasyncSync(file),
      close: () => fs.closeSync(file),
    };
  };
  const files: FilePlace = {
    open,
    exists: (path) => fs.existsSync(locate(path)),
    delete: (path) => fs.rmSync(locate(path), { force: true }),
  };

  return {
    files,
    journalMode: 'PERSIST',
    load: async () => undefined,
    flushed: async () => undefined,
    exists: async (path) => files.exists(path),
    read: async (path) => (files.exists(path) ? new Uint8Array(fs.readFileSync(locate(path))) : null),
    write: async (path, bytes) => {
      fs.mkdirSync(root, { recursive: true });
      // The old file stays whole until the new one is.
      fs.writeFileSync(`${locate(path)}.new`, bytes, { flush: true });
      // A journal of the old file would be played back into the new one.
      files.delete(journalOf(path));
      fs.renameSync(`${locate(path)}.new`, locate(path));
    },
    delete: async (path) => {
      for (const part of [journalOf(path), path]) files.delete(part);
    },
  };
}
