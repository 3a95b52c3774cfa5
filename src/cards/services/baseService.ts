/** What the card services check, answer and begin late in one way. */
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { VALIDATION } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { isDoneWithin } from '@/core/util/timing';
import { syncNow } from './syncNow';

const log = logger('BaseService');

export abstract class BaseService {
  readonly syncNow = syncNow;
  private initialization: Promise<void> | null = null;
  private isLazy = false;
  private timeoutMs = 30_000;

  /** What a subclass prepares when it is first needed. */
  protected onLazyInitialize(): Promise<void> | void {}

  protected enableLazyInit(timeoutMs?: number): void {
    this.isLazy = true;
    if (timeoutMs) this.timeoutMs = timeoutMs;
  }

  /** Once for all who ask; after a failure the next one tries again. */
  protected async ensureInitialized(): Promise<void> {
    if (!this.isLazy) return;
    this.initialization ??= this.initializeInTime();
    const { initialization } = this;
    try {
      await initialization;
    } catch (cause) {
      if (this.initialization === initialization) this.initialization = null;
      throw cause;
    }
  }

  private async initializeInTime(): Promise<void> {
    try {
      const isDone = await isDoneWithin(this.timeoutMs, Promise.resolve(this.onLazyInitialize()));
      if (!isDone) throw new Error(`Initialization timeout (${this.timeoutMs}ms)`);
    } catch (cause) {
      log.warn(`Lazy init failed: ${this.constructor.name}`, {}, cause);
      throw cause;
    }
  }

  protected validateId(id: unknown, kind: string): asserts id is string {
    if (typeof id === 'string' && id) return;
    const details = { field: `${kind}Id`, value: id };
    throw new AppError({ code: VALIDATION.VALIDATION_REQUIRED, source: Source.VALIDATION, details });
  }

  protected createResponse<Data>(data: Data, success = true, message?: string) {
    return { data, success, message };
  }

  protected handleError(cause: unknown): never {
    throw toAppError(cause);
  }
}
