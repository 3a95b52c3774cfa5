/** What somebody puts into a card's bag, and what becomes of it. */
import type { FrameLocator, Page } from 'playwright-core';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { signIn } from './support/signIn';

/** With the keyboard: clicks of this runner get lost on their way into a frame. */
const press = (site: FrameLocator, name: string): Promise<void> => site.getByRole('button', { name }).press('Enter');

async function openMenu({ page }: Journey): Promise<FrameLocator> {
  await page
    .getByRole('button', { name: /^Morrowbean/ })
    .first()
    .click();
  await page.getByRole('button', { name: /^Order/ }).click();
  return page.frameLocator('iframe[title="Order"]');
}

/** What can be had in several ways is asked for. */
async function addAsItComes({ page }: Journey, menu: FrameLocator, name: string): Promise<void> {
  await press(menu, `Add ${name}`);
  await page.getByRole('heading', { name }).waitFor();
  await checkAccessibility(page);
  await page.getByRole('button', { name: /^Add · / }).press('Enter');
}

const bagOnPhone = (page: Page, text: string, total: string): Promise<void> =>
  page
    .frameLocator('iframe[title="Order"]')
    .getByRole('button', { name: new RegExp(`${text}.*${total}`) })
    .waitFor();

journey('keeps what a brand’s page puts into the bag, with its prices, also without a network', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  const menu = await openMenu(here);
  await addAsItComes(here, menu, 'Flat white');
  await bagOnPhone(page, 'View bag · 1', '5.40');
  await page.context().setOffline(true);
  await addAsItComes(here, menu, 'Flat white');
  await press(menu, 'Add Cortado');
  await bagOnPhone(page, 'View bag · 3', '15.60');
  await page.context().setOffline(false);

  // The process ends, and the app starts anew.
  await page.reload();
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  await openMenu(here);
  await bagOnPhone(page, 'View bag · 3', '15.60');
  expect(backend.received('Cards.order')).toEqual([]);
});
