import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { cardId, type PersonKey, personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey, PHONE } from './support/journey';
import { hasHeardAll } from './support/news';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

/** Somebody else's phone, beside the first. */
async function friendOf({ page, backend }: Journey, person: PersonKey): Promise<Page> {
  const browser = page.context().browser();
  if (!browser) throw new Error('No browser');
  const friend = await (await browser.newContext(PHONE)).newPage();
  await friend.goto(new URL(page.url()).origin);
  await signIn({ page: friend, backend }, person);
  return friend;
}

const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { name }).last();
const ticketOf = ({ backend }: Journey, person: PersonKey, title: string) =>
  backend.records.live('offer', personId(person)).find((offer) => offer.title === title);

journey('gives a ticket to a friend, who has it with the first look', async (here) => {
  const { page } = here;
  const title = 'The Long Tide';
  hasHeardAll(here, 'lina');
  await signIn(here, 'lina');
  await tap(page, /^Cinevane/, button(page, /^Tickets/));
  await tap(page, /^Tickets/, heading(page, 'Tickets'));
  await tap(page, 'Show as a list', button(page, 'Show as cards'));
  await tap(page, new RegExp(title), button(page, 'Show as a list'));
  await page.context().setOffline(true);
  await tap(page, 'Give the ticket to someone', page.getByText(/No internet|offline/i).last());
  await page.context().setOffline(false);
  await button(page, 'Give the ticket to someone').click();
  await button(page, /Mira Tan/).waitFor();
  await checkAccessibility(page);
  await tap(page, /Mira Tan/, page.getByText('Send to Mira Tan?'));
  await checkAccessibility(page);
  await button(page, 'Confirm').click();
  await button(page, 'Take back').waitFor();
  await checkAccessibility(page);
  expect(ticketOf(here, 'mira', title)).toMatchObject({ state: 'active', sharer: { name: 'Lina Wirawan' } });

  const friend = await friendOf(here, 'mira');
  // The news of the gift can come up before the friend gets to it.
  const later = button(friend, 'Later');
  await until(async () => {
    if (await later.isVisible()) await later.click();
    else
      await button(friend, /^Cinevane/)
        .click({ timeout: 1000 })
        .catch(() => undefined);
    return button(friend, /^Tickets/).isVisible();
  });
  await tap(friend, /^Tickets/, heading(friend, 'Tickets'));
  await until(() => ticketOf(here, 'lina', title)?.state === 'transferred');

  // The giver has not heard of it yet, and is too late.
  await tap(page, 'Take back', page.getByText('Take it back?'));
  await button(page, 'Take back').click();
  await page.getByText('Accepted').waitFor();
});

journey('invites friends to a programme, sees how far they are, and takes one invitation back', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await tap(page, /^Morrowbean/, button(page, /^Share/));
  await tap(page, /^Share/, heading(page, 'Share'));
  for (const name of [/Emil Brandt/, /Sora/]) await page.getByRole('checkbox', { name }).click();
  await checkAccessibility(page);
  await button(page, 'Send to 2 people').click();
  await page.getByText(/^Sent to Emil Brandt/).waitFor();

  const sharings = () => JSON.stringify(backend.records.find('card', cardId('mira', 'morrowbean'))?.row.sharings);
  await tap(page, /^Share/, heading(page, 'Shared with'));
  await checkAccessibility(page);
  await tap(page, 'Take back', button(page, 'Confirm'));
  await button(page, 'Confirm').click();
  await until(() => sharings().includes('cancelled'));
  await page.getByText('Taken back').waitFor();
});
