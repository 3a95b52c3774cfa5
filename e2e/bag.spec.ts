/** What somebody puts into a card's bag, and what becomes of it. */
import type { FrameLocator, Page } from 'playwright-core';
import { personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { leavePayment } from './support/leavePayment';
import { signIn } from './support/signIn';
import { button } from './support/taps';

/** With the keyboard: clicks of this runner get lost on their way into a frame. */
const press = (site: FrameLocator, name: string | RegExp): Promise<void> =>
  site.getByRole('button', { name }).press('Enter');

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
  // Whoever goes by keys goes on from there.
  await menu
    .getByRole('button', { name: `Add ${name}` })
    .and(menu.locator(':focus'))
    .waitFor();
}

const bagOnPhone = (page: Page, text: string, total: string): Promise<void> =>
  page
    .frameLocator('iframe[title="Order"]')
    .getByRole('button', { name: new RegExp(`${text}.*${total}`) })
    .waitFor();

journey(
  'keeps what a brand’s page puts into the bag, also without a network, and lets people change one of many',
  async (here) => {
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
    const again = await openMenu(here);
    await bagOnPhone(page, 'View bag · 3', '15.60');
    expect(backend.received('Cards.order')).toEqual([]);

    // Of many pieces one more is wanted in another way.
    await press(again, /^View bag/);
    const more = button(page, 'One more Flat white');
    for (const count of [3, 4, 5]) {
      await more.click();
      await page.getByRole('img', { name: `${count} pieces` }).waitFor();
    }
    await button(page, /^Flat white/).click();
    await page.getByText('1/5').waitFor();
    await button(page, 'One more Flat white').click();
    await page.getByText('6/6').waitFor();
    // Whoever can't swipe gets back to the first one, too.
    const pieces = (place: string) => page.locator(`[role=slider][aria-valuetext="${place}"]`);
    await pieces('6 / 6').press('Home');
    await pieces('1 / 6').press('End');
    await pieces('6 / 6').waitFor();
    await button(page, /^Size/).click();
    await page.getByRole('radio', { name: /^Large/ }).click();
    await button(page, 'Confirm · S$33.60').click();
    await button(page, 'Flat white S$27.00 Regular, Whole milk').waitFor();
    await button(page, 'Flat white S$6.60 Large, Whole milk').waitFor();
  },
);

journey('keeps an address that is used once, and gives the bag back when its payment is left', async (here) => {
  const { page, backend } = here;
  const bringTo = async (address: string | RegExp) => {
    await button(page, 'Confirm').click();
    const once = button(page, 'Use once');
    const next = button(page, 'Continue');
    await once.or(next).first().waitFor();
    if (await once.isVisible()) await once.click();
    await next.click();
    await page.getByRole('heading', { name: 'Delivery time' }).waitFor();
    await button(page, 'Confirm').click();
    await button(page, address).waitFor();
  };
  await signIn(here, 'mira');
  const menu = await openMenu(here);
  await press(menu, 'Add Cortado');
  await press(menu, /^View bag/);
  await button(page, 'Delivery').click();
  await page.getByRole('textbox', { name: 'Address' }).fill('Joo Chiat');
  await button(page, /^Umaroku Joo Chiat/).click();
  await page.getByRole('textbox', { name: 'Postal code' }).waitFor();
  await checkAccessibility(page);
  await bringTo(/^22 Joo Chiat Walk/);
  await button(page, /^22 Joo Chiat Walk/).click();
  await page.getByRole('textbox', { name: 'Unit number' }).fill('09');
  await bringTo(/^22 Joo Chiat Walk #09/);
  // Only another time is wanted.
  await button(page, /^22 Joo Chiat Walk #09/).click();
  await bringTo(/^22 Joo Chiat Walk #09/);

  await button(page, 'Check out').click();
  await button(page, 'Continue without').click();
  await leavePayment(page, 'S$11.80');
  const note = page.getByText("A payment for this bag isn't finished yet.");
  await note.waitFor();
  await checkAccessibility(page);
  await button(page, 'One more Cortado').click();
  await note.waitFor({ state: 'detached' });
  await page.getByRole('img', { name: '2 pieces' }).waitFor();
  expect(backend.records.live('purchase', personId('mira'))).toMatchObject([{ status: 'cancelled' }]);
});
