import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { getValue } from '@/core/util/objects';
import { cardId, type PersonKey, personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { friendOf, phoneOf } from './support/friend';
import { type Journey, journey } from './support/journey';
import { hasHeardAll } from './support/news';
import { chooseBirth, hasCard } from './support/screens';
import { enterCode, enterNumber, signIn } from './support/signIn';
import { button, tap } from './support/taps';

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
  await button(page, 'Take back, Mira Tan').waitFor();
  await checkAccessibility(page);
  expect(ticketOf(here, 'mira', title)).toMatchObject({ state: 'active', sharer: { name: 'Lina Wirawan' } });

  const friend = await friendOf(here, 'mira');
  // Whoever takes their time finds the ticket itself over the screen: that is the first look as well.
  const way = [button(friend, 'Later'), button(friend, /^Tickets/), button(friend, /^Cinevane/)];
  await until(async () => {
    if (ticketOf(here, 'lina', title)?.state === 'transferred') return true;
    if (await heading(friend, 'Tickets').isVisible()) return false;
    for (const step of way) {
      if (!(await step.isVisible())) continue;
      await step.click({ timeout: 1000 }).catch(() => undefined);
      break;
    }
    return false;
  });

  // The giver has not heard of it yet, and is too late.
  await tap(page, /^Take back, /, page.getByText('Take it back?'));
  await button(page, 'Take back').click();
  await page.getByText(/^Accepted/).waitFor();
});

journey('shares one use of a ticket, and has it back when the friend has not looked yet', async (here) => {
  const { page } = here;
  const usesLeft = () => getValue(ticketOf(here, 'lina', 'Film club'), 'redemption.remain');
  hasHeardAll(here, 'lina');
  await signIn(here, 'lina');
  await tap(page, /^Cinevane/, button(page, /^Tickets/));
  await tap(page, /^Tickets/, heading(page, 'Tickets'));
  await tap(page, 'Show as a list', button(page, 'Show as cards'));
  await tap(page, /Film club/, button(page, 'Show as a list'));
  await tap(page, 'Give the ticket to someone', button(page, 'Share one use'));
  await checkAccessibility(page);
  await tap(page, 'Share one use', button(page, /Mira Tan/));
  await tap(page, /Mira Tan/, button(page, 'Confirm'));
  await button(page, 'Confirm').click();
  await page.getByText('Sent to Mira Tan').waitFor();
  expect([usesLeft(), ticketOf(here, 'mira', 'Film club')?.redemption]).toMatchObject([4, { remain: 1 }]);

  await tap(page, 'Give the ticket to someone', heading(page, 'Shared with'));
  await tap(page, /^Take back, /, page.getByText('Take it back?'));
  await button(page, 'Take back').click();
  await page.getByText('Taken back').waitFor();
  expect([usesLeft(), ticketOf(here, 'mira', 'Film club')]).toEqual([5, undefined]);
});

journey('invites a friend, who hears of it at once and says no, then yes, too late', async (here) => {
  const { page } = here;
  hasHeardAll(here, 'mira');
  hasHeardAll(here, 'emil');
  await signIn(here, 'mira');
  const friend = await friendOf(here, 'emil');
  const invitation = friend.getByText('Mira Tan shared a card with you');
  const invite = async () => {
    await page.getByRole('checkbox', { name: /Emil Brandt/ }).click();
    await button(page, 'Send to 1 person').click();
    await page.getByText('Sent to Emil Brandt').waitFor();
    await invitation.waitFor();
  };
  await tap(page, /^Morrowbean/, button(page, /^Share/));
  await tap(page, /^Share/, heading(page, 'Share'));
  await checkAccessibility(page);
  await invite();
  await checkAccessibility(friend);
  await button(friend, 'Later').click();
  await tap(friend, /^Morrowbean/, button(friend, 'No, thanks'));
  await checkAccessibility(friend);
  await tap(friend, 'No, thanks', heading(friend, 'Wallet'));
  await button(friend, /^Morrowbean/).waitFor({ state: 'detached' });

  await tap(page, /^Share/, heading(page, 'Shared with'));
  await page.getByText('Declined').waitFor();
  await checkAccessibility(page);
  await tap(page, 'Share with more people', heading(page, 'Share'));
  await invite();
  await tap(page, /^Share/, heading(page, 'Shared with'));
  await tap(page, /^Take back, /, page.getByText('Take it back?'));
  await button(page, 'Take back').click();
  await page.getByText('Taken back').waitFor();
  await button(friend, 'Accept').click();
  await friend.getByText('Card cancelled').waitFor();
  await button(friend, 'OK').click();
  await invitation.waitFor({ state: 'detached' });
  expect(await button(friend, /^Morrowbean/).count()).toBe(0);
});

journey('gives a card to somebody without the app, who finds it with the first sign-in', async (here) => {
  const { page, backend } = here;
  const mobile = '4915120000007';
  await signIn(here, 'emil');
  await tap(page, /^Pixelyard.*, 2$/, button(page, 'Send as a gift'));
  await checkAccessibility(page);
  await tap(page, 'Send as a gift', page.getByPlaceholder('Name or number'));
  await page.getByPlaceholder('Name or number').fill('0151 20000007');
  await tap(page, /^01512/, button(page, 'Confirm'));
  await button(page, 'Confirm').click();
  await page.getByText('Waiting to be accepted').waitFor();
  await checkAccessibility(page);

  const friend = await phoneOf(here);
  await enterNumber({ page: friend, backend }, mobile);
  await enterCode({ page: friend, backend }, mobile);
  await friend.getByText('Emil Brandt shared a card with you').waitFor();
  await checkAccessibility(friend);
  await button(friend, 'Accept').click();
  await friend.getByLabel(/^Given name/).fill('Ada');
  await friend.getByLabel(/^Family name/).fill('Moss');
  await friend.getByLabel(/^Email/).fill('ada@mail.example');
  await chooseBirth(friend);
  await friend.getByRole('checkbox').click();
  await button(friend, 'Open my wallet').click();
  await hasCard(friend, 'Pixelyard');
  const given = () => backend.records.find('card', cardId('emil', 'pixelyard'))?.row.state;
  await until(() => given() === 'transferred');
});
