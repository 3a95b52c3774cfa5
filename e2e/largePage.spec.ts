/** A page twice as large, as weak eyes need it: the window is half as wide, and whatever has to be read is there whole. */
import type { Locator, Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { signIn } from './support/signIn';
import { button } from './support/taps';

const LEAST_SIZE = 10;

/** In the window, no letter cut off, no word broken, and none too small to read. */
const isWhole = async (part: Locator): Promise<void> => {
  await part.waitFor();
  await until(() =>
    part.evaluate((element, least) => {
      const { left, right, width } = element.getBoundingClientRect();
      // A broken word has a box on each of its lines.
      const isUnbroken = (text: Node) =>
        Array.from((text.nodeValue ?? '').matchAll(/[^\s-]+/g)).every(({ 0: word, index }) => {
          const range = document.createRange();
          range.setStart(text, index);
          range.setEnd(text, index + word.length);
          return range.getClientRects().length <= 1;
        });
      const texts = [element, ...element.querySelectorAll('*')].filter(({ childNodes }) =>
        Array.from(childNodes).some(({ nodeType }) => nodeType === Node.TEXT_NODE),
      );
      return (
        width > 0 &&
        left >= 0 &&
        right <= innerWidth &&
        texts.every((text) => {
          const size = Number.parseFloat(getComputedStyle(text).fontSize);
          // Letters may reach a little out of their lines.
          const isUncut = text.scrollWidth <= text.clientWidth + 1 && text.scrollHeight <= text.clientHeight + size / 2;
          return isUncut && Array.from(text.childNodes).every(isUnbroken) && size >= least;
        })
      );
    }, LEAST_SIZE),
  );
};

const open = (page: Page, name: RegExp) => button(page, name).press('Enter');

journey(
  'shows titles, sums and buttons whole in a window half as wide',
  async (here) => {
    const { page } = here;
    await signIn(here, 'mira');
    await open(page, /^Umaroku/);
    await open(page, /^Places/);
    // Closed at every hour, and the longest of their names.
    await isWhole(button(page, /^Umaroku Seng Poh\b.+/));
    await isWhole(button(page, /^Umaroku Station Machine\b.+/));
    await page.keyboard.press('Escape');
    await page.keyboard.press('Escape');
    await isWhole(page.getByRole('heading', { name: 'Wallet' }));
    await checkAccessibility(page);
    await open(page, /^Morrowbean/);
    await isWhole(page.getByRole('heading', { name: 'Morrowbean Circle' }));

    await open(page, /^Edit/);
    await isWhole(button(page, 'Save'));
    await page.keyboard.press('Escape');
    await open(page, /^Offers/);
    await isWhole(page.getByRole('heading', { name: 'Offers' }));
    await isWhole(button(page, 'Use now'));
    await isWhole(page.getByText('In store and in this app').first());
    await page.keyboard.press('Escape');
    await open(page, /^Rewards/);
    await isWhole(page.getByText('Autumn roasts'));
    await page.keyboard.press('Escape');

    await open(page, /^Order/);
    const menu = page.frameLocator('iframe[title="Order"]');
    await menu.getByRole('button', { name: 'Add Cortado' }).press('Enter');
    await menu.getByRole('button', { name: /^View bag/ }).press('Enter');
    await isWhole(button(page, 'One more Cortado'));
    await isWhole(page.getByRole('status').filter({ hasText: 'S$4.80' }));
    await isWhole(button(page, 'Choose how to get it'));
    await checkAccessibility(page);
    const steps = ['Choose how to get it', 'Pickup', /^Morrowbean Orchard/, 'Confirm', 'Continue'];
    for (const step of steps) await button(page, step).press('Enter');
    await isWhole(page.getByText('Pick up at Morrowbean Orchard'));
    for (const step of ['Check out', 'Continue without']) await button(page, step).press('Enter');
    await isWhole(page.getByRole('checkbox', { name: /^Pixelyard/ }));
    await isWhole(page.getByRole('radio', { name: 'Pay at the counter' }));
  },
  { viewport: { width: 195, height: 422 } },
);

journey(
  'shows whole what a ticket is for, beside the controls on its picture',
  async (here) => {
    const { page } = here;
    await signIn(here, 'mira');
    await open(page, /^Cinevane/);
    await open(page, /^Tickets/);
    const title = page.getByRole('heading', { name: 'Harbour of Glass' }).first();
    await isWhole(title);
    await isWhole(page.getByText('33 Joo Chiat Walk').first());
    const bottomOf = async (part: Locator) => {
      const { y = 0, height = 0 } = (await part.boundingBox()) ?? {};
      return y + height;
    };
    const stack = button(page, /Show all 2 tickets$/);
    await until(async () => ((await title.boundingBox())?.y ?? 0) >= (await bottomOf(stack)));
    await open(page, /^Show as a list/);
    await isWhole(button(page, /Cartographer.*Hall/));
  },
  { viewport: { width: 195, height: 422 } },
);
