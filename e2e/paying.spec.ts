/**
 * Between "pay" and "paid" everything can break: the phone, the network, the bank. Afterwards the server's orders,
 * the phone's bag and what the person was told have to agree.
 */
import type { Page } from 'playwright-core';
import { codes } from '../tools/backend/world/codes';
import { cardId, personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { friendOf } from './support/friend';
import { type Journey, journey } from './support/journey';
import { hasHeardAll } from './support/news';
import { hold, scan } from './support/scan';
import { signIn } from './support/signIn';
import { button } from './support/taps';

const PAID = 'Payment successful';
const UNPAID = 'Payment failed';

/** Answers a question for later: has the page said meanwhile that it is paid, for however short? */
async function listenForPaid(page: Page): Promise<() => Promise<boolean>> {
  await page.evaluate((paid) => {
    const look = () => {
      if (document.body.textContent?.includes(paid)) Reflect.set(window, 'isCalledPaid', true);
    };
    new MutationObserver(look).observe(document.body, { subtree: true, childList: true, characterData: true });
  }, PAID);
  return () => page.evaluate(() => Reflect.has(window, 'isCalledPaid'));
}

async function openBag({ page }: Journey): Promise<void> {
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  await button(page, /^Morrowbean/).click();
  await button(page, /^Order/).click();
}

const menuOf = (page: Page) => page.frameLocator('iframe[title="Order"]');

/** A drink to be picked up, and the sheet that wants to be paid for it. */
async function checkOut(here: Journey, drink: 'Cortado' | 'Flat white' = 'Cortado'): Promise<void> {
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
  await button(page, 'Order without').click();
  await button(page, /^Pay S/).waitFor();
}

async function addCard({ page }: Journey): Promise<void> {
  await button(page, 'Add a card').click();
  await page.getByRole('radio', { name: /4242/, checked: true }).waitFor();
}

const ordersOf = ({ backend }: Journey) => backend.records.live('purchase', personId('mira'));
const paidOrders = (here: Journey): number => ordersOf(here).filter(({ status }) => status === 'completed').length;

/** Nothing is left open, and the bag is full as long as nobody has paid for it. */
async function agrees(here: Journey, isPaid: boolean): Promise<void> {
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

journey('pays for a bag with a new card, after one that was declined', async (here) => {
  const { page } = here;
  await checkOut(here, 'Flat white');
  await checkAccessibility(page);
  await addCard(here);
  await page.evaluate(() => orvikDevice?.playPayments({ answer: 'decline', reason: 'insufficient_funds' }));
  await button(page, 'Pay S$5.40').click();
  await page.getByText(UNPAID).waitFor();
  await page.getByRole('alert').waitFor();
  // Nobody has to leave the sheet for another card.
  await button(page, 'Add a card').waitFor();
  await checkAccessibility(page);
  expect(paidOrders(here)).toBe(0);
  await page.evaluate(() => orvikDevice?.playPayments({ answer: 'accept' }));
  await button(page, 'Pay S$5.40').click();
  await page.getByText(PAID).waitFor();
  await button(page, 'Receipt S$5.40').waitFor();
  // The shop's page behind it knows, too.
  await menuOf(page)
    .getByRole('button', { name: /^View bag/ })
    .waitFor({ state: 'hidden' });
  await agrees(here, true);
});

journey(
  'puts the new price into the bag when the old one is refused, and calls nothing paid meanwhile',
  async (here) => {
    const { page, backend } = here;
    await checkOut(here);
    await addCard(here);
    const cortado = backend.records.all('product').find(({ row }) => row.sku === 'cortado')?.row;
    backend.records.put({ id: String(cortado?.id), _model: 'product', unitPrice: 5 }, null);
    const wasCalledPaid = await listenForPaid(page);
    await button(page, 'Pay S$4.80').click();
    await page.getByText(/^A price has changed/).waitFor();
    // The sheet goes before anybody has read it.
    await page.getByText(/^Your bag has changed/).waitFor();
    await page.getByText('S$5.00', { exact: true }).last().waitFor();
    expect([await wasCalledPaid(), paidOrders(here)]).toEqual([false, 0]);
    await button(page, 'Check out').click();
    await button(page, 'Pay S$5.00').click();
    await page.getByText(PAID).waitFor();
    expect(await wasCalledPaid()).toBe(true);
    await agrees(here, true);
  },
);

const BREAKS = [
  {
    what: 'the order is lost on its way',
    call: 'Cards.orderPay',
    fault: { kind: 'drop', when: 'before' },
  },
  {
    what: 'the answer to the order is lost',
    call: 'Cards.orderPay',
    fault: { kind: 'drop', when: 'after' },
  },
  {
    what: 'the answer to the payment is lost',
    call: 'Cards.orderCommit',
    fault: { kind: 'drop', when: 'after' },
  },
  { what: 'the payment is heard of late', call: 'Cards.orderCommit', fault: { kind: 'delay', ms: 4000 } },
] as const;

for (const { what, call, fault } of BREAKS) {
  journey(`tells the truth when ${what}`, async (here) => {
    await checkOut(here);
    await addCard(here);
    here.backend.faults.add({ call, times: 1, fault });
    await button(here.page, 'Pay S$4.80').click();
    // The browser may have sent it again by itself.
    const told = here.page.getByText(new RegExp(`^(${PAID}|${UNPAID})$`));
    const text = await told.textContent({ timeout: 40_000 });
    await agrees(here, text === PAID);
  });
}

journey('finds out after a restart what became of an order that nobody has paid yet', async (here) => {
  const { page, backend } = here;
  await checkOut(here);
  await addCard(here);
  await page.evaluate(() => orvikDevice?.playPayments({ answer: 'never' }));
  await button(page, 'Pay S$4.80').click();
  await page.getByText('Processing your payment').waitFor();
  while (backend.received('Cards.orderPay').length === 0) await page.waitForTimeout(200);
  await page.reload();
  await agrees(here, false);
});

journey('finishes a payment after a restart, and says so', async (here) => {
  const { page, backend } = here;
  await checkOut(here);
  await addCard(here);
  backend.faults.add({ call: 'Cards.orderCommit', times: 1, fault: { kind: 'silence' } });
  await button(page, 'Pay S$4.80').click();
  while (backend.received('Cards.orderCommit').length === 0) await page.waitForTimeout(200);
  await page.reload();
  await page.getByText(PAID).waitFor({ timeout: 40_000 });
  await checkAccessibility(page);
  await agrees(here, true);
});

async function payOnPage({ page }: Journey): Promise<void> {
  await page.getByRole('radio', { name: 'PayNow' }).click();
  await button(page, 'Pay S$4.80').click();
  await page.getByText('Finish paying in the app or on the page that has opened.').waitFor({ state: 'attached' });
}

const bankOf = (page: Page) => page.frameLocator('iframe').last();

journey('pays on the page of a bank, which leads back', async (here) => {
  const { page } = here;
  await checkOut(here);
  await payOnPage(here);
  await bankOf(page).getByRole('link', { name: 'Cancel' }).press('Enter');
  await page.getByRole('radio', { name: 'PayNow', checked: true }).waitFor();
  expect(paidOrders(here)).toBe(0);
  await payOnPage(here);
  await bankOf(page).getByRole('link', { name: 'Pay' }).press('Enter');
  await page.getByText(PAID).waitFor();
  await agrees(here, true);
});

journey('lets people turn back from a wallet’s page and pay otherwise, once', async (here) => {
  const { page } = here;
  await checkOut(here);
  await addCard(here);
  await payOnPage(here);
  await button(page, 'Close').click();
  await button(page, 'Pay another way').click();
  const card = page.getByRole('radio', { name: /4242/ });
  await card.waitFor();
  expect(await page.getByRole('alert').allTextContents()).toEqual([]);
  await card.click();
  await button(page, 'Pay S$4.80').click();
  await page.getByText(PAID).waitFor();
  await agrees(here, true);
});

journey('checks out anew for who has left a payment at its bank, and leads back there who has not', async (here) => {
  const { page } = here;
  await checkOut(here);
  await payOnPage(here);
  await button(page, 'Close').click();
  await button(page, 'Open the page again').click();
  await bankOf(page).getByRole('link', { name: 'Pay' }).waitFor();
  await button(page, 'Close').click();
  await button(page, 'Pay another way').waitFor();
  await checkAccessibility(page);
  await button(page, 'Close').click();

  await button(page, 'Check out').click();
  await page.getByText(/^Your earlier payment was cancelled/).waitFor();
  await addCard(here);
  await button(page, 'Pay S$4.80').click();
  await page.getByText(PAID).waitFor();
  await agrees(here, true);
});

journey('finishes what was paid in a wallet while the app was closed', async (here) => {
  const { page } = here;
  await checkOut(here);
  await payOnPage(here);
  const [order] = ordersOf(here);
  await page.evaluate((id) => {
    orvikDevice?.closeApp();
    orvikDevice?.openLink(`orvik://paynow/success/stripe/${id}`);
  }, String(order?.intentId));
  await page.reload();
  await page.getByText(PAID).waitFor({ timeout: 40_000 });
  await agrees(here, true);
});

journey(
  'pays a bill at a till with a gift card and a card, or takes neither, and tops the gift card up',
  async (here) => {
    const { page, backend } = here;
    const balance = () => backend.records.find('card', cardId('mira', 'pixelyard'))?.row.storedValue;
    hasHeardAll(here, 'mira');
    await signIn(here, 'mira');
    await button(page, /^Pixelyard/).click();
    await hold(here, null);
    await button(page, 'Pay').click();
    await page.getByText('Point the camera at a code').waitFor();
    await hold(here, codes().bill);
    await page.getByText('2 × An hour of pinball').waitFor();
    await checkAccessibility(page);
    await button(page, 'Pay S$40.50').click();
    await addCard(here);
    await page.getByRole('checkbox', { name: /Pixelyard/ }).click();
    await page.getByRole('radio', { name: /4242, S\$4.00/, checked: true }).waitFor();
    await checkAccessibility(page);
    await page.evaluate(() => orvikDevice?.playPayments({ answer: 'decline' }));
    await button(page, 'Pay S$40.50').click();
    await page.getByRole('alert').waitFor();
    expect(balance()).toMatchObject({ balance: 36.5 });
    await page.evaluate(() => orvikDevice?.playPayments({ answer: 'accept' }));
    await button(page, 'Pay S$40.50').click();
    await page.getByText(PAID).waitFor();
    expect(balance()).toMatchObject({ balance: 0 });

    await button(page, 'Add money').click();
    await page.getByRole('radio', { name: /S\$45.00/ }).click();
    await checkAccessibility(page);
    await button(page, 'Pay S$45.00').click();
    await button(page, 'Pay S$45.00').click();
    await page.getByText(PAID).waitFor();
    await page.getByText('S$50.00').last().waitFor();
    expect([paidOrders(here), balance()]).toMatchObject([2, { balance: 50 }]);

    await button(page, 'Payment').click();
    await page.getByText('•••• 4242').waitFor();
    await checkAccessibility(page);
    await button(page, 'Delete, •••• 4242').press('Enter');
    await button(page, 'Delete').click();
    await page.getByText('•••• 4242').waitFor({ state: 'detached' });
    expect(backend.received('Cards.paymentMethodsDelete')).toHaveLength(1);
  },
);

journey('orders by the code on the phone of a shop’s staff, who take the money at the counter', async (here) => {
  const { page, backend } = here;
  hasHeardAll(here, 'kenji');
  const staff = await friendOf(here, 'kenji');
  await scan({ page: staff, backend }, codes().staff);
  await staff.getByRole('radio', { name: 'Card', exact: true }).click();
  await staff.getByRole('textbox').fill('480');
  await button(staff, 'Show the code').click();
  const code = staff.getByRole('img', { name: 'Card code' });
  await code.waitFor();
  await checkAccessibility(staff);

  await checkOut(here);
  await page.getByRole('radio', { name: 'Pay at the counter' }).click();
  await hold(here, null);
  await button(page, 'Pay S$4.80').click();
  await page.getByText('Scan the code on the staff').first().waitFor();
  const wasCalledPaid = await listenForPaid(page);
  await hold(here, `data:image/png;base64,${(await code.screenshot()).toString('base64')}`);
  await page.getByText('Please pay at the counter').waitFor();
  await checkAccessibility(page);
  expect(await wasCalledPaid()).toBe(false);
  // For the shop's books: who takes it, and by which means.
  expect(backend.received('Cards.orderPay')).toMatchObject([
    { fields: { payments: [{ staffId: 'barista-7', intent: { type: 'card' } }] } },
  ]);
  await button(page, 'OK').click();
  await agrees(here, true);
});
