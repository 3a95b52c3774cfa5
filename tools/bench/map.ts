/** Whether the map of a brand with 2,000 stores moves without a hitch under a finger and a wheel. */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { drawTile } from '../backend/map/tile';
import { ensureChromium } from '../chromium';
import { bundle } from './support/bundle';
import { watchFrames } from './support/frames';
import { type Measure, medianOf } from './support/measures';

const GOAL_MS = 50;
/** Others work on the machine, too. */
const ROUNDS = 5;
const SIZE = { width: 390, height: 844 };
/**
 * Catches look, zoom, column and row, in the order in which `open` takes them apart.
 */
const TILE = /\/tiles\/(light|dark)\/(\d+)\/(\d+)\/(\d+)\.svg$/;
const MARKER = '[role=button]';

async function open(page: Page, script: string): Promise<void> {
  // Every request is answered here, so no network has a part in the times. What is not a light
  // tile gets the empty page with the root that the script draws into.
  await page.route('**/*', (route) => {
    // An address that doesn't match gives an empty list, which leaves the look undefined.
    const [, look, ...place] = TILE.exec(route.request().url()) ?? [];
    const [zoom = 0, column = 0, row = 0] = place.map(Number);
    if (look !== 'light')
      return route.fulfill({ contentType: 'text/html', body: '<!doctype html><div id="root"></div>' });
    return route.fulfill({ contentType: 'image/svg+xml', body: drawTile(zoom, column, row, look) });
  });
  await page.goto('http://map.test/');
  // Added after the page has loaded, since the script looks for the root as soon as it runs.
  await page.addScriptTag({ content: script });
  await page.locator(MARKER).first().waitFor();
  // Lets the first drawing come to rest, so that it is not counted as a slow frame of the first
  // movement.
  await page.waitForTimeout(2000);
}

/** Back and forth, so that the map always has stores in sight. */
async function pan(page: Page): Promise<void> {
  // Each drag starts at the same point and the four cancel out. They end between 45 and 345 across
  // and 160 and 680 down, inside the window.
  for (const step of [-1, 1, -1, 1]) {
    await page.mouse.move(195, 420);
    await page.mouse.down();
    await page.mouse.move(195 + step * 150, 420 + step * 260, { steps: 20 });
    await page.mouse.up();
    // Waits within the watched time, so that what the map still does after the finger is lifted
    // counts, too.
    await page.waitForTimeout(700);
  }
}

async function zoom(page: Page): Promise<void> {
  // The turns add up to zero, so that rounds start alike. The wheel acts where the pointer was
  // left, which is where `pan` ended.
  for (const turn of [-300, -300, 300, 300, 300, -300]) {
    await page.mouse.wheel(0, turn);
    await page.waitForTimeout(700);
  }
}

export async function measure(): Promise<Measure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvik-bench-'));
  const browser = await chromium.launch({ executablePath: ensureChromium() });
  try {
    const file = join(folder, 'map.js');
    await bundle('tools/bench/map/entry.tsx', file);
    const page = await browser.newPage({ viewport: SIZE });
    await open(page, readFileSync(file, 'utf8'));
    const drawn = await page.locator(MARKER).count();
    const measures: Measure[] = [];
    for (const [name, move] of [
      ['Longest frame while the map is moved', pan],
      ['Longest frame while it is zoomed', zoom],
    ] as const) {
      const longest: number[] = [];
      for (let round = 0; round < ROUNDS; round += 1) {
        // One slow frame is enough to be felt, so a round counts by its longest. The median of the
        // rounds then passes over a single disturbance.
        longest.push(Math.max(...(await watchFrames(page, () => move(page)))));
      }
      const detail = `of ${ROUNDS} rounds the one in the middle, the worst ${Math.max(...longest).toFixed(0)} ms; ${drawn} markers`;
      measures.push({ name, value: medianOf(longest), unit: 'ms', goal: GOAL_MS, detail });
    }
    return measures;
  } finally {
    await browser.close();
    rmSync(folder, { recursive: true });
  }
}
