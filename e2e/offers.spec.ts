import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { showsCode } from './support/codes';
import { type Journey, journey } from './support/journey';
import { hasHeardAll } from './support/news';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

const heading = (page: Page, name: string) => page.getByRole('heading', { name }).last();

/** The widget of a card that lists them. */
async function openList(here: Journey, card: string, widget: RegExp, title: string): Promise<void> {
  const { page } = here;
  hasHeardAll(here, 'lina');
  await signIn(here, 'lina');
  await tap(page, new RegExp(`^${card}`), button(page, widget));
  await tap(page, widget, heading(page, title));
  await checkAccessibility(page);
}

/** From the list, where they stand with their names. */
async function choose(page: Page, name: string): Promise<void> {
  await tap(page, 'Show as a list', button(page, 'Show as cards'));
  await checkAccessibility(page);
  await tap(page, new RegExp(`\\b${name.replace('$', '\\$')}`), button(page, 'Show as a list'));
  await heading(page, name).waitFor();
}

const stored = ({ backend }: Journey, title: string) =>
  backend.records.live('offer', personId('lina')).filter((offer) => offer.title === title);

journey('uses offers at a till, with and without a network', async (here) => {
  const { page } = here;
  await openList(here, 'Morrowbean', /^Offers/, 'Offers');

  await choose(page, 'Three flat whites');
  await button(page, 'Use now').press('Enter');
  await tap(page, 'Use now', button(page, /^Done/));
  await showsCode(page, 'code-128', String(stored(here, 'Three flat whites')[0]?.barcode));
  await checkAccessibility(page);
  await tap(page, /^Done/, page.getByText('2 of 3'));
  expect(stored(here, 'Three flat whites')).toMatchObject([{ redemption: { remain: 2 } }]);

  await page.context().setOffline(true);
  await choose(page, 'S$5 voucher');
  await button(page, 'Use now').press('Enter');
  await tap(page, 'Use now', button(page, /^Done/));
  await tap(page, /^Done/, page.getByText('× 2'));
});

journey('lets a group in, one ticket after the other', async (here) => {
  const { page } = here;
  await openList(here, 'Cinevane', /^Tickets/, 'Tickets');
  await choose(page, 'Midnight in Paper Town');
  await checkAccessibility(page);
  await tap(page, /Stack the tickets again$/, button(page, /Show all 2 tickets$/));
  for (const seat of ['7', '8']) {
    await page.getByText(seat, { exact: true }).last().waitFor();
    await button(page, 'Check in').click();
    await page.getByText('Check in now?').waitFor();
    await button(page, 'Check in').click();
    await button(page, /^Done/).click();
  }
  await until(() =>
    stored(here, 'Midnight in Paper Town').every(({ when }) => JSON.stringify(when).includes('redeemed')),
  );
});
