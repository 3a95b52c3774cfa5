import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { cardId, mobileOf } from '../tools/backend/world/people';
import { journey } from './support/journey';

/** What scrolls under a bar that takes room from it, in all frames but the ground on which the phone stands. */
async function findScrollBars(page: Page): Promise<string[]> {
  const frames = page.frames().filter((frame) => frame !== page.mainFrame());
  const found = await Promise.all(
    frames.map((frame) =>
      frame.evaluate(() => {
        const html = document.documentElement;
        const isBarred = (element: HTMLElement) => {
          const { overflowX, overflowY, borderLeftWidth, borderRightWidth } = getComputedStyle(element);
          const borders = Number.parseFloat(borderLeftWidth) + Number.parseFloat(borderRightWidth);
          const scrolls = /auto|scroll/.test(overflowX + overflowY);
          return scrolls && element.offsetWidth - element.clientWidth - borders > 1;
        };
        const barred = [...document.querySelectorAll<HTMLElement>('body *')].filter(isBarred);
        const names = barred.map(({ tagName, textContent }) => `${tagName} ${textContent.slice(0, 40)}`);
        return innerWidth > html.clientWidth ? ['the page', ...names] : names;
      }),
    ),
  );
  return found.flat();
}

journey(
  'stands as a phone in the middle of a wide window, with its links, its title and the way back',
  async ({ page, backend }) => {
    const phone = page.frameLocator('iframe[title="Orvik"]');
    const mobile = mobileOf('mira');
    await phone.getByRole('textbox', { name: 'Mobile number' }).fill(`+${mobile.replace(/\D/g, '')}`);
    // The keys that nobody has sent anywhere go to the app.
    await page.keyboard.press('Enter');
    await phone.getByLabel('Verification code').fill(backend.codes.latestFor(mobile) ?? '');
    await phone.getByRole('heading', { name: 'Wallet' }).waitFor();

    const site = page.url();
    const loadsApp = new Set<boolean>();
    page.on('request', (request) => {
      if (/\.js$/.test(request.url())) loadsApp.add(request.frame() !== page.mainFrame());
    });
    await page.goto(`${site}card/to?id=${cardId('mira', 'morrowbean')}`);
    const code = phone.getByRole('button', { name: /^Card number/ });
    await code.waitFor();
    // Only in the frame.
    expect([...loadsApp]).toEqual([true]);
    await phone.getByRole('button', { name: /^Offers/ }).click({ trial: true });
    await until(() => page.url() === site);
    expect(await page.evaluate(() => orvikDevice?.openedLinks)).toEqual([]);

    // Beside the phone, too.
    await page.mouse.click(60, 300);
    await page.keyboard.press('Escape');
    await code.waitFor({ state: 'detached' });

    await phone.getByRole('button', { name: 'Add card' }).click();
    const search = phone.getByPlaceholder('Search brands and cards');
    await search.focus();
    // The second of the large cards, of which only a strip was in view.
    await page.keyboard.press('Tab');
    await page.keyboard.press('Tab');
    const frame = await page.locator('iframe').boundingBox();
    const focused = phone.locator(':focus');
    await until(async () => {
      const card = await focused.boundingBox();
      return card !== null && frame !== null && card.x + card.width < frame.x + frame.width;
    });

    await page.setViewportSize({ width: 390, height: 844 });
    await page.goBack();
    await search.waitFor({ state: 'hidden' });
    await phone.getByRole('heading', { name: 'Wallet' }).waitFor();
    await until(async () => (await page.title()) === 'Wallet · Orvik');
  },
  { viewport: { width: 1366, height: 768 }, isMobile: false, hasTouch: false },
);

journey(
  'has no scroll bars in the phone where a browser draws them',
  async ({ page, backend }) => {
    const phone = page.frameLocator('iframe[title="Orvik"]');
    const mobile = mobileOf('mira');
    const number = phone.getByRole('textbox', { name: 'Mobile number' });
    await number.fill(`+${mobile.replace(/\D/g, '')}`);
    expect(await findScrollBars(page)).toEqual([]);
    await number.press('Enter');
    await phone.getByLabel('Verification code').fill(backend.codes.latestFor(mobile) ?? '');
    await phone.getByRole('button', { name: /^Morrowbean/ }).click();
    const messages = phone.getByRole('button', { name: /^Messages/ });
    await messages.waitFor();
    expect(await findScrollBars(page)).toEqual([]);
    await messages.click();
    const letter = phone.getByRole('button', { name: /^The Huila harvest is in/ });
    await letter.waitFor();
    expect(await findScrollBars(page)).toEqual([]);
    await letter.click();
    await phone.getByRole('dialog').frameLocator('iframe').getByRole('heading').first().waitFor();
    expect(await findScrollBars(page)).toEqual([]);
  },
  { viewport: { width: 1366, height: 600 }, isMobile: false, hasTouch: false },
);
