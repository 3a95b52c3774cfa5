/** A card with hundreds of offers: how soon the first one stands there, and whether turning the pages stumbles. */
import type { Page } from 'playwright-core';
import { hearNumber } from './browser';
import { describeFrames, watchFrames } from './frames';
import { type Measure, medianOf } from './measures';

const OPENINGS = 5;
const PAGES = 20;
const GUARD_MS = 350;
const GOALS = { openMs: 300, frameMs: 50 };

const OPENED = 'opened after';

/** In the page: the time from the finger's leaving the widget to the first frame with an offer in sight. */
const WATCH_OPENING = `
  addEventListener('pointerup', () => {
    const releasedAt = performance.now();
    const look = () => {
      const offer = document.querySelector('[data-testid=use-offer]');
      // Also there before it is opened, out of sight.
      if (offer?.checkVisibility({ visibilityProperty: true }) && offer.getBoundingClientRect().top < innerHeight) console.info('${OPENED}', performance.now() - releasedAt);
      else requestAnimationFrame(look);
    };
    look();
  }, { once: true, capture: true });
`;

async function open(page: Page): Promise<number> {
  await page.evaluate(WATCH_OPENING);
  const widget = page.getByRole('button', { name: /^Offers/ }).last();
  const time = await hearNumber(page, OPENED, () => widget.tap());
  await page.waitForTimeout(2 * GUARD_MS);
  return time;
}

/** By finger, as the pager takes it. */
async function turnPage(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y: 300 }] });
  await touch('touchStart', 330);
  for (let x = 300; x > 60; x -= 30) {
    await touch('touchMove', x);
    await page.waitForTimeout(16);
  }
  await touch('touchEnd');
  await page.waitForTimeout(GUARD_MS);
}

/** The wallet is in front; afterwards the card is. */
export async function measureOffers(page: Page): Promise<Measure[]> {
  await page
    .getByRole('button', { name: /^Cinevane/ })
    .first()
    .tap();
  await page
    .getByRole('button', { name: /^Offers/ })
    .last()
    .waitFor();
  await page.waitForTimeout(2000);
  const openings: number[] = [];
  for (let count = 0; count < OPENINGS; count += 1) {
    if (count > 0) {
      await page.keyboard.press('Escape');
      await page.waitForTimeout(3 * GUARD_MS);
    }
    openings.push(await open(page));
  }
  const frames = await watchFrames(page, async () => {
    for (let count = 0; count < PAGES; count += 1) await turnPage(page);
  });
  await page.keyboard.press('Escape');
  return [
    {
      name: 'Tap on a widget to the first of 300 offers',
      value: medianOf(openings),
      unit: 'ms',
      goal: GOALS.openMs,
      detail: `the first ${Math.round(openings[0] ?? 0)} ms`,
    },
    {
      name: 'Longest frame while turning offers',
      value: Math.max(...frames),
      unit: 'ms',
      goal: GOALS.frameMs,
      detail: describeFrames(frames),
    },
  ];
}
