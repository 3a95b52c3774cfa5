/**
 * The wallet of somebody with 500 cards of 80 brands, in a browser that is slowed down to a phone:
 * how soon the cards stand there, whether scrolling stumbles, how soon a tapped card moves and
 * shows its code, and what a hundred opened cards leave in memory.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { CDPSession, Page } from 'playwright-core';
import { enterCode, enterNumber } from '../../e2e/support/signIn';
import { serveSite } from '../../e2e/support/site';
import { tap } from '../../e2e/support/taps';
import { startBackend } from '../backend/server';
import { CROWD, crowd } from '../backend/world/crowd';
import { exportBundle, hearNumber, openProfile } from './support/browser';
import { describeFrames, watchFrames } from './support/frames';
import { type Measure, medianOf } from './support/measures';
import { measureOffers } from './support/offers';

const SLOWED_DOWN = 4;
const STARTS = 5;
const TAPS = 10;
const OPENINGS = 100;
const GUARD_MS = 350;
const GOALS = { listMs: 1500, frameMs: 50, answerMs: 100, codeMs: 600, memoryMb: 5 };

const LISTED = 'listed after';
const ANSWERED = 'answered after';
const READABLE = 'readable after';

/** In the page: says when the first cards can be seen. */
const WATCH_LIST = `
  const watch = () => {
    const faces = [...document.querySelectorAll('[role=button] img')].filter((image) => image.complete && image.naturalWidth > 0);
    if (faces.length > 1 && !document.querySelector('[data-testid=splash-overlay]')) console.info('${LISTED}', performance.now());
    else requestAnimationFrame(watch);
  };
  watch();
`;

/**
 * In the page: the time from the finger's leaving a card to the first frame in which it is elsewhere. What can be read
 * when a frame begins is what the frame before has drawn.
 */
const WATCH_TAP = `
  addEventListener('pointerup', () => {
    const releasedAt = performance.now();
    let drawnAt = releasedAt;
    let place = '';
    const look = () => {
      const ghost = document.querySelector('[data-testid=morph-ghost]');
      const now = ghost && getComputedStyle(ghost).opacity === '1' ? getComputedStyle(ghost).transform : '';
      if (place && now && now !== place) console.info('${ANSWERED}', drawnAt - releasedAt);
      else {
        place = place || now;
        drawnAt = performance.now();
        requestAnimationFrame(look);
      }
    };
    look();
  }, { once: true, capture: true });
`;

/** In the page: the time from the finger's leaving a card to the first frame in which a till could read its code. */
const WATCH_CODE = `
  addEventListener('pointerup', () => {
    const releasedAt = performance.now();
    const isReadable = () => {
      const code = document.querySelector('[data-testid=card-stage] [role=img]:has(svg)');
      const ghost = document.querySelector('[data-testid=morph-ghost]');
      // As good as flat, and nothing in flight before it.
      return code?.checkVisibility({ opacityProperty: true }) && code.getBoundingClientRect().width > 0.9 * code.offsetWidth
        && !(ghost && getComputedStyle(ghost).opacity !== '0');
    };
    const look = () => {
      if (isReadable()) console.info('${READABLE}', performance.now() - releasedAt);
      else requestAnimationFrame(look);
    };
    look();
  }, { once: true, capture: true });
`;

async function slowDown(page: Page): Promise<CDPSession> {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWED_DOWN });
  return session;
}

async function scrollThrough(page: Page): Promise<readonly number[]> {
  const { width, height } = page.viewportSize() ?? { width: 0, height: 0 };
  await page.mouse.move(width / 2, height / 2);
  const frames = await watchFrames(page, async () => {
    for (let isAtEnd = false; !isAtEnd; ) {
      await page.mouse.wheel(0, height);
      await page.waitForTimeout(100);
      const count = await page.getByText(/^\d{3} cards$/).boundingBox();
      isAtEnd = count !== null && count.y < height;
    }
  });
  // The header, which tells that the wallet is in front, comes back at the top.
  while (!(await page.getByRole('heading', { name: 'Wallet' }).isVisible())) await page.mouse.wheel(0, -100 * height);
  return frames;
}

/** Somewhere on the first card that is wholly in sight. */
const tapCard = (page: Page): Promise<void> => page.touchscreen.tap(195, 200);

async function close(page: Page): Promise<void> {
  await page.getByRole('heading', { name: 'Wallet' }).waitFor({ state: 'hidden' });
  await page.getByTestId('morph-layer').waitFor({ state: 'detached' });
  // A second tap so soon is taken for a slip of the finger.
  await page.waitForTimeout(GUARD_MS);
  // The bar swings for a second, far below what anybody sees, and a click would wait for that.
  await tap(page, 'Back', page.getByRole('heading', { name: 'Wallet' }), (back) =>
    back.click({ force: true, timeout: 1000 }),
  );
  await page.getByTestId('morph-layer').waitFor({ state: 'detached' });
}

/** What a watcher in the page measures of each tap on a card. */
async function timeTaps(page: Page, watch: string, name: string): Promise<number[]> {
  const times: number[] = [];
  for (let count = 0; count < TAPS; count += 1) {
    await page.evaluate(watch);
    times.push(await hearNumber(page, name, () => tapCard(page)));
    await close(page);
  }
  return times;
}

async function usedMemory(session: CDPSession): Promise<number> {
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  return usedSize / 2 ** 20;
}

export async function measure(): Promise<Measure[]> {
  await exportBundle();
  const profile = mkdtempSync(join(tmpdir(), 'orvik-wallet-'));
  const [site, backend] = await Promise.all([serveSite(), startBackend()]);
  for (const { row, owner } of crowd()) backend.records.put(row, owner);
  try {
    const first = await openProfile(profile, backend);
    const page = await first.newPage();
    await page.goto(site.url);
    await enterNumber({ page, backend }, CROWD.mobile);
    await enterCode({ page, backend }, CROWD.mobile);
    await page.getByText(/^\d{3} cards$/).waitFor({ state: 'attached' });
    await first.close();

    const starts: number[] = [];
    for (let count = 0; count < STARTS; count += 1) {
      const again = await openProfile(profile, backend);
      const signedIn = await again.newPage();
      await slowDown(signedIn);
      await signedIn.addInitScript(WATCH_LIST);
      starts.push(await hearNumber(signedIn, LISTED, () => signedIn.goto(site.url)));
      await again.close();
    }
    return [
      { name: 'Signed-in start to the list', value: medianOf(starts), unit: 'ms', goal: GOALS.listMs },
      ...(await measureUse(profile, backend, site.url)),
    ];
  } finally {
    await Promise.all([site.close(), backend.close()]);
    rmSync(profile, { recursive: true, force: true });
  }
}

async function measureUse(
  profile: string,
  backend: Parameters<typeof openProfile>[1],
  url: string,
): Promise<Measure[]> {
  const browser = await openProfile(profile, backend);
  try {
    const page = await browser.newPage();
    await page.goto(url);
    await page.getByRole('heading', { name: 'Wallet' }).waitFor();
    const session = await slowDown(page);
    await page.waitForTimeout(3000);

    const answers = await timeTaps(page, WATCH_TAP, ANSWERED);
    const slowCodes = await timeTaps(page, WATCH_CODE, READABLE);
    const frames = await scrollThrough(page);
    const offers = await measureOffers(page);
    await close(page);

    await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    const codes = await timeTaps(page, WATCH_CODE, READABLE);
    // Last: the browser's own tidying up takes compiled functions along.
    const before = await usedMemory(session);
    for (let count = 0; count < OPENINGS; count += 1) {
      await tapCard(page);
      await close(page);
    }
    const left = (await usedMemory(session)) - before;
    return [
      ...offers,
      {
        name: 'Tap to the first moving frame',
        value: medianOf(answers),
        unit: 'ms',
        goal: GOALS.answerMs,
        detail: `the first ${Math.round(answers[0] ?? 0)}, the slowest ${Math.round(Math.max(...answers))} ms`,
      },
      {
        name: 'Tap to the code, at full speed',
        value: medianOf(codes),
        unit: 'ms',
        goal: GOALS.codeMs,
        detail: `the slowest ${Math.round(Math.max(...codes))} ms; slowed down ${Math.round(medianOf(slowCodes))} ms`,
      },
      {
        name: 'Longest frame while scrolling',
        value: Math.max(...frames),
        unit: 'ms',
        goal: GOALS.frameMs,
        detail: describeFrames(frames),
      },
      { name: `Memory left by ${OPENINGS} openings`, value: left, unit: 'MB', goal: GOALS.memoryMb },
    ];
  } finally {
    await browser.close();
  }
}
