import { MemoryFile, MemoryFiles } from './memoryFiles';
import type { DatabasePlace } from './place';

/** Files that the process forgets at its end. */
export function openMemoryPlace(): DatabasePlace {
  const files = new MemoryFiles();
  return {
    files,
    journalMode: 'MEMORY',
    load: async () => undefined,
    flushed: async () => undefined,
    exists: async (path) => files.exists(path),
    read: async (path) => files.held.get(path)?.copy() ?? null,
    write: async (path, bytes) => {
      files.held.set(path, new MemoryFile(bytes.slice()));
    },
    delete: async (path) => files.delete(path),
  };
}
