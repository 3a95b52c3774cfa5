import { delay } from '@/core/util/timing';
import { clock } from '@/platform/clock';
import type { RateLimit } from './types';

const WINDOW_MS = 1000;

/** Lets at most a burst of requests start within any second; the others wait for their turn. */
export class RateLimiter {
  private timestamps: number[] = [];
  private readonly burstSize: number;

  constructor({ requestsPerSecond, burstSize = requestsPerSecond }: RateLimit) {
    this.burstSize = burstSize;
  }

  async waitIfNeeded(): Promise<void> {
    for (;;) {
      const now = clock.monotonic();
      this.timestamps = this.timestamps.filter((time) => now - time < WINDOW_MS);
      const [oldest] = this.timestamps;
      if (oldest === undefined || this.timestamps.length < this.burstSize) {
        this.timestamps.push(now);
        return;
      }
      await delay(Math.ceil(WINDOW_MS - (now - oldest)));
    }
  }
}
