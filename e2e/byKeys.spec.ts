/**
 * Without a finger and without eyes: whoever leaves something goes on where they were, and hears what others see. Who
 * has the browser replace all colours sees what is chosen, and where something ends.
 */
import type { Locator, Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { menuOf } from './support/payments';
import { hold } from './support/scan';
import { openTab } from './support/screens';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

/** With a finger a text field would bring up its keyboard whenever it has the focus. */
const WITH_KEYS = { isMobile: false, hasTouch: false };

const goesOnWith = (page: Page, name: string | RegExp): Promise<void> =>
  button(page, name).and(page.locator(':focus')).waitFor();
const turn = (page: Page, from: RegExp, to: RegExp): Promise<void> =>
  tap(page, from, button(page, to).and(page.locator(':focus')), (face) => face.press('Enter', { timeout: 1000 }));
const hears = (page: Page, words: string | RegExp): Promise<void> =>
  page.getByRole('status').filter({ hasText: words }).waitFor();

/** Neither it nor the ring that it has with the focus ends at the top of something. */
const isUncut = (part: Locator): Promise<void> =>
  until(() =>
    part.evaluate((element) => {
      const top = element.getBoundingClientRect().top - Number.parseFloat(getComputedStyle(element).outlineOffset);
      for (let box = element.parentElement; box; box = box.parentElement) {
        if (getComputedStyle(box).overflowY !== 'visible' && box.getBoundingClientRect().top > top) return false;
      }
      return true;
    }),
  );

/** A line is drawn around something that holds it. */
const isFramed = (part: Locator): Promise<void> =>
  until(() =>
    part.evaluate((element) => {
      const inner = element.getBoundingClientRect();
      return Array.from(document.querySelectorAll('*')).some((frame) => {
        const { top, right, bottom, left } = frame.getBoundingClientRect();
        const holds = top < inner.top && right > inner.right && bottom > inner.bottom && left < inner.left;
        return holds && getComputedStyle(frame).outlineStyle === 'solid';
      });
    }),
  );

const mapOf = (page: Page) => page.getByRole('group', { name: 'Map' });

journey(
  'finds a brand by ear, comes back to its form from the terms, and gets lost on no map',
  async ({ page, ...here }) => {
    await button(page, /^Country or region/).press('Enter');
    // The focus reaches the last thing in a sheet, and the first one stays.
    await page.getByPlaceholder('Search').press('Shift+Tab');
    await page.keyboard.press('Tab');
    await isUncut(button(page, 'Close'));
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
    // The card turns once it has landed.
    await turn(page, /^Card number/, /^Morrowbean Circle/);
    await turn(page, /^Morrowbean Circle/, /^Card number/);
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

journey(
  'sees in few colours which sum is chosen, and where a sheet, a form and a dialog end',
  async ({ page, ...here }) => {
    await signIn({ page, ...here }, 'mira');
    await button(page, /^Pixelyard/).press('Enter');
    await button(page, 'Add money').press('Enter');
    // Who speaks, and what about, is the first that is read.
    await page.getByRole('dialog', { name: 'Pixelyard: Add money' }).waitFor();
    await isFramed(page.getByRole('heading', { name: 'Add money' }));
    const sums = page.getByRole('radio');
    await sums.nth(1).press('Enter');
    const grounds = await sums.evaluateAll((all) => all.map((sum) => getComputedStyle(sum).backgroundColor));
    expect(grounds.filter((ground) => ground !== grounds[1])).toHaveLength(2);

    await page.reload();
    await button(page, /^Morrowbean/).press('Enter');
    await button(page, /^Edit/).press('Enter');
    await isFramed(page.getByRole('textbox', { name: 'Given name' }));
    await button(page, /^Delete/).press('Enter');
    await isFramed(button(page, 'Cancel'));
  },
  { ...WITH_KEYS, forcedColors: 'active' },
);
