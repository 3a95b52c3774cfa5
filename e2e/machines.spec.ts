/** Machines open for money that is held: whatever breaks off, nobody pays for a door that stayed shut. */

import { codes } from '../tools/backend/world/codes';
import type { PersonKey } from '../tools/backend/world/people';
import { cardId, personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { scan } from './support/scan';
import { signIn } from './support/signIn';
import { button } from './support/taps';

const CODES = codes();
const OPEN = 'The door is open';

const holdsOf = ({ backend }: Journey, person: PersonKey) =>
  backend.records.live('hold', personId(person)).map(({ state }) => state);
const ordersOf = ({ backend }: Journey, person: PersonKey) =>
  backend.records.live('purchase', personId(person)).map(({ status }) => status);
const balanceOf = ({ backend }: Journey) => backend.records.find('card', cardId('priya', 'umaroku'))?.row.storedValue;

/** `curl …/control`, as somebody who plays the machine does it. */
const play = ({ backend }: Journey, order: object) =>
  fetch(`${backend.url}/control`, { method: 'POST', body: JSON.stringify(order) });

async function addCard({ page }: Journey): Promise<void> {
  await button(page, 'Add a card').click();
}

journey('opens a machine with a new card, and charges what was taken out', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await scan(here, CODES.vending);
  await page.getByText('You pay only for what you take').waitFor();
  await checkAccessibility(page);
  await addCard(here);
  await page.getByText(OPEN).waitFor();
  await checkAccessibility(page);
  await page.getByText(OPEN).waitFor({ state: 'detached' });
  expect([holdsOf(here, 'mira'), ordersOf(here, 'mira')]).toEqual([['claimed'], ['completed']]);
  expect((await play(here, { machine: 'UM-0417', taken: 2 })).ok).toBe(true);
  const receipts = here.backend.records.live('message', personId('mira')).filter(({ kind }) => kind === 'receipt');
  expect(receipts).toContainEqual(expect.objectContaining({ lines: [['2 × Hot broth', 9]] }));
});

journey('opens a machine with the wallet of the phone, once that has agreed', async (here) => {
  const { page } = here;
  await page.evaluate(() => {
    orvikDevice?.setNativePay(true);
    orvikDevice?.setDevice({ isPackageInstalled: () => Promise.resolve(true) });
  });
  await signIn(here, 'mira');
  await scan(here, CODES.vending);
  await page.evaluate(() => orvikDevice?.playPayments({ answer: 'decline' }));
  await button(page, 'Authorise with Google Pay').click();
  await page.getByText('The door stays shut').waitFor();
  expect(ordersOf(here, 'mira')).toEqual([]);
  await page.evaluate(() => orvikDevice?.playPayments({ answer: 'accept' }));
  await button(page, 'Try again').click();
  await button(page, 'Authorise with Google Pay').click();
  await page.getByText(OPEN).waitFor();
  expect(ordersOf(here, 'mira')).toEqual(['completed']);
});

journey('opens a fridge for a balance without a tap, and takes no more than its things cost', async (here) => {
  const { page } = here;
  await signIn(here, 'priya');
  await scan(here, CODES.fridge);
  await page.getByText(OPEN).waitFor();
  expect(balanceOf(here)).toMatchObject({ balance: 25 });
  await play(here, { machine: 'UM-0733', taken: 1 });
  expect(balanceOf(here)).toMatchObject({ balance: 18.2 });
});

journey('says why a machine stays shut, holds nothing, and leads to more money where that is missing', async (here) => {
  const { page } = here;
  await signIn(here, 'priya');
  for (const [code, title, advice] of [
    [CODES.busyMachine, 'Somebody is using the machine', 'Try again'],
    [CODES.cellarFridge, "The machine isn't available", 'Done'],
  ] as const) {
    await scan(here, code);
    await button(page, /^Authorise with/).click();
    await page.getByText(title).waitFor();
    await checkAccessibility(page);
    await button(page, advice).waitFor();
    await button(page, 'Close').click();
    await page.getByText(title).waitFor({ state: 'detached' });
  }
  expect([ordersOf(here, 'priya'), balanceOf(here)]).toMatchObject([[], { balance: 25 }]);

  const storedValue = { ...Object(balanceOf(here)), balance: 5 };
  here.backend.records.put({ id: cardId('priya', 'umaroku'), _model: 'card', storedValue }, personId('priya'));
  await page.reload();
  await page.getByText('S$5.00').first().waitFor();
  await scan(here, CODES.vending);
  await button(page, /^Authorise with/).click();
  await page.getByText('Add S$15.00 to continue.').waitFor();
  await checkAccessibility(page);
  await button(page, 'Top up now').click();
  await page.getByRole('textbox', { name: 'Amount in SGD' }).waitFor();
});

journey('gives the money back to somebody who leaves while it is held', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'priya');
  await scan(here, CODES.vending);
  const late = new AbortController();
  const fault = { kind: 'delay', ms: 60_000, over: late.signal } as const;
  backend.faults.add({ call: 'Cards.orderPay', times: 1, fault });
  await button(page, /^Authorise with/).click();
  // The door may open at any moment: there is no way back yet.
  await page.waitForTimeout(1000);
  await page.keyboard.press('Escape');
  expect(await button(page, 'Close').count()).toBe(0);
  await page.getByText(/^The machine is taking longer than usual/).waitFor({ timeout: 15_000 });
  await button(page, 'Close').click();
  await page.getByText('You pay only for what you take').waitFor({ state: 'detached' });
  while (ordersOf(here, 'priya')[0] !== 'cancelled') await page.waitForTimeout(200);
  // The machine's order arrives after all.
  late.abort();
  await page.waitForTimeout(1000);
  expect([ordersOf(here, 'priya'), balanceOf(here)]).toMatchObject([['cancelled'], { balance: 25 }]);
  expect(await page.getByText(OPEN).count()).toBe(0);
});

journey('holds the money once when the connection breaks off, and says what became of the door', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'priya');
  await scan(here, CODES.vending);
  await button(page, /^Authorise with/).waitFor();
  await page.context().setOffline(true);
  await button(page, /^Authorise with/).click();
  await page.getByText('Internet connection needed').waitFor();
  await page.context().setOffline(false);
  await page.getByText('Back online').waitFor();
  await checkAccessibility(page);
  await button(page, 'Continue').click();
  backend.faults.add({ call: 'Cards.orderPay', times: 1, fault: { kind: 'drop', when: 'after' } });
  await button(page, /^Authorise with/).click();
  await page.getByText(OPEN).waitFor({ timeout: 40_000 });
  expect([ordersOf(here, 'priya'), balanceOf(here)]).toMatchObject([['completed'], { balance: 5 }]);
});
