/**
 * Spares a host that keeps failing an endpoint, and the callers the wait for it: after five
 * failed calls none is let through for a minute, then the next ones show whether it recovered.
 */
import { AppError, Source } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import { clock } from '@/platform/clock';

const CircuitState = { CLOSED: 'closed', OPEN: 'open', HALF_OPEN: 'half-open' } as const;
export type CircuitState = (typeof CircuitState)[keyof typeof CircuitState];

export interface CircuitBreakerConfig {
  failureThreshold: number;
  /** Milliseconds. */
  recoveryTimeout: number;
  /** Successes after the recovery time that close the circuit again. */
  successThreshold: number;
}

export class CircuitBreaker {
  private state: CircuitState = CircuitState.CLOSED;
  private failureCount = 0;
  private successCount = 0;
  private lastFailureTime = 0;

  constructor(private readonly config: CircuitBreakerConfig) {}

  isOpen(): boolean {
    return this.state === CircuitState.OPEN && this.remainingMs() > 0;
  }

  getState(): CircuitState {
    return this.state;
  }

  reset(): void {
    this.state = CircuitState.CLOSED;
    this.failureCount = 0;
    this.successCount = 0;
    this.lastFailureTime = 0;
  }

  async execute<T>(operation: () => Promise<T>, countsAsFailure: (error: unknown) => boolean = () => true): Promise<T> {
    if (this.isOpen()) {
      throw new AppError({
        code: NETWORK.REQUEST_CIRCUIT_OPEN,
        source: Source.TRANSPORT,
        details: { remainingMs: this.remainingMs() },
      });
    }
    if (this.state === CircuitState.OPEN) {
      this.state = CircuitState.HALF_OPEN;
      this.successCount = 0;
    }
    try {
      const result = await operation();
      this.onSuccess();
      return result;
    } catch (cause) {
      if (countsAsFailure(cause)) this.onFailure();
      throw cause;
    }
  }

  private remainingMs(): number {
    return this.config.recoveryTimeout - (clock.monotonic() - this.lastFailureTime);
  }

  private onSuccess(): void {
    this.failureCount = 0;
    if (this.state !== CircuitState.HALF_OPEN) return;
    this.successCount += 1;
    if (this.successCount >= this.config.successThreshold) this.state = CircuitState.CLOSED;
  }

  /** The count survives the recovery time, so a first failure after it opens the circuit again. */
  private onFailure(): void {
    this.failureCount += 1;
    this.lastFailureTime = clock.monotonic();
    if (this.failureCount >= this.config.failureThreshold) this.state = CircuitState.OPEN;
  }
}
