/** Whether a photo of 12 megapixels follows two fingers without a hitch, on a slow phone. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { moveFingers } from '../../e2e/support/fingers';
import { takePhoto } from '../../e2e/support/pixels';
import { signIn } from '../../e2e/support/signIn';
import { serveSite } from '../../e2e/support/site';
import { button, tap } from '../../e2e/support/taps';
import { startBackend } from '../backend/server';
import { exportBundle, openProfile } from './support/browser';
import { watchFrames } from './support/frames';
import { type Measure, medianOf } from './support/measures';

/**
 * The processor appears four times slower to the page.
 */
const SLOWED_DOWN = 4;
const GOAL_MS = 50;
const ROUNDS = 10;
const PHOTO = { width: 4032, height: 3024 };

async function openEditor(page: Page): Promise<void> {
  await tap(page, /City Library/, button(page, 'Edit'));
  await tap(page, 'Edit', button(page, 'Use your own photo'));
  await tap(page, 'Use your own photo', button(page, 'Choose a photo'));
  const buffer = await takePhoto(page, 'upright', PHOTO);
  // Waited for before the click and not awaited yet: the event comes with the click and would be
  // missed by a wait that began after it.
  const chooser = page.waitForEvent('filechooser');
  await page.waitForTimeout(500);
  await button(page, 'Choose a photo').click();
  await (await chooser).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer });
  await page.getByTestId('crop-frame').waitFor();
  await page.waitForTimeout(1000);
}

async function pinch(page: Page): Promise<void> {
  // Each list is one finger, from its first point to its second. The fingers go from about 122 to
  // 361 points apart.
  await moveFingers(page, [160, 340, 70, 240], [230, 440, 320, 500]);
  // Starts where the first movement ended and brings the fingers back to about 112 apart, so that
  // the photo doesn't grow from round to round.
  await moveFingers(page, [70, 240, 170, 330], [320, 500, 220, 430]);
}

export async function measure(): Promise<Measure[]> {
  await exportBundle();
  const profile = mkdtempSync(join(tmpdir(), 'orvik-bench-'));
  // Started only once the bundle has been exported.
  const [site, backend] = await Promise.all([serveSite(), startBackend()]);
  const context = await openProfile(profile, backend);
  try {
    const page = await context.newPage();
    await page.goto(site.url);
    await signIn({ page, backend }, 'mira');
    await openEditor(page);
    const session = await context.newCDPSession(page);
    // Slowed down only now, so that signing in and choosing the photo run at full speed and just
    // the pinches are measured as on a slow phone.
    await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWED_DOWN });
    const longest: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      // The longest frame of each round; the median of the ten is reported and the worst goes into
      // the detail.
      longest.push(Math.max(...(await watchFrames(page, () => pinch(page)))));
    }
    const detail = `of ${ROUNDS} rounds the one in the middle, the worst ${Math.max(...longest).toFixed(0)} ms`;
    return [{ name: 'Longest frame of a pinch', value: medianOf(longest), unit: 'ms', goal: GOAL_MS, detail }];
  } finally {
    // The browser goes first, as it still uses both servers and the profile folder.
    await context.close();
    await Promise.all([site.close(), backend.close()]);
    rmSync(profile, { recursive: true });
  }
}
