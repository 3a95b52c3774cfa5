import type { Locator, Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { obeyTill } from '../tools/backend/till';
import { personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { hasHeardAll, lookAway } from './support/news';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

const heading = (page: Page, name: string) => page.getByRole('heading', { name }).last();
const stamps = (page: Page, name: string) => page.getByRole('img', { name }).last();

/** A key that comes while the pages still move is lost. */
async function pressUntil(page: Page, name: string, outcome: Locator): Promise<void> {
  const isThere = () =>
    outcome.waitFor({ timeout: 3000 }).then(
      () => true,
      () => false,
    );
  do await button(page, name).press('Enter');
  while (!(await isThere()));
}

async function openStampCards(here: Journey, person: 'lina' | 'mira'): Promise<void> {
  const { page } = here;
  hasHeardAll(here, person);
  await signIn(here, person);
  await tap(page, /^Morrowbean/, button(page, /^Rewards/));
  await tap(page, /^Rewards/, heading(page, 'Rewards'));
  await checkAccessibility(page);
}

journey('fills a stamp card at the till, and pays with its voucher', async (here) => {
  const { page, backend } = here;
  await openStampCards(here, 'lina');
  await tap(page, /A free cup/, button(page, 'Terms'));
  await stamps(page, '7 of 8 stamps').waitFor();
  await checkAccessibility(page);

  obeyTill({ till: 'stamp', person: 'lina', name: 'Eight cups' }, backend);
  await lookAway(page);
  await stamps(page, '8 of 8 stamps').waitFor();
  await page.getByText("It's yours").waitFor();
  await checkAccessibility(page);

  await tap(page, 'View', button(page, 'Use now'));
  await heading(page, 'A free cup').waitFor();
  await pressUntil(page, 'Use now', page.getByText('Use this offer now?'));
  await tap(page, 'Use now', button(page, /^Done/));
  await tap(page, /^Done/, page.getByText('just now'));
  await tap(page, 'Close', page.getByText('You have used it'));
  await checkAccessibility(page);
  const vouchers = () => backend.records.live('offer', personId('lina')).filter(({ title }) => title === 'A free cup');
  await until(() => vouchers().every(({ state }) => state === 'redeemed'));
});

journey('turns a stamp card over to its terms, and back', async (here) => {
  const { page } = here;
  await openStampCards(here, 'mira');
  await tap(page, /^Spend .*Cup and cake/, button(page, 'Terms'));
  await stamps(page, '5 of 8 stamps').waitFor();
  // The card's own, which is there once it has turned: the screen's leads away.
  const turnBack = page.getByRole('button', { name: 'Back', exact: true }).nth(1);
  await tap(page, 'Terms', turnBack);
  await page.getByText('One stamp for every S$5 spent.').waitFor();
  await checkAccessibility(page);
  await turnBack.click();
  await button(page, 'Terms').waitFor();

  // Whoever has only keys gets to the other levels, too.
  await page.locator('[role=slider][aria-valuetext="Level 2 of 3"]').press('ArrowLeft');
  await stamps(page, '8 of 8 stamps').waitFor();
  await page.locator('[role=slider][aria-valuetext="Level 1 of 3"]').waitFor();
  await checkAccessibility(page);
});

journey('leads to new stamps without a network, and tells of it after the next start', async (here) => {
  const { page, backend } = here;
  const news = page.getByRole('heading', { name: 'You got a new stamp' });
  await signIn(here, 'lina');
  await news.waitFor();
  await page.reload();
  await news.waitFor();
  await page.evaluate(() => orvikDevice?.goOffline());
  await button(page, 'View').dblclick();
  await stamps(page, '7 of 8 stamps').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('img', { name: 'Card code' }).waitFor();
  expect(await page.getByRole('tablist').count()).toBe(0);
  expect(backend.received('Reward.notifiedStamps')).toEqual([]);

  await page.reload();
  await until(() => backend.received('Reward.notifiedStamps').length > 0);
  expect(backend.received('Reward.notifiedStamps')).toMatchObject([{ fields: { view: true } }]);
  await page.getByRole('dialog', { name: 'Iced coffee' }).waitFor();
});
