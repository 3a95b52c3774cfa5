import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { codes } from '../tools/backend/world/codes';
import { personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { showsCode } from './support/codes';
import { type Journey, journey } from './support/journey';
import { goesOnAt } from './support/keys';
import { hasHeardAll } from './support/news';
import { scan } from './support/scan';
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

/** On a smaller phone the picture gives way, and no line of the words is cut. */
async function showsAllAbove(page: Page, last: string, control: string): Promise<void> {
  const size = page.viewportSize();
  await page.setViewportSize({ width: 360, height: 740 });
  await until(async () => {
    const [end, below] = await Promise.all([last, control].map((name) => button(page, name).boundingBox()));
    return Boolean(end && below && end.y + end.height < below.y);
  });
  if (size) await page.setViewportSize(size);
}

journey('uses offers at a till, with and without a network', async (here) => {
  const { page } = here;
  await openList(here, 'Morrowbean', /^Offers/, 'Offers');

  await choose(page, 'Three flat whites');
  await goesOnAt(page, 'Three flat whites');
  await showsAllAbove(page, 'Terms', 'Use now');
  await button(page, 'Use now').click();
  await page.getByText('Slide it to the right').waitFor();
  await button(page, 'Use now').press('Enter');
  await tap(page, 'Use now', button(page, /^Done/));
  await showsCode(page, 'code-128', String(stored(here, 'Three flat whites')[0]?.barcode));
  await goesOnAt(page, 'Done');
  await checkAccessibility(page);
  await button(page, /^Done/).press('Enter');
  await page.getByText('2 of 3').waitFor();
  await goesOnAt(page, 'Use now');
  expect(stored(here, 'Three flat whites')).toMatchObject([{ redemption: { remain: 2 } }]);

  await page.context().setOffline(true);
  await choose(page, 'S$5 voucher');
  await button(page, 'Use now').press('Enter');
  await tap(page, 'Use now', button(page, /^Done/));
  await tap(page, /^Done/, page.getByText('× 2'));
});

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
  await button(page, 'Take back').waitFor();
  await page.getByText('Kenji Arai', { exact: true }).last().waitFor();
  await checkAccessibility(page);
});

/** The brand gives Lina something, and her phone hears of it as soon as it can be reached. */
async function give({ backend }: Journey, title: string): Promise<void> {
  const order = (body: object) => fetch(`${backend.url}/control`, { method: 'POST', body: JSON.stringify(body) });
  await until(async () => (await order({ push: { to: 'lina' } })).ok);
  await order({ till: 'issue', person: 'lina', brand: 'morrowbean', title, push: true });
}

journey('counts a use once that began without an answer, whatever becomes of the app', async (here) => {
  const { page, backend } = here;
  hasHeardAll(here, 'lina');
  await signIn(here, 'lina');
  await give(here, 'A cup on us');
  await page.getByText('A cup on us').waitFor();
  await checkAccessibility(page);
  await tap(page, 'View', button(page, 'Use now'));
  await heading(page, 'A cup on us').waitFor();

  backend.faults.add({ call: 'Offer.redeem', times: 1, fault: { kind: 'silence' } });
  await button(page, 'Use now').press('Enter');
  await tap(page, 'Use now', button(page, /^Done/));
  expect(stored(here, 'A cup on us')).toMatchObject([{ redemption: { remain: 1 } }]);
  await page.reload();
  await until(() => stored(here, 'A cup on us')[0]?.state === 'redeemed');
  expect(backend.received('Offer.redeem')).toHaveLength(2);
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
