import type { FilePlace } from './files';

/** A home of database files: what SQLite asks of it, and what the app does. */
export interface DatabasePlace {
  readonly files: FilePlace;
  /** A journal in memory suffices where only whole commits are ever kept. */
  readonly journalMode: 'MEMORY' | 'PERSIST';
  /** Makes a file ready to be opened. */
  load(path: string): Promise<void>;
  /** Resolves when every write so far outlives the process. */
  flushed(): Promise<void>;
  exists(path: string): Promise<boolean>;
  read(path: string): Promise<Uint8Array | null>;
  write(path: string, bytes: Uint8Array): Promise<void>;
  delete(path: string): Promise<void>;
}
