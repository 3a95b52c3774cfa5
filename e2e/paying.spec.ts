import type { Locator, Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { getContrastRatio, SIGN_CONTRAST } from '@/shared/ui/theme/colors';
import { codes } from '../tools/backend/world/codes';
import { cardId, personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { friendOf } from './support/friend';
import { journey } from './support/journey';
import { hasHeardAll } from './support/news';
import {
  addCard,
  agrees,
  checkOut,
  listenForPaid,
  menuOf,
  PAID,
  paidOrders,
  readBesidePaid,
  UNPAID,
} from './support/payments';
import { type Colour, coloursOnScreen } from './support/pixels';
import { hold, scan } from './support/scan';
import { signIn } from './support/signIn';
import { button } from './support/taps';

/** In the middle of the sign that says whether it is chosen. */
async function colourOf(page: Page, method: Locator): Promise<Colour | undefined> {
  const sign = await method.locator('[aria-hidden="true"]').last().boundingBox();
  const { width, height } = page.viewportSize() ?? { width: 1, height: 1 };
  if (!sign) return undefined;
  return (await coloursOnScreen(page, [[(sign.x + sign.width / 2) / width, (sign.y + sign.height / 2) / height]]))[0];
}

journey('pays for a bag with a new card, after one that was declined', async (here) => {
  const { page } = here;
  await checkOut(here, 'Flat white');
  await checkAccessibility(page);
  // Also where somebody has the system replace all colours.
  await page.emulateMedia({ forcedColors: 'active', colorScheme: 'dark' });
  const [chosen, other] = [true, false].map((checked) => page.getByRole('radio', { checked }).first());
  if (chosen && other) expect(await colourOf(page, chosen)).not.toEqual(await colourOf(page, other));
  // The app itself is dark, and such a ground can be white.
  await page.emulateMedia({ forcedColors: 'active', colorScheme: 'light' });
  const rings = page.getByRole('radio').locator('[aria-hidden="true"] > div[style*="border-color"]');
  await until(async () => {
    const colours = await rings.evaluateAll((all) => all.map((ring) => getComputedStyle(ring).borderTopColor));
    return colours.length > 0 && colours.every((colour) => getContrastRatio(colour, '#FFFFFF') >= SIGN_CONTRAST);
  });
  await page.emulateMedia({ forcedColors: 'none' });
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
  const besidePaid = readBesidePaid(page);
  await button(page, 'Pay S$5.40').click();
  // Once is enough: the bag below tells of the order when the sheet has gone.
  expect(await besidePaid).toContain(PAID);
  expect(await besidePaid).not.toContain('Your order is in');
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
    await page.getByText(/^Your bag has changed.*try again/).waitFor();
    // The sheet goes before anybody has read it.
    await page.getByText(/^Your bag has changed.*before you order/).waitFor();
    await page.getByText('S$5.00', { exact: true }).last().waitFor();
    expect([await wasCalledPaid(), paidOrders(here)]).toEqual([false, 0]);
    await button(page, 'Check out').click();
    await button(page, 'Pay S$5.00').click();
    await page.getByText(PAID).waitFor();
    expect(await wasCalledPaid()).toBe(true);
    await agrees(here, true);
  },
);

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
    await button(page, 'Delete, Pixelyard').waitFor({ state: 'attached' });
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
  // The brand says on the card who works for it; a code could name anybody.
  const formData = { staffId: 'barista-7' };
  backend.records.put({ id: cardId('kenji', 'morrowbean'), _model: 'card', formData }, personId('kenji'));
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
  await button(page, 'Pay at the counter').click();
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
