/**
 * A journey: the exported app in a real browser at phone size, against a backend of its own.
 *
 * The bundle calls its backend by one fixed name; the browser leads that name to whatever
 * port this journey's backend got.
 */
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { type Backend, startBackend } from '../../tools/backend/server';
import { findChromium } from '../../tools/chromium';
import { type Site, serveSite } from './site';

const FAILURES = join(__dirname, '../../test-results');
/** What the phones of most people let the app do; where they are is for a few journeys. */
export const ALLOWED = ['notifications', 'camera', 'clipboard-read', 'clipboard-write'] as const;

export const PHONE: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
  locale: 'en-GB',
  timezoneId: 'Europe/Berlin',
  // The browser refuses all others. Who has answered is not asked by the app either.
  permissions: [...ALLOWED],
};

export interface Journey {
  page: Page;
  backend: Backend;
}

/** The app takes taps within 300 ms for one, and no fingers are quicker. */
const BETWEEN_TAPS_MS = 350;

/** A phone lives for half a minute here: to optimise its script costs more than that saves, and all cores are busy. */
const PLAIN_SCRIPT = '--js-flags=--no-opt --no-maglev --single-threaded --liftoff-only';

/** What the journeys of a file share, since a browser takes a second of all cores to start. */
interface Ground {
  site: Site;
  browser: Browser;
  /** Where the browser looks for the backend of each of them. */
  port: number;
}

let ground: Ground | undefined;

async function openGround(backend: Backend): Promise<Ground> {
  const port = Number(new URL(backend.url).port);
  const browser = chromium.launch({
    executablePath: findChromium(),
    slowMo: BETWEEN_TAPS_MS,
    // As on a laptop with a mouse. Phones have none that take room.
    ignoreDefaultArgs: ['--hide-scrollbars'],
    args: [PLAIN_SCRIPT, `--host-resolver-rules=MAP api.orvik.test 127.0.0.1:${port}`],
  });
  return { site: await serveSite({ isForOnce: true }), browser: await browser, port };
}

async function closeGround(): Promise<void> {
  const { site, browser } = ground ?? {};
  ground = undefined;
  await Promise.all([browser?.close(), site?.close()]);
}

async function travel(
  site: Site,
  backend: Backend,
  browser: Browser,
  name: string,
  options: BrowserContextOptions,
  run: (journey: Journey) => Promise<void>,
) {
  const page = await (await browser.newContext({ ...PHONE, ...options })).newPage();
  // A link to elsewhere opens a tab, behind which the browser draws one frame of the app a second.
  page.on('popup', (elsewhere) => {
    const isBack = elsewhere.close().then(() => page.bringToFront());
    // The journey can end first, and the browser with it.
    isBack.catch(() => undefined);
  });
  const uncaught: Error[] = [];
  page.on('pageerror', (error) => uncaught.push(error));
  try {
    await page.goto(site.url);
    await run({ page, backend });
    expect(uncaught).toEqual([]);
  } catch (cause) {
    await mkdir(FAILURES, { recursive: true });
    await page.screenshot({ path: join(FAILURES, `${name.replace(/\W+/g, '-')}.png`) });
    throw cause;
  }
}

/** Declares a journey; a failed one leaves a picture of its last screen in test-results. */
export function journey(
  name: string,
  run: (journey: Journey) => Promise<void>,
  options: BrowserContextOptions = {},
): void {
  afterAll(closeGround);
  it(name, async () => {
    if (!ground?.browser.isConnected()) await closeGround();
    const backend = await startBackend({ port: ground?.port }).catch(async () => {
      // A journey that hung until its time was over still has the port, and a browser that answers nobody.
      await closeGround();
      return startBackend();
    });
    ground ??= await openGround(backend);
    const { site, browser } = ground;
    try {
      await travel(site, backend, browser, name, options, run);
    } finally {
      await Promise.all([...browser.contexts().map((phone) => phone.close()), backend.close()]);
    }
  });
}
