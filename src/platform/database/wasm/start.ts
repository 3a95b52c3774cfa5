import { inBrowser, nodeFileSystem } from '../../host';
import { type FilePlace, keepFilesIn } from './files';
import { SqliteModule } from './sqlite';

async function readProgram(): Promise<BufferSource> {
  const fs = inBrowser ? undefined : nodeFileSystem();
  if (fs) return new Uint8Array(fs.readFileSync(require.resolve('@sqlite.org/sqlite-wasm/sqlite3.wasm')));
  const { Asset } = await import('expo-asset');
  const response = await fetch(Asset.fromModule(require('@sqlite.org/sqlite-wasm/sqlite3.wasm')).uri);
  return response.arrayBuffer();
}

/** Starts SQLite; every file that it opens lies in `files`. */
export async function startSqlite(files: FilePlace): Promise<SqliteModule> {
  const sqlite = SqliteModule.start(await WebAssembly.compile(await readProgram()));
  keepFilesIn(files, sqlite);
  return sqlite;
}
