/**
 * How long a person looks at the splash: ten first starts and ten signed-in ones of the bundle
 * that journeys run in, each in a browser process of its own.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import type { Journey } from '../../e2e/support/journey';
import { signIn } from '../../e2e/support/signIn';
import { serveSite } from '../../e2e/support/site';
import { startBackend } from '../backend/server';
import { exportBundle, openProfile } from './support/browser';
import { type Measure, medianOf } from './support/measures';

const STARTS = 10;
const GOALS = { firstScreenMs: 1000, longestTaskMs: 200 };

interface Start {
  shownMs: number;
  longestTaskMs: number;
  scriptKb: number;
}

/** In the page: the moment at which a screen can be seen and no splash lies over it any more. */
const WATCH = `
  globalThis.tasks = [];
  new PerformanceObserver((list) => tasks.push(...list.getEntries().map((task) => task.duration))).observe({ type: 'longtask', buffered: true });
  const look = () => {
    const isShown = document.querySelector('[role=heading]') && !document.querySelector('[data-testid=splash-overlay]');
    if (isShown) globalThis.shownAt = performance.now();
    else requestAnimationFrame(look);
  };
  look();
`;

async function measureStart(page: Page, url: string): Promise<Start> {
  await page.addInitScript(WATCH);
  await page.goto(url);
  await page.waitForFunction('globalThis.shownAt');
  // Tasks are told of a moment after they have ended.
  await page.waitForTimeout(500);
  return page.evaluate(() => {
    const { shownAt, tasks } = globalThis as unknown as { shownAt: number; tasks: number[] };
    const scripts = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('.js'));
    const bytes = scripts.reduce((sum, script) => sum + (script as PerformanceResourceTiming).decodedBodySize, 0);
    return { shownMs: shownAt, longestTaskMs: Math.max(0, ...tasks), scriptKb: bytes / 1024 };
  });
}

const summaryOf = (name: string, starts: readonly Start[]): Measure[] => {
  const times = starts.map(({ shownMs }) => shownMs);
  const detail = `${Math.round(Math.min(...times))} to ${Math.round(Math.max(...times))} ms`;
  return [
    { name: `${name}: shown after`, value: medianOf(times), unit: 'ms', goal: GOALS.firstScreenMs, detail },
    {
      name: `${name}: longest task`,
      value: medianOf(starts.map(({ longestTaskMs }) => longestTaskMs)),
      unit: 'ms',
      goal: GOALS.longestTaskMs,
    },
    { name: `${name}: script`, value: medianOf(starts.map(({ scriptKb }) => scriptKb)), unit: 'KB' },
  ];
};

export async function measure(): Promise<Measure[]> {
  await exportBundle();
  const folder = mkdtempSync(join(tmpdir(), 'orvik-start-'));
  const [site, backend] = await Promise.all([serveSite(), startBackend()]);
  const startOnce = async (profile: string, before?: (journey: Journey) => Promise<void>): Promise<Start> => {
    const browser = await openProfile(join(folder, profile), backend);
    try {
      const page = await browser.newPage();
      const result = await measureStart(page, site.url);
      await before?.({ page, backend });
      return result;
    } finally {
      await browser.close();
    }
  };
  try {
    const first: Start[] = [];
    for (let count = 0; count < STARTS; count += 1) first.push(await startOnce(`new-${count}`));
    await startOnce('member', async (journey) => {
      await signIn(journey, 'mira');
      await journey.page
        .getByRole('button', { name: /^Ostrella/ })
        .first()
        .waitFor();
    });
    const signedIn: Start[] = [];
    for (let count = 0; count < STARTS; count += 1) signedIn.push(await startOnce('member'));
    return [...summaryOf('First start', first), ...summaryOf('Signed-in start', signedIn)];
  } finally {
    await Promise.all([site.close(), backend.close()]);
    rmSync(folder, { recursive: true, force: true });
  }
}
