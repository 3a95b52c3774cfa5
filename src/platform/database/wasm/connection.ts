/** The driver over SQLite's C interface. */
import type { SqlConnection, SqlStatement, SqlValue } from '../driver';
import type { SqliteModule } from './sqlite';

const OK = 0;
const ROW = 100;
const DONE = 101;
const READ_WRITE_CREATE = 6;
/** The statement will be used again and again. */
const PREPARE_PERSISTENT = 1;
/** The text stays where it is until the statement has run, so SQLite need not copy it. */
const STATIC_TEXT = 0;

/** A statement that once carried more gives the room back. */
const KEPT_TEXT_BYTES = 2 ** 18;

const INTEGER = 1;
const FLOAT = 2;
const TEXT = 3;

/**
 * Nobody else has the file open, so its lock and its journal need no asking each time. A
 * commit has to outlive the process, not the machine's power.
 */
export const settingsFor = (journalMode: string): string =>
  `PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = ${journalMode}; PRAGMA synchronous = OFF`;

export function connect(sqlite: SqliteModule, path: string, flushed: () => Promise<void>): SqlConnection {
  const { api } = sqlite;
  const result = api.malloc(8);

  const failure = (): Error =>
    new Error(connection ? sqlite.readZeroEnded(api.sqlite3_errmsg(connection)) : 'SQLite has no memory left');
  const check = (code: number) => {
    if (code !== OK) throw failure();
  };

  let connection = 0;
  const opened = sqlite.withText(path, (name) => api.sqlite3_open_v2(name, result, READ_WRITE_CREATE, 0));
  connection = sqlite.words[result >> 2] ?? 0;
  if (opened !== OK) {
    const cause = failure();
    api.sqlite3_close_v2(connection);
    throw cause;
  }

  return {
    exec: (sql) => check(sqlite.withText(sql, (text) => api.sqlite3_exec(connection, text, 0, 0, 0))),
    prepare: (sql) => {
      check(
        sqlite.withText(sql, (text) => api.sqlite3_prepare_v3(connection, text, -1, PREPARE_PERSISTENT, result, 0)),
      );
      return new WasmStatement(sqlite, sqlite.words[result >> 2] ?? 0, failure);
    },
    close: () => {
      api.sqlite3_close_v2(connection);
      api.free(result);
    },
    saved: flushed,
    flushed,
  };
}

class WasmStatement implements SqlStatement {
  private readonly columns: number;
  /** Texts of the running call lie here one after the other. */
  private texts = 0;
  private textBytes = 0;

  constructor(
    private readonly sqlite: SqliteModule,
    private readonly statement: number,
    private readonly failure: () => Error,
  ) {
    this.columns = sqlite.api.sqlite3_column_count(statement);
  }

  all(values: readonly SqlValue[]): SqlValue[][] {
    const { sqlite, statement, columns } = this;
    const { api } = sqlite;
    this.bind(values);
    const rows: SqlValue[][] = [];
    let code = api.sqlite3_step(statement);
    for (; code === ROW; code = api.sqlite3_step(statement)) {
      const row: SqlValue[] = new Array(columns);
      for (let column = 0; column < columns; column++) row[column] = this.read(column);
      rows.push(row);
    }
    this.finish(code);
    return rows;
  }

  run(values: readonly SqlValue[]): void {
    this.bind(values);
    let code = ROW;
    while (code === ROW) code = this.sqlite.api.sqlite3_step(this.statement);
    this.finish(code);
  }

  finalize(): void {
    this.sqlite.api.sqlite3_finalize(this.statement);
    this.sqlite.api.free(this.texts);
  }

  private read(column: number): SqlValue {
    const { api } = this.sqlite;
    switch (api.sqlite3_column_type(this.statement, column)) {
      case INTEGER:
      case FLOAT:
        return api.sqlite3_column_double(this.statement, column);
      case TEXT: {
        const text = api.sqlite3_column_text(this.statement, column);
        return this.sqlite.readText(text, api.sqlite3_column_bytes(this.statement, column));
      }
      default:
        return null;
    }
  }

  private bind(values: readonly SqlValue[]): void {
    const { sqlite, statement } = this;
    const { api } = sqlite;
    let needed = 0;
    // An empty text needs a place, too: SQLite takes a text that is nowhere for null.
    for (const value of values) if (typeof value === 'string') needed += value.length * 3 + 1;
    if (needed > this.textBytes) this.keepRoomFor(needed);
    let position = this.texts;
    for (let index = 0; index < values.length; index++) {
      const value = values[index] ?? null;
      if (typeof value === 'string') {
        const written = sqlite.writeText(value, position);
        api.sqlite3_bind_text(statement, index + 1, position, written, STATIC_TEXT);
        position += written;
      } else if (value === null) {
        api.sqlite3_bind_null(statement, index + 1);
      } else if ((value | 0) === value) {
        api.sqlite3_bind_int(statement, index + 1, value);
      } else {
        api.sqlite3_bind_double(statement, index + 1, value);
      }
    }
  }

  private keepRoomFor(bytes: number): void {
    const { api } = this.sqlite;
    api.free(this.texts);
    this.texts = bytes > 0 ? api.malloc(bytes) : 0;
    this.textBytes = bytes;
  }

  private finish(code: number): void {
    const cause = code === DONE ? undefined : this.failure();
    this.sqlite.api.sqlite3_reset(this.statement);
    if (this.textBytes > KEPT_TEXT_BYTES) this.keepRoomFor(0);
    if (cause) throw cause;
  }
}
