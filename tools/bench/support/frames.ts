/** How evenly a page moves. */
import type { Page } from 'playwright-core';

/** In the page: the gaps between frames, until somebody asks for them. */
const WATCH_FRAMES = `
  globalThis.frames = [];
  let last = performance.now();
  const next = (now) => {
    if (!globalThis.frames) return;
    frames.push(now - last);
    last = now;
    requestAnimationFrame(next);
  };
  requestAnimationFrame(next);
`;

/** Each frame's time during some work, in milliseconds. */
export async function watchFrames(page: Page, work: () => Promise<void>): Promise<number[]> {
  await page.evaluate(WATCH_FRAMES);
  await work();
  return page.evaluate(() => {
    const { frames } = globalThis as unknown as { frames: number[] };
    Object.assign(globalThis, { frames: undefined });
    return frames;
  });
}

/** Two frames of a phone's screen: whoever looks closely sees the gap. */
const SEEN_MS = 34;

/** One frame can be the browser's own tidying up, so that the longest alone says little. */
export const describeFrames = (frames: readonly number[]): string =>
  `${frames.filter((time) => time > SEEN_MS).length} of ${frames.length} frames above ${SEEN_MS} ms`;
