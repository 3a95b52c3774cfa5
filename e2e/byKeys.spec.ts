/** Without a finger and without eyes: whoever leaves something goes on where they were, and hears what others see. */
import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { menuOf } from './support/payments';
import { hold } from './support/scan';
import { openTab } from './support/screens';
import { signIn } from './support/signIn';
import { button } from './support/taps';

/** With a finger a text field would bring up its keyboard whenever it has the focus. */
const WITH_KEYS = { isMobile: false, hasTouch: false };

const goesOnWith = (page: Page, name: string | RegExp): Promise<void> =>
  button(page, name).and(page.locator(':focus')).waitFor();
const hears = (page: Page, words: string | RegExp): Promise<void> =>
  page.getByRole('status').filter({ hasText: words }).waitFor();

const mapOf = (page: Page) => page.getByRole('group', { name: 'Map' });

journey(
  'finds a brand by ear, comes back to its form from the terms, and gets lost on no map',
  async ({ page, ...here }) => {
    await button(page, /^Country or region/).press('Enter');
    // The last thing in its sheet.
    await page.getByPlaceholder('Search').press('Shift+Tab');
    await page.keyboard.press('Tab');
    expect((await button(page, 'Close').boundingBox())?.y).toBeGreaterThan(0);
    await page.keyboard.press('Escape');
    await signIn({ page, ...here }, 'mira');
    await button(page, 'Add card').press('Enter');
    const search = page.getByPlaceholder('Search brands and cards');
    await search.fill('no such brand');
    await hears(page, "Can't find");
    await search.fill('kettlewren');
    await page.getByText('Cards found: 1').and(page.locator('[aria-live="polite"]')).waitFor();
    await search.press('Enter');
    await search.and(page.locator(':focus')).waitFor();
    await button(page, /^Kettlewren/).press('Enter');
    await button(page, 'Add card').press('Enter');
    const join = button(page, 'Join as member');
    await join.press('Enter');
    await button(page, 'Agree').waitFor();
    await page.keyboard.press('Escape');
    await goesOnWith(page, 'Join as member');
    await checkAccessibility(page);
    await page.keyboard.press('Tab');
    await page.keyboard.press('Shift+Tab');
    await goesOnWith(page, 'Join as member');
    await page.keyboard.press('Escape');
    await goesOnWith(page, 'Add card');

    await page.keyboard.press('Escape');
    await page.keyboard.press('Escape');
    await button(page, /^Umaroku/).press('Enter');
    await button(page, /^Places/).press('Enter');
    await mapOf(page).waitFor();
    await button(page, /^Umaroku Bugis\b.+/).press('Enter');
    // Its facts rise over the map when the focus is among them.
    await button(page, /^Directions/).focus();
    await mapOf(page).waitFor({ state: 'hidden' });
    await page.keyboard.press('Escape');
    await goesOnWith(page, /^Umaroku Bugis\b.+/);
  },
  WITH_KEYS,
);

journey(
  'leaves a photo as it is and a name where it stands, and hears of addresses',
  async ({ page, ...here }) => {
    await signIn({ page, ...here }, 'mira');
    await openTab(page, 'Profile');
    // The tab, its navigator and its screen are one thing.
    await until(async () => (await page.getByRole('group', { name: 'Profile', exact: true }).count()) === 1);
    await button(page, 'Edit').press('Enter');
    await button(page, 'Edit profile picture').press('Enter');
    await button(page, 'Choose a photo').waitFor();
    await page.keyboard.press('Escape');
    await goesOnWith(page, 'Edit profile picture');
    await button(page, /^Name/).press('Enter');
    const name = page.getByRole('textbox', { name: 'Given name' });
    await name.press('Enter');
    await checkAccessibility(page);
    await name.and(page.locator(':focus')).waitFor();
    await page.keyboard.press('Escape');

    // The form lies over all of its map.
    await button(page, 'Add address').press('Enter');
    await page.getByRole('textbox', { name: 'Address' }).fill('Joo Chiat');
    await page
      .getByRole('status')
      .filter({ hasText: /^Suggestions: \d/ })
      .waitFor({ state: 'attached' });
    await mapOf(page).waitFor({ state: 'hidden' });
  },
  WITH_KEYS,
);

journey(
  'hears which offer is in front, and steps back from the table’s sign to the bag, not on to the camera',
  async ({ page, ...here }) => {
    await signIn({ page, ...here }, 'mira');
    await button(page, /^Morrowbean/).press('Enter');
    await button(page, /^Card number/).press('Enter');
    await goesOnWith(page, /^Morrowbean Circle/);
    await page.keyboard.press('Enter');
    await goesOnWith(page, /^Card number/);
    await button(page, /^Offers/).press('Enter');
    await button(page, 'Terms').press('ArrowRight');
    await hears(page, /^2 of \d/);
    await page.keyboard.press('Escape');
    await button(page, /^Order/).press('Enter');
    const press = (name: string | RegExp) => menuOf(page).getByRole('button', { name }).press('Enter');
    await press('Add Cortado');
    await press(/^View bag/);
    await hold({ page, ...here }, null);
    await button(page, 'At the table').press('Enter');
    await page.getByRole('dialog', { name: 'Ready to scan' }).waitFor();
    await page.keyboard.press('Escape');
    await goesOnWith(page, 'At the table');
    await checkAccessibility(page);
    expect(await page.getByText('Scan the QR code at your table').count()).toBe(0);
    await button(page, 'At the table').press('Enter');
    await button(page, 'Scan code').press('Enter');
    await page.getByText('Scan the QR code at your table').waitFor();
  },
  WITH_KEYS,
);
