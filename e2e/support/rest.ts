/** Fingers need their time after a tap. Whatever else a journey does, like typing, waits for nothing. */
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';

/** The app takes taps within 300 ms for one. */
const AFTER_TAP_MS = 350;

type Act = (...args: unknown[]) => Promise<unknown>;

const restful = new WeakSet<object>();

/** The kinds of things that can be tapped are the same for all pages, so each kind is taught once. */
export function restAfterTaps(page: Page): void {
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
        try {
          return await act.apply(this, args);
        } finally {
          // Also one that was taken for too slow can have reached the app.
          await wait(AFTER_TAP_MS);
        }
      };
    }
  }
}
