import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { codes } from '../tools/backend/world/codes';
import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { hasHeardAll } from './support/news';
import { choose, heading, openList, stored } from './support/offers';
import { scan } from './support/scan';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

async function checkIn(page: Page): Promise<void> {
  await button(page, 'Check in').click();
  await page.getByText('Check in now?').waitFor();
  await button(page, 'Check in').click();
  await button(page, /^Done/).click();
}

journey('lets a group in, one ticket after the other', async (here) => {
  const { page } = here;
  await openList(here, 'Cinevane', /^Tickets/, 'Tickets');
  await choose(page, 'Midnight in Paper Town');
  await checkAccessibility(page);
  await tap(page, 'Terms', button(page, 'Back'));
  await checkAccessibility(page);
  await tap(page, 'Back', button(page, 'Check in'));
  await tap(page, /Stack the tickets again$/, button(page, /Show all 2 tickets$/));
  for (const seat of ['7', '8']) {
    await page.getByText(seat, { exact: true }).last().waitFor();
    await checkIn(page);
  }
  await until(() =>
    stored(here, 'Midnight in Paper Town').every(({ when }) => JSON.stringify(when).includes('redeemed')),
  );

  // Four more may come with the next one, and nobody looks for another film meanwhile.
  await choose(page, 'Film club');
  await checkIn(page);
  await page.getByText('4 / 5').waitFor();
  await button(page, 'Check in').waitFor();
  await heading(page, 'Film club').waitFor();
});

journey('shows the ticket that was given, not the next one like it', async (here) => {
  const { page } = here;
  hasHeardAll(here, 'mira');
  await signIn(here, 'mira');
  await tap(page, /^Cinevane/, button(page, /^Tickets/));
  await tap(page, /^Tickets/, heading(page, 'Harbour of Glass'));
  await tap(page, 'Give the ticket to someone', button(page, /Kenji Arai/));
  await tap(page, /Kenji Arai/, page.getByText('Send to Kenji Arai?'));
  await button(page, 'Confirm').click();
  await button(page, 'Take back, Kenji Arai').waitFor();
  await page.getByText('Kenji Arai', { exact: true }).last().waitFor();
  await checkAccessibility(page);
});

journey('lets in whom the code at the door is for, without a network, too', async (here) => {
  const { page } = here;
  const { hall, endedHall } = codes();
  hasHeardAll(here, 'lina');
  await signIn(here, 'lina');
  await scan(here, endedHall);
  await page.getByText("This code can't be used at this time.").waitFor();
  await page.context().setOffline(true);
  await scan(here, hall);
  await heading(page, 'The Long Tide').waitFor();
  await button(page, 'Show the code again').waitFor();
  await checkAccessibility(page);
  await page.context().setOffline(false);
  await until(() => stored(here, 'The Long Tide')[0]?.state === 'redeemed');
  await tap(page, 'Close', button(page, 'Scan code'));
});
