/** What the database asks of SQLite: the same few synchronous calls on the phone and elsewhere. */

export type SqlValue = string | number | null;

export interface SqlStatement {
  /** Every row, as its values in column order. */
  all(values: readonly SqlValue[]): SqlValue[][];
  run(values: readonly SqlValue[]): void;
  finalize(): void;
}

export interface SqlConnection {
  exec(sql: string): void;
  prepare(sql: string): SqlStatement;
  close(): void;
  /** Resolves when everything committed so far is where the end of the process cannot reach it; fails when it cannot get there. */
  saved(): Promise<void>;
  /** Resolves when everything committed so far is where the end of the process cannot reach it, and what it deleted is gone. */
  flushed(): Promise<void>;
}
