import { inBrowser, nodeFileSystem } from '../../host';
import { type FilePlace, keepFilesIn } from './files';
import { SqliteModule } from './sqlite';

async function compileProgram(): Promise<WebAssembly.Module> {
  const fs = inBrowser ? undefined : nodeFileSystem();
  if (fs) {
    return WebAssembly.compile(
      new Uint8Array(fs.readFileSync(require.resolve('@sqlite.org/sqlite-wasm/sqlite3.wasm'))),
    );
  }
  const { Asset } = await import('expo-asset');
  const response = await fetch(Asset.fromModule(require('@sqlite.org/sqlite-wasm/sqlite3.wasm')).uri);
  // Browsers keep what they have compiled from a stream for the next start, but stream only what a host names rightly.
  const isNamed = response.headers.get('Content-Type') === 'application/wasm';
  return isNamed ? WebAssembly.compileStreaming(response) : WebAssembly.compile(await response.arrayBuffer());
}

/** Starts SQLite; every file that it opens lies in `files`. */
export async function startSqlite(files: FilePlace): Promise<SqliteModule> {
  const sqlite = SqliteModule.start(await compileProgram());
  keepFilesIn(files, sqlite);
  return sqlite;
}
