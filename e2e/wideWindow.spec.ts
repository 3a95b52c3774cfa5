import { until } from '@/core/testing/until';
import { cardId, mobileOf } from '../tools/backend/world/people';
import { journey } from './support/journey';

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
