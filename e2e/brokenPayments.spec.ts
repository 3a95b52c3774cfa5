/**
 * Between "pay" and "paid" everything can break: the phone, the network, the bank. Afterwards the server's orders,
 * the phone's bag and what the person was told have to agree.
 */
import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { addCard, agrees, checkOut, PAID, UNPAID } from './support/payments';
import { button } from './support/taps';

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
