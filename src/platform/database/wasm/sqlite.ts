/**
 * SQLite as WebAssembly, called through its C interface.
 *
 * The package's own JavaScript takes 35 ms to set itself up and 0.7 MB of the bundle,
 * most of it for workers and file systems that we don't use. What is left to do here is
 * small: give the module its memory, copy texts in and out, and offer it a place for files.
 */

interface SqliteExports {
  memory: WebAssembly.Memory;
  __indirect_function_table: WebAssembly.Table;
  __wasm_call_ctors(): void;
  malloc(size: number): number;
  free(pointer: number): void;
  sqlite3_initialize(): number;
  sqlite3_vfs_register(vfs: number, makeDefault: number): number;
  sqlite3_open_v2(name: number, result: number, flags: number, vfs: number): number;
  sqlite3_close_v2(connection: number): number;
  sqlite3_exec(connection: number, sql: number, callback: number, context: number, error: number): number;
  sqlite3_prepare_v3(
    connection: number,
    sql: number,
    length: number,
    flags: number,
    result: number,
    tail: number,
  ): number;
  sqlite3_finalize(statement: number): number;
  sqlite3_step(statement: number): number;
  sqlite3_reset(statement: number): number;
  sqlite3_errmsg(connection: number): number;
  sqlite3_extended_errcode(connection: number): number;
  sqlite3_bind_null(statement: number, index: number): number;
  sqlite3_bind_int(statement: number, index: number, value: number): number;
  sqlite3_bind_double(statement: number, index: number, value: number): number;
  sqlite3_bind_text(statement: number, index: number, text: number, bytes: number, destructor: number): number;
  sqlite3_column_count(statement: number): number;
  sqlite3_column_type(statement: number, column: number): number;
  sqlite3_column_double(statement: number, column: number): number;
  sqlite3_column_text(statement: number, column: number): number;
  sqlite3_column_bytes(statement: number, column: number): number;
}

const PAGE = 65536;
const INITIAL_PAGES = 128;
const MAXIMUM_PAGES = 32768;
/** "Function not implemented" of the C library: the answer to system calls that only other file systems make. */
const ENOSYS = -52;

/** Up to these lengths a loop beats the text coders and their fixed cost. */
const SHORT_TO_READ = 10;
const SHORT_TO_WRITE = 24;

const encoder = new TextEncoder();
/** A text may begin with the mark that the decoder would take for a file's. */
const decoder = new TextDecoder('utf-8', { ignoreBOM: true });

export class SqliteModule {
  /** Growing the memory detaches earlier views, so nobody else may keep one. */
  bytes: Uint8Array;
  words: Int32Array;

  private constructor(
    readonly api: SqliteExports,
    private readonly memory: WebAssembly.Memory,
  ) {
    this.bytes = new Uint8Array(memory.buffer);
    this.words = new Int32Array(memory.buffer);
  }

  static start(compiled: WebAssembly.Module): SqliteModule {
    const memory = new WebAssembly.Memory({ initial: INITIAL_PAGES, maximum: MAXIMUM_PAGES });
    const growTo = (size: number): number => {
      const missing = Math.ceil((size - memory.buffer.byteLength) / PAGE);
      const spare = Math.floor(memory.buffer.byteLength / PAGE / 4);
      try {
        memory.grow(Math.min(missing + spare, MAXIMUM_PAGES - memory.buffer.byteLength / PAGE));
        module.refreshViews();
        return 1;
      } catch {
        return 0;
      }
    };
    const system: Record<string, WebAssembly.ImportValue> = {
      memory,
      emscripten_date_now: () => Date.now(),
      emscripten_get_now: () => performance.now(),
      emscripten_get_heap_max: () => MAXIMUM_PAGES * PAGE,
      emscripten_resize_heap: growTo,
      environ_sizes_get: (count: number, size: number) => {
        module.words[count >> 2] = 0;
        module.words[size >> 2] = 0;
        return 0;
      },
    };
    for (const { name, kind } of WebAssembly.Module.imports(compiled)) {
      if (kind === 'function') system[name] ??= () => ENOSYS;
    }
    const instance = new WebAssembly.Instance(compiled, { env: system, wasi_snapshot_preview1: system });
    // The module's declared interface; WebAssembly's own types know names only.
    const module = new SqliteModule(instance.exports as unknown as SqliteExports, memory);
    module.api.__wasm_call_ctors();
    module.api.sqlite3_initialize();
    return module;
  }

  private refreshViews(): void {
    this.bytes = new Uint8Array(this.memory.buffer);
    this.words = new Int32Array(this.memory.buffer);
  }

  readText(pointer: number, length: number): string {
    const { bytes } = this;
    if (length <= SHORT_TO_READ) {
      let text = '';
      let position = pointer;
      const end = pointer + length;
      for (; position < end; position++) {
        const code = bytes[position] ?? 0;
        if (code > 127) break;
        text += String.fromCharCode(code);
      }
      if (position === end) return text;
    }
    return decoder.decode(bytes.subarray(pointer, pointer + length));
  }

  /** A text that ends with a zero byte, as C keeps it. */
  readZeroEnded(pointer: number): string {
    return this.readText(pointer, this.bytes.indexOf(0, pointer) - pointer);
  }

  /** Writes at most three bytes a character and returns how many it wrote. */
  writeText(text: string, pointer: number): number {
    const { bytes } = this;
    if (text.length <= SHORT_TO_WRITE) {
      let index = 0;
      for (; index < text.length; index++) {
        const code = text.charCodeAt(index);
        if (code > 127) break;
        bytes[pointer + index] = code;
      }
      if (index === text.length) return index;
    }
    return encoder.encodeInto(text, bytes.subarray(pointer, pointer + text.length * 3)).written;
  }

  /** Hands `work` the text as C wants it, and frees it afterwards. */
  withText<T>(text: string, work: (pointer: number) => T): T {
    const pointer = this.api.malloc(text.length * 3 + 1);
    try {
      this.bytes[pointer + this.writeText(text, pointer)] = 0;
      return work(pointer);
    } finally {
      this.api.free(pointer);
    }
  }

  /**
   * Makes JavaScript functions callable from C and returns their addresses.
   *
   * Only functions of a module may stand in the function table, so a module of a few
   * bytes is put together that imports ours and exports them again.
   */
  addressesOf<Name extends string>(callbacks: Record<Name, readonly [Signature, Callback]>): Record<Name, number> {
    const names = Object.keys(callbacks) as Name[];
    const relay = new WebAssembly.Module(relayModule(names.map((name) => callbacks[name][0])));
    const imports = Object.fromEntries(names.map((name, index) => [String(index), callbacks[name][1]]));
    const { exports } = new WebAssembly.Instance(relay, { i: imports });
    const table = this.api.__indirect_function_table;
    const first = table.grow(names.length);
    names.forEach((_, index) => {
      table.set(first + index, exports[String(index)]);
    });
    return Object.fromEntries(names.map((name, index) => [name, first + index])) as Record<Name, number>;
  }
}

type Callback = (...values: never[]) => number;
/** One letter a parameter: i for 32 bits, l for 64. The result always has 32. */
export type Signature = 'i' | 'ii' | 'iii' | 'iiii' | 'iiiii' | 'il' | 'iiil';

const TYPE_CODES: Record<string, number> = { i: 0x7f, l: 0x7e };

function relayModule(signatures: readonly Signature[]): Uint8Array<ArrayBuffer> {
  const named = (index: number) => [String(index).length, ...encoder.encode(String(index))];
  const section = (id: number, entries: readonly number[][]) => {
    const body = [entries.length, ...entries.flat()];
    // Sections longer than 127 bytes need their length in two groups of seven bits.
    return [id, (body.length & 127) | 128, body.length >> 7, ...body];
  };
  return Uint8Array.from([
    ...[0x00, 0x61, 0x73, 0x6d, 0x01, 0x00, 0x00, 0x00],
    ...section(
      1,
      signatures.map((letters) => [
        0x60,
        letters.length,
        ...[...letters].map((letter) => TYPE_CODES[letter] ?? 0),
        1,
        0x7f,
      ]),
    ),
    ...section(
      2,
      signatures.map((_, index) => [1, 0x69, ...named(index), 0, index]),
    ),
    ...section(
      7,
      signatures.map((_, index) => [...named(index), 0, index]),
    ),
  ]);
}
