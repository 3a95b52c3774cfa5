/** Fingers need their time from one tap to the next. Whatever else a journey does waits for nothing. */
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';

/** The app takes taps within 300 ms for one. */
const BETWEEN_TAPS_MS = 350;

type Act = (...args: unknown[]) => Promise<unknown>;

let tappedAt = Number.NEGATIVE_INFINITY;
const restful = new WeakSet<object>();

/** The kinds of things that can be tapped are the same for all pages, so each kind is taught once. */
export function restBetweenTaps(page: Page): void {
  for (const [tappable, ways] of [
    [page.locator('html'), ['click', 'dblclick', 'press']],
    [page.keyboard, ['press']],
    [page.mouse, ['click']],
  ] as const) {
    const kind: Record<string, Act> = Object.getPrototypeOf(tappable);
    if (restful.has(kind)) continue;
    restful.add(kind);
    for (const way of ways) {
      const act = kind[way] as Act;
      kind[way] = async function (...args) {
        await wait(Math.max(0, tappedAt + BETWEEN_TAPS_MS - performance.now()));
        try {
          return await act.apply(this, args);
        } finally {
          tappedAt = performance.now();
        }
      };
    }
  }
}
