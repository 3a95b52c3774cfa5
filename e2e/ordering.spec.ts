/** Lunch in a minute: choose, change your mind, say where you are, order. */
import type { FrameLocator, Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { encodePayload } from '@/scanning/ownCodes';
import { printCode } from '@/scanning/testing/paper';
import { masterId } from '../tools/backend/world/cardMasters';
import { codes } from '../tools/backend/world/codes';
import { personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { hasHeardAll } from './support/news';
import { scan } from './support/scan';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

/** With the keyboard: clicks of this runner get lost on their way into a frame. */
const press = (site: FrameLocator, name: string | RegExp): Promise<void> =>
  site.getByRole('button', { name }).press('Enter');

async function openMenu({ page }: Journey, brand = 'Umaroku', widget = 'Lunch'): Promise<FrameLocator> {
  await page
    .getByRole('button', { name: new RegExp(`^${brand}`) })
    .first()
    .click();
  await button(page, new RegExp(`^${widget}`)).click();
  return page.frameLocator(`iframe[title="${widget}"]`);
}

const total = (page: Page, amount: string) => page.getByText(`S$${amount}`, { exact: true }).last().waitFor();

/** Kitchens rest in the afternoon and at night, when journeys run, too. */
function keepOpen({ backend: { records } }: Journey): void {
  const allDay = [0, 1, 2, 3, 4, 5, 6].map((day) => ({ open: { day, time: '0000' }, close: { day, time: '2400' } }));
  for (const { row, owner } of records.all('place'))
    records.put({ ...row, _model: 'place', openingHours: { periods: allDay, specific: [] } }, owner);
}

journey('orders lunch at a table, and changes it on the way', async (here) => {
  keepOpen(here);
  const { page, backend } = here;
  await signIn(here, 'mira');
  const menu = await openMenu(here);
  await press(menu, 'Add Lunch set');
  await page.getByText('black garlic ramen').click();
  await checkAccessibility(page);
  // The drink is still missing, and the button leads there.
  await button(page, 'Add · S$19.00').click();
  await page.getByText('yuzu soda').click();
  await button(page, 'Add · S$20.50').click();
  await press(menu, /^View bag/);
  await page.getByText('black garlic ramen, yuzu soda').waitFor();
  await checkAccessibility(page);

  // Quicker than any finger.
  const more = page.getByRole('button', { name: 'One more Lunch set' });
  await more.evaluate((plus: HTMLElement) => {
    for (let tap = 0; tap < 10; tap += 1) setTimeout(() => plus.click(), tap * 30);
  });
  await page.getByRole('img', { name: '11 pieces' }).waitFor();
  // With five dollars off for regulars.
  await total(page, '220.50');
  await button(page, /^Lunch set/).click();
  await checkAccessibility(page);
  await page.getByText('soft egg').waitFor({ state: 'attached' });
  await button(page, 'Close').click();

  const table = await printCode(codes().table);
  await page.evaluate((scene) => {
    orvikDevice?.setPermission('camera', 'granted');
    orvikDevice?.pointCameraAt(scene);
  }, table);
  await button(page, 'At the table').click();
  await button(page, /^Table 12/).waitFor();
  await checkAccessibility(page);

  await button(page, 'Check out').click();
  await page.getByRole('dialog', { name: 'Send this order?' }).waitFor();
  await checkAccessibility(page);
  await button(page, 'Confirm').dblclick();
  await page.getByRole('dialog', { name: 'Your order is in' }).waitFor();
  // Where it comes to, and what it has cost.
  await button(page, 'Receipt S$220.50').waitFor();
  await page.getByText(/^Table 12/).waitFor();
  await checkAccessibility(page);
  expect(backend.received('Cards.order')).toMatchObject([
    { fields: { order: { totalPrice: 220.5, fulfillment: { type: 'dinein' }, items: [{ quantity: 11 }] } } },
  ]);
});

journey(
  'orders with keys alone on the smallest phone: nothing that is given up, and nothing twice',
  async (here) => {
    keepOpen(here);
    const { page, backend } = here;
    const key = (name: string | RegExp) => button(page, name).press('Enter');
    await signIn(here, 'mira');
    const menu = await openMenu(here);
    await press(menu, 'Add Black garlic ramen');
    await key(/^Add · /);
    await press(menu, 'Add Shoyu ramen');
    await press(menu, /^View bag · 2/);
    await button(page, 'One more Shoyu ramen').waitFor();
    // With the last piece the line goes, and comes back when that was a slip.
    await key('Remove Shoyu ramen from your bag');
    await key('Put it back, Shoyu ramen');
    await button(page, 'One more Shoyu ramen').waitFor();
    await key('Delete, Shoyu ramen');
    await button(page, 'One more Shoyu ramen').waitFor({ state: 'detached' });

    await key('Pickup');
    await page.getByRole('dialog', { name: 'Choose a store' }).waitFor();
    await page.keyboard.press('Escape');
    await button(page, 'Pickup').and(page.locator(':focus')).waitFor();
    await key('Pickup');
    // More stores than the phone is high: the last one comes into sight, too.
    const farthest = button(page, /^Umaroku/);
    await farthest.press('Shift');
    await until(async () => ((await farthest.boundingBox())?.y ?? 568) + 40 < 568);
    await key(/^Umaroku Tiong Bahru/);
    const name = page.getByRole('textbox', { name: /^Name/ });
    await name.waitFor();
    // One step back, to the stores, and not out of the whole choice.
    await page.keyboard.press('Escape');
    await name.waitFor({ state: 'detached' });
    await tap(page, /^Umaroku Tiong Bahru/, name, (store) => store.press('Enter', { timeout: 1000 }));
    await checkAccessibility(page);
    // As if the keyboard were up.
    await page.setViewportSize({ width: 320, height: 308 });
    await page.getByRole('textbox', { name: /^Special instructions/ }).fill('No leek, please');
    await key('Continue');
    await page.setViewportSize({ width: 320, height: 568 });
    await page.getByText('No leek, please').waitFor();
    await checkAccessibility(page);

    await key('Check out');
    await page.getByText('Send this order?').waitFor();
    await page.keyboard.press('Escape');
    await page.getByText('Send this order?').waitFor({ state: 'detached' });
    expect(backend.received('Cards.order')).toEqual([]);
    // The phone dies with the order on its way.
    backend.faults.add({ call: 'Cards.order', times: 1, fault: { kind: 'delay', ms: 60_000, when: 'after' } });
    await key('Check out');
    await key('Confirm');
    await until(() => backend.received('Cards.order').length > 0);
    await page.reload();
    await page.getByText('Your order is in').waitFor();
    expect(backend.received('Cards.order')).toHaveLength(1);
  },
  { viewport: { width: 320, height: 568 } },
);

journey('leads to the card that an order is only for', async (here) => {
  keepOpen(here);
  const { page, backend } = here;
  const bagPolicy = { payments: { enabled: false }, checkout: { requires: { cardMasterIds: [masterId('tidewick')] } } };
  backend.records.put({ id: masterId('umaroku'), _model: 'cardmaster', bagPolicy }, null);
  await signIn(here, 'mira');
  const menu = await openMenu(here);
  await press(menu, 'Add Shoyu ramen');
  await press(menu, /^View bag/);
  await button(page, 'Pickup').click();
  await button(page, /^Umaroku Tiong Bahru/).click();
  await button(page, 'Continue').click();
  await button(page, 'Check out').click();
  await page.getByText('Members-only Checkout').waitFor();
  await button(page, 'Join').click();
  await page.getByRole('textbox', { name: /^Card number/ }).waitFor();
  expect(backend.received('Cards.order')).toEqual([]);
});

journey('orders what a code at the counter names, once, and with the member’s offer', async (here) => {
  keepOpen(here);
  const { page, backend } = here;
  const member = personId('mira');
  const offer = () => backend.records.live('offer', member).find(({ name }) => name === 'S$5 off two bowls');
  hasHeardAll(here, 'mira');
  await signIn(here, 'mira');
  await button(page, /^Umaroku/).waitFor();
  const bowls = { title: 'Shoyu ramen', sku: 'shoyu', variantId: 'shoyu', unitPrice: 14, quantity: 2 };
  const data = { cardMasterIds: [masterId('umaroku')], items: [bowls], discounts: [{ offerId: offer()?.id }] };
  const payload = encodePayload({ object: 'order', action: 'products', data: { ...data, withoutPayment: true } });
  backend.faults.add({ call: 'Cards.order', times: 2, fault: { kind: 'drop', when: 'after' } });
  await scan(here, { type: 'QRCODE', value: `https://code.orvik.example/two?q=${encodeURIComponent(payload)}` });
  await page.getByText('S$23.00').waitFor();
  await page.getByText('2 × Shoyu ramen').waitFor();
  await checkAccessibility(page);
  await button(page, 'Confirm').dblclick();
  await page.getByText('Your order is in').waitFor();
  await until(() => offer()?.state === 'redeemed');
  expect(backend.records.live('purchase', member).map(({ status }) => status)).toEqual(['completed']);
  const receipt = backend.records.live('message', member).find(({ subject }) => subject === 'Receipt: S$23.00');
  expect(receipt).toMatchObject({
    lines: [
      ['2 × Shoyu ramen', 28],
      ['You save', -5],
    ],
  });
});

journey('seats somebody who joins at the table, and sends their order there', async (here) => {
  keepOpen(here);
  const { page } = here;
  hasHeardAll(here, 'lina');
  await signIn(here, 'lina');
  await scan(here, codes().table);
  await tap(page, 'Join', button(page, 'Join as member'));
  await page.getByRole('checkbox', { name: /^I agree/ }).click();
  // The menu opens by itself.
  await tap(page, 'Join as member', page.locator('iframe[title="Lunch"]'));
  const menu = page.frameLocator('iframe[title="Lunch"]');
  await press(menu, 'Add Shoyu ramen');
  await press(menu, /^View bag/);
  await button(page, /^Table 12/).waitFor();
  await total(page, '14.00');

  await button(page, 'Check out').click();
  await button(page, 'Confirm').click();
  await button(page, 'Receipt S$14.00').waitFor();
  await menu.getByRole('button', { name: /^View bag/ }).waitFor({ state: 'hidden' });
  // What the bag has promised is there, and what the order has cost can be looked up.
  await tap(page, 'Close', button(page, 'Refresh'));
  await tap(page, 'Close', button(page, /^Reward/));
  await tap(page, /^Reward/, page.getByRole('img', { name: '1 of 6 stamps' }));
  await tap(page, 'Back', button(page, /^Message/));
  await tap(page, /^Message/, button(page, /^Receipt: S\$14.00/));
  await tap(page, /^Receipt/, page.frameLocator('iframe').last().getByText('Comes to Table 12'));
});

journey('has a parcel kept at the corner shop next to an address', async (here) => {
  keepOpen(here);
  const { page } = here;
  await signIn(here, 'mira');
  const menu = await openMenu(here, 'Morrowbean', 'Order');
  await press(menu, 'Add Cortado');
  await press(menu, /^View bag/);
  await total(page, '4.80');
  await button(page, /^Pickup\s*Sundry Fox/).waitFor();
  await checkAccessibility(page, ['label-content-name-mismatch']);
  await button(page, /^Pickup\s*Sundry Fox/).press('Enter');
  await page.getByPlaceholder('Find an address').fill('Joo Chiat');
  await button(page, /^Morrowbean Joo Chiat/).press('Enter');
  await button(page, /^Sundry Fox Joo Chiat/).waitFor();
  await checkAccessibility(page);
  await button(page, /^Sundry Fox Joo Chiat/).press('Enter');
  await button(page, 'Continue').press('Enter');
  await button(page, /^Pick up at Sundry Fox Joo Chiat/).waitFor();
  await total(page, '6.80');
  await checkAccessibility(page);
});
