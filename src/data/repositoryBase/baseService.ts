/**
 * What the app's long-lived services share: a lifecycle that runs once, a health report, an
 * error count and a guarded way to run work. A service that was disposed or failed to start is
 * never started again; each start of a mode builds new ones.
 */
import { AppError } from '@/core/errors/appError';
import { asError } from '@/core/errors/caught';
import { ErrorCategory, ErrorHandler, ErrorSeverity } from '@/core/errors/errorHandler';
import { type Logger, logger } from '@/core/log/logger';
import { isEmail } from '@/core/util/text';

export const ServiceLifecycle = {
  UNINITIALIZED: 'uninitialized',
  INITIALIZING: 'initializing',
  INITIALIZED: 'initialized',
  DISPOSING: 'disposing',
  DISPOSED: 'disposed',
  ERROR: 'error',
} as const;
export type ServiceLifecycle = (typeof ServiceLifecycle)[keyof typeof ServiceLifecycle];

export interface ServiceHealth {
  name: string;
  status: 'healthy' | 'degraded' | 'unhealthy';
  lastCheck: Date;
  lifecycle: ServiceLifecycle;
  isHealthy: boolean;
  uptime: number;
  dependencies: readonly string[];
  errorCount: number;
  details: Record<string, unknown>;
}

const MAX_HEALTHY_ERRORS = 4;
/** A person who closes the passkey sheet is no fault of the service. */
const EXPECTED_CODES: ReadonlySet<string> = new Set(['passkey_user_cancelled', 'passkey_timeout']);

export abstract class BaseService<TConfig = void> {
  private _lifecycle: ServiceLifecycle = ServiceLifecycle.UNINITIALIZED;
  private _initializationTime = 0;
  private _errorCount = 0;
  private _lastError: Error | null = null;
  protected readonly logger: Logger;

  constructor(
    readonly name: string,
    readonly dependencies: readonly string[] = [],
  ) {
    this.logger = logger(name);
  }

  protected abstract onInitialize(config: TConfig): Promise<void> | void;
  protected abstract onDispose(): Promise<void> | void;

  get lifecycle(): ServiceLifecycle {
    return this._lifecycle;
  }

  async initialize(config: TConfig): Promise<void> {
    if (this._lifecycle !== ServiceLifecycle.UNINITIALIZED) {
      this.logger.warn(`Service '${this.name}' is already initialized`);
      return;
    }
    this._lifecycle = ServiceLifecycle.INITIALIZING;
    this._initializationTime = Date.now();
    try {
      await this.onInitialize(config);
      this._lifecycle = ServiceLifecycle.INITIALIZED;
    } catch (cause) {
      this._lifecycle = ServiceLifecycle.ERROR;
      this.recordError(asError(cause));
      throw cause;
    }
  }

  async dispose(): Promise<void> {
    if (this._lifecycle === ServiceLifecycle.DISPOSED) return;
    try {
      await this.onDispose();
      this._lifecycle = ServiceLifecycle.DISPOSED;
    } catch (cause) {
      this.recordError(asError(cause));
      throw cause;
    }
  }

  isInitialized(): boolean {
    return this._lifecycle === ServiceLifecycle.INITIALIZED;
  }

  isHealthy(): boolean {
    return this.isInitialized() && this._errorCount <= MAX_HEALTHY_ERRORS;
  }

  getHealth(): ServiceHealth {
    const isHealthy = this.isHealthy();
    const impaired = this._errorCount > 0 ? 'degraded' : 'unhealthy';
    return {
      name: this.name,
      status: isHealthy ? 'healthy' : impaired,
      lastCheck: new Date(),
      lifecycle: this._lifecycle,
      isHealthy,
      uptime: this._initializationTime ? Date.now() - this._initializationTime : 0,
      dependencies: this.dependencies,
      errorCount: this._errorCount,
      details: { memoryUsage: this.getMemoryUsage(), lastError: this._lastError?.message },
    };
  }

  getMemoryUsage(): unknown {
    return undefined;
  }

  recordError(error: Error): void {
    this._lastError = error;
    this._errorCount += 1;
  }

  resetErrorCount(): void {
    this._errorCount = 0;
    this._lastError = null;
  }

  validateInitialized(): void {
    if (this.isInitialized()) return;
    throw new Error(`Service '${this.name}' is not initialized. Current state: ${this._lifecycle}`);
  }

  validateNotDisposed(): void {
    if (this._lifecycle === ServiceLifecycle.DISPOSED) throw new Error(`Service '${this.name}' has been disposed`);
  }

  protected async safeExecute<T>(work: () => Promise<T> | T, operationName: string): Promise<T> {
    this.validateInitialized();
    try {
      return await work();
    } catch (cause) {
      if (!(cause instanceof AppError && EXPECTED_CODES.has(cause.code))) this.noteFailure(cause, operationName);
      throw cause;
    }
  }

  protected safeExecuteSync<T>(work: () => T, operationName: string): T {
    this.validateInitialized();
    try {
      return work();
    } catch (cause) {
      this.noteFailure(cause, operationName);
      throw cause;
    }
  }

  /** Reports the failure to the central handler, then throws it. */
  protected async handleError(
    error: unknown,
    category: ErrorCategory = ErrorCategory.NETWORK,
    context: Record<string, unknown> = {},
  ): Promise<never> {
    this.recordError(asError(error));
    const handled = await ErrorHandler.handleError(asError(error), category, ErrorSeverity.MEDIUM, {
      feature: this.name,
      ...context,
    });
    throw handled.originalError ?? new Error(handled.message);
  }

  protected async executeWithErrorHandling<T>(
    work: () => Promise<T>,
    category: ErrorCategory,
    action: string,
  ): Promise<T> {
    try {
      return await work();
    } catch (cause) {
      return this.handleError(cause, category, { action });
    }
  }

  private noteFailure(cause: unknown, operationName: string): void {
    const error = asError(cause);
    this.recordError(error);
    this.logger.error(`Error in ${this.name}.${operationName}`, error);
  }
}

/** Counting and batch lookup on top of a subclass's own lookups. */
export abstract class BaseRepository<T, TConfig = void> extends BaseService<TConfig> {
  abstract find(): Promise<readonly T[]>;
  abstract findById(id: string): Promise<T | null | undefined>;

  findByIds(ids: readonly string[]): Promise<T[]> {
    return this.safeExecute(async () => {
      const found = await Promise.all(ids.map((id) => this.findById(id)));
      return found.filter((entity): entity is Awaited<T> & T => entity !== null && entity !== undefined);
    }, 'findByIds');
  }

  count(): Promise<number> {
    return this.safeExecute(async () => (await this.find()).length, 'count');
  }
}

/** Checks arguments before work. */
export abstract class BaseBusinessService<TConfig = void> extends BaseService<TConfig> {
  protected executeWithValidation<T>(work: () => Promise<T>, check: () => void, operationName: string): Promise<T> {
    return this.safeExecute(() => {
      check();
      return work();
    }, operationName);
  }

  protected validateRequired<T>(value: T, label: string): NonNullable<T> {
    if (value === null || value === undefined) throw new Error(`${label} is required`);
    return value;
  }

  protected validateString(value: unknown, label: string): string {
    const text = this.validateRequired(value, label);
    if (typeof text !== 'string' || !text.trim()) throw new Error(`${label} must be a non-empty string`);
    return text.trim();
  }

  protected validateEmail(value: unknown): string {
    const email = this.validateString(value, 'email');
    if (!isEmail(email)) throw new Error('Invalid email format');
    return email;
  }
}
