import { logger } from '@/core/log/logger';

const log = logger('ServiceRegistry');

/** From the start of a mode to its end: whatever must stop with the mode is told here when it begins. */
export class Lifetime {
  private readonly controller = new AbortController();
  private stops: ReadonlyArray<() => unknown> = [];
  private ended: Promise<unknown> = Promise.resolve();

  /** For work that can be called off. */
  get signal(): AbortSignal {
    return this.controller.signal;
  }

  get isOver(): boolean {
    return this.signal.aborted;
  }

  /** Fails when the mode has ended. */
  check(): void {
    if (this.isOver) throw new Error('The mode has ended');
  }

  /** Waits for the work, and fails when the mode has ended meanwhile. */
  async wait<T>(work: Promise<T>): Promise<T> {
    const result = await work;
    this.check();
    return result;
  }

  /** What begins after the end is stopped at once. */
  atEnd(...stops: ReadonlyArray<() => unknown>): void {
    this.stops = [...this.stops, ...stops];
    if (this.isOver) void this.end();
  }

  /** Calls everything at once. Settles when all that takes its time has ended, also at a later call, and never fails. */
  async end(): Promise<void> {
    this.controller.abort();
    const { stops } = this;
    this.stops = [];
    const end = async (stop: () => unknown): Promise<void> => {
      try {
        await stop();
      } catch (cause) {
        log.warn('Something of an ended mode may go on', {}, cause);
      }
    };
    this.ended = Promise.all([this.ended, ...stops.map(end)]);
    await this.ended;
  }
}

/** Runs every step, whatever becomes of the others, and then fails with the first failure. */
export async function runAll(steps: ReadonlyArray<() => unknown>): Promise<void> {
  const failures: unknown[] = [];
  for (const step of steps) {
    try {
      await step();
    } catch (cause) {
      failures.push(cause);
    }
  }
  if (failures.length > 0) throw failures[0];
}

type Disposable = { dispose(): unknown };

const isDisposable = (service: unknown): service is Disposable =>
  typeof service === 'object' && service !== null && 'dispose' in service && typeof service.dispose === 'function';

/** Starts the end of each service that has one. Some take their time, and nobody waits for them. */
export function disposeServices(services: readonly unknown[], failureMessage: string): void {
  const end = async (service: Disposable): Promise<void> => {
    try {
      await service.dispose();
    } catch (cause) {
      log.warn(failureMessage, {}, cause);
    }
  };
  for (const service of services.filter(isDisposable)) void end(service);
}
