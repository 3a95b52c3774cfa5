import type { Page } from 'playwright-core';
import { personId } from '../../tools/backend/world/people';
import type { Journey } from './journey';
import { signIn } from './signIn';
import { button } from './taps';

export const PAID = 'Payment successful';
export const UNPAID = 'Payment failed';

/** Answers a question for later: has the page said meanwhile that it is paid, for however short? */
export async function listenForPaid(page: Page): Promise<() => Promise<boolean>> {
  await page.evaluate((paid) => {
    const look = () => {
      if (document.body.textContent?.includes(paid)) Reflect.set(window, 'isCalledPaid', true);
    };
    new MutationObserver(look).observe(document.body, { subtree: true, childList: true, characterData: true });
  }, PAID);
  return () => page.evaluate(() => Reflect.has(window, 'isCalledPaid'));
}

/** All that the page says a second after it has said that it is paid, which it does for two. */
export const readBesidePaid = (page: Page): Promise<string> =>
  page.evaluate(
    (paid) =>
      new Promise((resolve) => {
        const read = () => document.body.textContent ?? '';
        const watch = new MutationObserver(() => {
          if (!read().includes(paid)) return;
          watch.disconnect();
          setTimeout(() => resolve(read()), 1000);
        });
        watch.observe(document.body, { subtree: true, childList: true, characterData: true });
      }),
    PAID,
  );

async function openBag({ page }: Journey): Promise<void> {
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  await button(page, /^Morrowbean/).click();
  await button(page, /^Order/).click();
}

export const menuOf = (page: Page) => page.frameLocator('iframe[title="Order"]');

/** A drink to be picked up, and the sheet that wants to be paid for it. */
export async function checkOut(here: Journey, drink: 'Cortado' | 'Flat white' = 'Cortado'): Promise<void> {
  const { page } = here;
  await signIn(here, 'mira');
  await openBag(here);
  await menuOf(page)
    .getByRole('button', { name: `Add ${drink}` })
    .press('Enter');
  if (drink === 'Flat white') await button(page, 'Add · S$5.40').press('Enter');
  await menuOf(page)
    .getByRole('button', { name: /^View bag/ })
    .press('Enter');
  await button(page, 'Pickup').click();
  await button(page, /^Morrowbean Orchard/).click();
  await button(page, 'Confirm').click();
  await button(page, 'Continue').click();
  await button(page, 'Check out').click();
  await button(page, 'Continue without').click();
  await button(page, /^Pay S/).waitFor();
}

export async function addCard({ page }: Journey): Promise<void> {
  await button(page, 'Add a card').click();
  await page.getByRole('radio', { name: /4242/, checked: true }).waitFor();
}

export const ordersOf = ({ backend }: Journey) => backend.records.live('purchase', personId('mira'));
export const paidOrders = (here: Journey): number =>
  ordersOf(here).filter(({ status }) => status === 'completed').length;

/** Nothing is left open, and the bag is full as long as nobody has paid for it. */
export async function agrees(here: Journey, isPaid: boolean): Promise<void> {
  const { page } = here;
  const deadline = Date.now() + 40_000;
  while (ordersOf(here).some(({ status }) => status === 'pending') && Date.now() < deadline) {
    await page.waitForTimeout(500);
  }
  expect(ordersOf(here).filter(({ status }) => status === 'pending')).toEqual([]);
  expect(paidOrders(here)).toBe(isPaid ? 1 : 0);
  await page.reload();
  await openBag(here);
  const bag = menuOf(page).getByRole('button', { name: /^View bag · 1/ });
  if (!isPaid) return bag.waitFor();
  await menuOf(page).getByRole('button', { name: 'Add Cortado' }).waitFor();
  expect(await bag.count()).toBe(0);
}
