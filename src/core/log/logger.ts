/**
 * Named loggers of the components.
 *
 * Calls at or above the threshold go to the output, which is set in development only. What
 * lasts is the error record: an unexpected error becomes an application event while the
 * signed-in mode has its recorder set, at most once in five minutes for the same error, so
 * that a burst cannot push real events out of their store.
 */
import { isNoisy } from '@/core/errors/actionErrors';
import { getText, isError, isObject, type PlainObject } from '@/core/util/objects';
import { clock } from '@/platform/clock';

const LEVELS = { debug: 0, info: 1, warn: 2, error: 3 } as const;
type LogLevel = keyof typeof LEVELS;

const MUTED_SERVICES: ReadonlySet<string> = new Set([
  'Reminders',
  'SyncStateManager',
  'RemoteProviderRegistry',
  'CardMasterRepositoryService',
  'PlaceRepositoryService',
  'CardRepositoryService',
]);

const REPEAT_WINDOW_MS = 300_000;
const MAX_REMEMBERED = 500;
const MAX_MESSAGE_LENGTH = 1000;
const MAX_STACK_LENGTH = 2000;

export interface ErrorRecord {
  readonly object: 'system';
  readonly action: 'error.high';
  readonly data: {
    readonly message: string;
    readonly error?: { readonly name: string; readonly message: string; readonly stack?: string };
    readonly diagnostics?: PlainObject;
    readonly priority: 'high';
    readonly topic: 'error';
    readonly service: string;
  };
  readonly occurredAt: Date;
}

type ErrorRecorder = (record: ErrorRecord) => Promise<unknown>;
type LogOutput = (level: LogLevel, service: string, message: string, context?: PlainObject, error?: Error) => void;

let threshold: LogLevel = 'warn';
let output: LogOutput | null = null;
let recorder: ErrorRecorder | null = null;
/** When an error was last recorded, by its key, oldest key first. */
const recordedAt = new Map<string, number>();

export function setLogLevel(level: LogLevel): void {
  threshold = level;
}

export function getLogLevel(): LogLevel {
  return threshold;
}

/** For development: without an output nothing is printed. */
export function setLogOutput(next: LogOutput | null): void {
  output = next;
}

/** Called by the signed-in mode at its start, and with null at its end: without it errors are not kept. */
export function setErrorRecorder(next: ErrorRecorder | null): void {
  recorder = next;
}

function cut(text: string, length: number): string {
  return text.length <= length ? text : `${text.slice(0, length)}…[+${text.length - length} chars]`;
}

function buildRecord(service: string, message: string, context?: PlainObject, error?: Error): ErrorRecord {
  const errorMessage = cut(String(error?.message ?? ''), MAX_MESSAGE_LENGTH);
  return {
    object: 'system',
    action: 'error.high',
    data: {
      message: `${service}: ${message}`,
      ...(error && {
        error: {
          name: error.name,
          message: errorMessage,
          ...(error.stack && { stack: cut(error.stack, MAX_STACK_LENGTH) }),
        },
      }),
      ...(error
        ? { diagnostics: { ...context, errorName: error.name, errorMessage } }
        : context && { diagnostics: context }),
      priority: 'high',
      topic: 'error',
      service,
    },
    occurredAt: new Date(),
  };
}

function makeRoom(now: number): void {
  if (recordedAt.size < MAX_REMEMBERED) return;
  for (const [key, time] of recordedAt) {
    if (now - time >= REPEAT_WINDOW_MS) recordedAt.delete(key);
  }
  const [oldest] = recordedAt.keys();
  if (oldest !== undefined && recordedAt.size >= MAX_REMEMBERED) recordedAt.delete(oldest);
}

async function record(service: string, message: string, context?: PlainObject, error?: Error): Promise<void> {
  if (!recorder) return;
  const errorKey = error ? `|${error.name}:${String(error.message).slice(0, 40)}` : '';
  const key = `${service}:${message.slice(0, 80)}${errorKey}`;
  const now = clock.monotonic();
  if (now - (recordedAt.get(key) ?? Number.NEGATIVE_INFINITY) < REPEAT_WINDOW_MS) return;
  // Marked before the write, so that the rest of a burst is already known as a repetition.
  makeRoom(now);
  recordedAt.set(key, now);
  try {
    await recorder(buildRecord(service, message, context, error));
  } catch {
    // Logging the failure would come back here; the next such error tries again.
    recordedAt.delete(key);
  }
}

export class Logger {
  constructor(readonly name: string) {}

  debug(message: string, context?: unknown, error?: unknown): void {
    this.log('debug', message, context, error);
  }

  info(message: string, context?: unknown, error?: unknown): void {
    this.log('info', message, context, error);
  }

  warn(message: string, context?: unknown, error?: unknown): void {
    this.log('warn', message, context, error);
  }

  /** The error may also stand in the place of the context. */
  error(message: string, context?: unknown, error?: unknown): void {
    this.log('error', message, context, error);
  }

  log(level: LogLevel, message: string, context?: unknown, error?: unknown): void {
    if (LEVELS[level] < LEVELS[threshold] || MUTED_SERVICES.has(this.name)) return;
    const facts = isObject(context) ? context : undefined;
    const cause = error === undefined ? context : error;
    const failure = isError(cause) ? cause : undefined;
    output?.(level, this.name, message, facts, failure);
    if (level !== 'error') return;
    const code = getText(facts, 'code') ?? getText(failure, 'code');
    if (code !== undefined && isNoisy(code)) return;
    void record(this.name, message, facts, failure);
  }
}

export function logger(name: string): Logger {
  return new Logger(name);
}
