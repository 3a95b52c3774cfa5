/** Cards that cost something, from the library to the wallet. */
import { until } from '@/core/testing/until';
import { personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { goesOnAt } from './support/keys';
import { leavePayment } from './support/leavePayment';
import { hasCard } from './support/screens';
import { signIn } from './support/signIn';
import { button } from './support/taps';

async function find(here: Journey, programme: string): Promise<void> {
  const { page } = here;
  await signIn(here, 'mira');
  await button(page, 'Add card').click();
  await page.getByPlaceholder('Search brands and cards').fill(programme);
  await button(page, new RegExp(programme)).click();
}

async function pay({ page }: Journey, amount: string): Promise<void> {
  await button(page, 'Add a card').click();
  await page.getByRole('radio', { name: /4242/, checked: true }).waitFor();
  await goesOnAt(page, '4242');
  await checkAccessibility(page);
  const isTold = page.getByText('Payment successful').waitFor();
  await button(page, `Pay ${amount}`).click();
  await isTold;
}

const paidOrders = ({ backend }: Journey) =>
  backend.records.live('purchase', personId('mira')).filter(({ status }) => status === 'completed').length;

journey('buys a membership, and has its card, after a payment that was left', async (here) => {
  const { page } = here;
  await find(here, 'Lanternhall Friend');
  await page.getByRole('radio', { name: /1 Year/ }).click();
  await button(page, /^Join · S\$60/).click();
  await leavePayment(page, 'S$60.00');
  await button(page, /^Join · S\$60/).click();
  await pay(here, 'S$60.00');
  await page.getByText('Payment successful').waitFor({ state: 'detached' });
  await page.reload();
  await hasCard(page, 'Lanternhall');
  expect(paidOrders(here)).toBe(1);
});

journey('buys a gift card, and has the money on it', async (here) => {
  const { page } = here;
  await find(here, 'Pixelyard');
  // On the smallest phone, too, nothing lies over what there is to choose.
  await page.setViewportSize({ width: 320, height: 568 });
  const isFree = (control: Element) => {
    const { x, y, width, height } = control.getBoundingClientRect();
    return control.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  };
  await until(() => button(page, 'One more S$20').evaluate(isFree));
  // Nor in the window of somebody who has enlarged it.
  await page.setViewportSize({ width: 195, height: 422 });
  const fewer = page.getByRole('button', { name: 'One less S$20' });
  await fewer.scrollIntoViewIfNeeded();
  await until(() => fewer.evaluate(isFree));
  await page.setViewportSize({ width: 390, height: 844 });
  await page.getByText('S$50', { exact: true }).last().click();
  await button(page, /^Buy Gift Card · S\$50/).click();
  await pay(here, 'S$50.00');
  await page.getByText('Payment successful').waitFor({ state: 'detached' });
  await page.getByText('S$50.00').last().waitFor();
  expect(paidOrders(here)).toBe(1);
});
