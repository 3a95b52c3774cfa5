import type { Page } from 'playwright-core';

type Way = readonly [x: number, y: number, toX: number, toY: number];
const STEPS = 10;

/** Puts fingers on the screen, moves each its way, and lifts them. */
export async function moveFingers(page: Page, ...ways: readonly Way[]): Promise<void> {
  const phone = await page.context().newCDPSession(page);
  const at = (share: number) =>
    ways.map(([x, y, toX, toY], id) => ({ id, x: x + (toX - x) * share, y: y + (toY - y) * share }));
  await phone.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
  for (let step = 1; step <= STEPS; step += 1) {
    await phone.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(step / STEPS) });
    // As often as a phone tells of them.
    await page.waitForTimeout(16);
  }
  await phone.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await phone.detach();
}
