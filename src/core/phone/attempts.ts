/**
 * How often codes were asked for, by number, for as long as the app runs. It only counts: whoever sends
 * codes asks before, and records what was sent.
 */
import { AppError } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import { normalizePhoneNumber } from './phoneValidation';

const MOST_NUMBERS = 100;
const MOST_ATTEMPTS = 3;
const WINDOW_MINUTES = 60;

interface Attempt {
  readonly timestamp: number;
}

class PhoneRateLimiter {
  private readonly attempts = new Map<string, readonly Attempt[]>();

  isRateLimited(number: string, maxAttempts = MOST_ATTEMPTS, windowMinutes = WINDOW_MINUTES): boolean {
    const key = normalizePhoneNumber(number);
    const recent = this.recent(key, windowMinutes);
    if (recent.length > 0) this.attempts.set(key, recent);
    else this.attempts.delete(key);
    return recent.length >= maxAttempts;
  }

  recordAttempt(number: string, windowMinutes = WINDOW_MINUTES): void {
    const key = normalizePhoneNumber(number);
    this.attempts.set(key, [...this.recent(key, windowMinutes), { timestamp: Date.now() }]);
    if (this.attempts.size > MOST_NUMBERS) this.attempts.delete(this.findOldestKey());
  }

  /** Seconds until the first attempt no longer counts. */
  getRetryAfter(number: string, windowMinutes = WINDOW_MINUTES): number {
    const [first] = this.attempts.get(normalizePhoneNumber(number)) ?? [];
    const leftMs = first ? first.timestamp + windowMinutes * 60_000 - Date.now() : 0;
    return Math.max(0, Math.ceil(leftMs / 1000));
  }

  getAttemptCount(number: string, windowMinutes = WINDOW_MINUTES): number {
    return this.recent(normalizePhoneNumber(number), windowMinutes).length;
  }

  clearAttempts(number: string): void {
    this.attempts.delete(normalizePhoneNumber(number));
  }

  clearAll(): void {
    this.attempts.clear();
  }

  private recent(key: string, windowMinutes: number): readonly Attempt[] {
    const since = Date.now() - windowMinutes * 60_000;
    return (this.attempts.get(key) ?? []).filter(({ timestamp }) => timestamp > since);
  }

  private findOldestKey(): string {
    const firsts = [...this.attempts].map(
      ([key, [first]]) => [key, first?.timestamp ?? Number.POSITIVE_INFINITY] as const,
    );
    return firsts.reduce((oldest, entry) => (entry[1] < oldest[1] ? entry : oldest))[0];
  }
}

export const phoneRateLimiter = new PhoneRateLimiter();

/** Every code that people ask for is sent this way, so that nobody can have a number flooded with them. */
export async function sendWithinLimit<Answer>(number: string, send: () => Promise<Answer>): Promise<Answer> {
  if (phoneRateLimiter.isRateLimited(number)) {
    const retryAfterMs = phoneRateLimiter.getRetryAfter(number) * 1000;
    throw new AppError({ code: NETWORK.REQUEST_RATE_LIMITED, details: { retryAfterMs } });
  }
  const answer = await send();
  phoneRateLimiter.recordAttempt(number);
  return answer;
}
