import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { moveFingers } from './support/fingers';
import { type Journey, journey } from './support/journey';
import { coloursOnScreen } from './support/pixels';
import { hasCard } from './support/screens';
import { signIn } from './support/signIn';

const LONG_PRESS_MS = 800;

const row = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) }).first();
const wallet = (page: Page) => page.getByRole('heading', { name: 'Wallet' });
const opened = (page: Page) => page.getByRole('button', { name: 'Back', exact: true });

/** Of all that can be pressed in the wallet, only cards have pictures. */
const isOnTop = (page: Page, name: string): Promise<void> =>
  page
    .getByRole('button')
    .filter({ has: page.locator('img') })
    .first()
    .and(row(page, name))
    .waitFor();

journey('pins a card to the top, and deletes it once that is confirmed', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Umaroku');
  await row(page, 'Umaroku').click({ delay: LONG_PRESS_MS });
  await page.getByRole('heading', { name: 'Umaroku Regulars', exact: true }).waitFor();
  await page.getByRole('button', { name: 'Pin to top' }).click();
  await isOnTop(page, 'Umaroku');
  await page.reload();
  await isOnTop(page, 'Umaroku');
  // Not everybody can press long.
  await row(page, 'Morrowbean').press('ContextMenu');
  await page.getByRole('button', { name: 'Pin to top' }).press('Enter');
  await isOnTop(page, 'Morrowbean');

  await row(page, 'Umaroku').click();
  await page.getByRole('button', { name: 'Delete' }).click();
  await page.getByText('The card leaves your wallet').waitFor();
  await checkAccessibility(page);
  await page.getByRole('button', { name: 'Delete' }).last().click();
  await wallet(page).waitFor();
  await row(page, 'Umaroku').waitFor({ state: 'detached' });
  await page.reload();
  await hasCard(page, 'Morrowbean');
  expect(await row(page, 'Umaroku').count()).toBe(0);
});

journey('opens a card once for two taps, and the back key closes just that', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Morrowbean');
  await row(page, 'Morrowbean').dblclick();
  await opened(page).waitFor();
  await wallet(page).waitFor({ state: 'hidden' });
  await page.keyboard.press('Escape');
  await wallet(page).waitFor();
  await row(page, 'Morrowbean').waitFor();
  await opened(page).waitFor({ state: 'detached' });
  // Whoever goes by the keyboard goes on from there.
  await row(page, 'Morrowbean').and(page.locator(':focus')).waitFor();
});

/** What the page hears of a finger besides the touch itself. */
const hearClicks = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const heard: string[] = [];
    Object.assign(window, { heard });
    for (const type of ['mousedown', 'click']) {
      document.addEventListener(type, () => heard.push(type), { capture: true });
    }
  });
const heardClicks = (page: Page) => page.evaluate(() => (window as unknown as { heard: string[] }).heard.splice(0));

journey('opens a card as soon as a finger leaves it, and not for one that moves or stays', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Morrowbean');
  await hearClicks(page);
  const centre = async () => {
    const box = await row(page, 'Morrowbean').boundingBox();
    return box ? ([box.x + box.width / 2, box.y + box.height / 2] as const) : ([0, 0] as const);
  };
  const [left, top] = await centre();
  await moveFingers(page, [left, top, left + 60, top]);
  await moveFingers(page, [left, top, left, top - 200]);
  await moveFingers(page, [left, top, left, top + 200]);
  expect(await heardClicks(page)).toEqual([]);

  // A finger that stops the list presses nothing.
  await page.waitForTimeout(500);
  await row(page, 'Morrowbean').tap();
  await opened(page).waitFor();
  // A browser that is left to itself plays a mouse first, which takes a slow phone a while.
  expect(await heardClicks(page)).toEqual(['click']);
  await page.keyboard.press('Escape');
  await wallet(page).waitFor();
  await opened(page).waitFor({ state: 'detached' });
  await page.getByTestId('morph-layer').waitFor({ state: 'detached' });

  const phone = await page.context().newCDPSession(page);
  const [x, y] = await centre();
  await phone.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
  await page.getByRole('button', { name: 'Pin to top' }).waitFor();
  await phone.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await page.waitForTimeout(500);
  expect(await opened(page).count()).toBe(0);
  // The finger leaves above what has come up meanwhile, and presses nothing there.
  expect(await page.getByRole('button', { name: 'Pin to top' }).count()).toBe(1);
});

/** A key that is pressed so soon after a tap that no test could do it from outside. */
const pressBackAfterTap = (page: Page, milliseconds: number): Promise<void> =>
  page.evaluate((delay) => {
    const press = () => document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    document.addEventListener('click', () => setTimeout(press, delay), { capture: true, once: true });
  }, milliseconds);

journey('turns a card back at whatever moment of its opening', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Morrowbean');
  for (const delay of [0, 60, 100, 150, 250]) {
    await pressBackAfterTap(page, delay);
    await row(page, 'Morrowbean').click();
    await page.getByTestId('morph-layer').waitFor({ state: 'detached' });
    await wallet(page).waitFor();
    await opened(page).waitFor({ state: 'detached' });
  }
});

journey('shows the code of a card without a network', async (here) => {
  const { page } = here;
  const code = page.getByRole('img', { name: 'Card code' }).locator('svg').first();
  await signIn(here, 'mira');
  await hasCard(page, 'Morrowbean');
  // A browser loads what draws codes with the first of them; a phone has it.
  await row(page, 'Morrowbean').click();
  await code.waitFor();
  await page.keyboard.press('Escape');
  await wallet(page).waitFor();
  await page.context().setOffline(true);
  await row(page, 'Umaroku').click();
  await code.waitFor();
  await checkAccessibility(page);
  // Tills read no white on black, which some people have all else in.
  await page.emulateMedia({ forcedColors: 'active', colorScheme: 'dark' });
  await until(async () => {
    const { y = 0 } = (await page.getByRole('img', { name: 'Card code' }).boundingBox()) ?? {};
    const [paper] = await coloursOnScreen(page, [[0.5, (y + 8) / 844]]);
    return paper?.every((part) => part === 255) === true;
  });
});

/** Three of each: with so many the wallet offers a search, and tells cards of one brand apart. */
function multiplyCards({ backend }: Journey): void {
  const cards = backend.records.all('card').filter(({ owner }) => owner === personId('mira'));
  for (const copy of ['a', 'b']) {
    for (const { row, owner } of cards) backend.records.put({ ...row, id: row.id.replace(/.$/, copy) }, owner);
  }
}

journey('shows many cards small, and is found through without eyes and without hands', async (here) => {
  const { page } = here;
  multiplyCards(here);
  await signIn(here, 'mira');
  await page.getByRole('button', { name: 'Show small cards' }).click();
  await hasCard(page, 'Umaroku');
  await checkAccessibility(page, ['label-content-name-mismatch']);
  await row(page, 'Umaroku').click({ delay: LONG_PRESS_MS });
  await page.getByRole('dialog', { name: 'Umaroku' }).waitFor();
  await checkAccessibility(page);
  await page.getByRole('button', { name: 'Close' }).last().click();

  const search = page.getByRole('button', { name: 'Search cards' });
  await page.getByTestId('cardlist-card-small').last().scrollIntoViewIfNeeded();
  await search.press('Enter');
  const field = page.getByRole('searchbox', { name: 'Search your cards' });
  await field.and(page.locator(':focus')).waitFor();
  await field.fill('mira');
  // What fits best stands first, and is in sight.
  await page.waitForFunction(() => {
    const top = document.querySelector('[data-testid="cardlist-card-small"]')?.getBoundingClientRect().top;
    return top !== undefined && top >= 0;
  });
  await page.keyboard.press('Escape');
  await search.and(page.locator(':focus')).waitFor();
});
