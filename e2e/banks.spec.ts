/** Payments that are finished in another app, or on a page of a bank. */
import type { Page } from 'playwright-core';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { addCard, agrees, checkOut, ordersOf, PAID, paidOrders } from './support/payments';
import { button } from './support/taps';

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
  await checkAccessibility(page);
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

journey('ends what somebody has left open at their bank, or leads them back there', async (here) => {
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

  // Nothing can be ordered twice: the payment is looked at, and ended.
  expect(await button(page, 'Check out').count()).toBe(0);
  await button(page, 'See the payment').click();
  await button(page, 'Open the page again').waitFor();
  await checkAccessibility(page);
  await button(page, 'End the payment').click();
  await page.getByText(/^Your earlier payment was cancelled/).waitFor();
  await button(page, 'Check out').click();
  await addCard(here);
  await button(page, 'Pay S$4.80').click();
  await page.getByText(PAID).waitFor();
  await agrees(here, true);
});

journey('shows what a closed app has left open at a bank, and ends it there', async (here) => {
  const { page } = here;
  await checkOut(here);
  await payOnPage(here);
  await page.reload();
  await page.getByText("This payment isn't finished yet.").waitFor({ timeout: 40_000 });
  await checkAccessibility(page);
  await button(page, 'End the payment').click();
  await page.getByText('Nothing was taken.').waitFor();
  await agrees(here, false);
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
