/**
 * Photographs the app for the README: its first screen, somebody's wallet and an open card.
 *
 *   npm test -- bundles seed && npx tsx --tsconfig tools/tsconfig.json tools/pictures/readme.ts
 */
import { writeFileSync } from 'node:fs';
import { chromium, type Page } from 'playwright-core';
import { PHONE } from '../../e2e/support/journey';
import { signIn } from '../../e2e/support/signIn';
import { serveSite } from '../../e2e/support/site';
import { button } from '../../e2e/support/taps';
import { startBackend } from '../backend/server';
import { ensureChromium } from '../chromium';
import { drawWebp } from './webp';

const FILE = 'docs/orvik.webp';
const WIDTH = 468;
const HEIGHT = Math.round((WIDTH * 844) / 390);
const GAP = 40;
/** Pictures have faded in, and cards have landed. */
const REST_MS = 3000;

async function photograph(page: Page): Promise<string> {
  await page.waitForTimeout(REST_MS);
  return (await page.screenshot()).toString('base64');
}

async function takePhotos(): Promise<void> {
  const backend = await startBackend();
  const site = await serveSite({ isForOnce: true });
  const { port } = new URL(backend.url);
  const browser = await chromium.launch({
    executablePath: ensureChromium(),
    args: [`--host-resolver-rules=MAP api.orvik.test 127.0.0.1:${port}`],
  });
  try {
    const phone = await browser.newContext({ ...PHONE, locale: 'en-SG', timezoneId: 'Asia/Singapore' });
    const page = await phone.newPage();
    await page.goto(site.url);
    const photos = [await photograph(page)];
    await signIn({ page, backend }, 'mira');
    photos.push(await photograph(page));
    await button(page, /^Morrowbean/).click();
    photos.push(await photograph(page));

    const shown = photos.map(
      (photo, index) =>
        `<img src="data:image/png;base64,${photo}" style="position:absolute;left:${index * (WIDTH + GAP)}px;top:0;width:${WIDTH}px;height:${HEIGHT}px;border-radius:48px">`,
    );
    const paper = await browser.newPage();
    const size = { width: photos.length * (WIDTH + GAP) - GAP, height: HEIGHT };
    writeFileSync(FILE, await drawWebp(paper, `<body style="margin:0">${shown.join('')}`, size));
  } finally {
    await Promise.all([browser.close(), site.close(), backend.close()]);
  }
}

takePhotos().catch((cause: unknown) => {
  console.error(cause);
  process.exitCode = 1;
});
