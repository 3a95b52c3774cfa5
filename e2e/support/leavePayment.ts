import type { Page } from 'playwright-core';
import { button } from './taps';

/** Begins to pay on another page, closes that and then the sheet: the payment stays open. */
export async function leavePayment(page: Page, amount: string): Promise<void> {
  await page.getByRole('radio', { name: 'PayNow' }).click();
  await button(page, `Pay ${amount}`).click();
  await page.getByText('Finish paying in the app or on the page that has opened.').waitFor({ state: 'attached' });
  await button(page, 'Close').click();
  await button(page, 'Pay another way').waitFor();
  await button(page, 'Close').click();
}
