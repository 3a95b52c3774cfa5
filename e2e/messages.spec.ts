/** What brands write: found on their card, read, answered, bought from, and there again without a network. */
import type { FrameLocator, Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { cardId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { isUpToDate } from './support/screens';
import { signIn } from './support/signIn';
import { button } from './support/taps';

/** Its cover in the list is a page, too. */
const pageOf = (page: Page, title: string): FrameLocator =>
  page.getByRole('dialog').frameLocator(`iframe[title="${title}"]`);
const HUILA = 'The Huila harvest is in';

async function openMessages({ page }: Journey, brand: string, widget: RegExp): Promise<void> {
  await page
    .getByRole('button', { name: new RegExp(`^${brand}`) })
    .first()
    .click();
  await button(page, widget).click();
  await page.getByRole('list', { name: 'Messages, newest first' }).waitFor();
}

const rowOf = ({ backend }: Journey, subject: string) =>
  backend.records.all('message').find(({ row }) => row.subject === subject)?.row;

async function leave(page: Page): Promise<void> {
  await button(page, 'Back').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

journey('opens out of its cover, stays read, and is there again with its pictures without a network', async (here) => {
  const { page, backend } = here;
  const upToDate = isUpToDate(page);
  await signIn(here, 'mira');
  await upToDate;
  await openMessages(here, 'Morrowbean', /^Messages, 2 new/);
  await button(page, `${HUILA}, unread`).waitFor();
  await checkAccessibility(page);
  await button(page, `${HUILA}, unread`).click();
  await pageOf(page, HUILA).getByRole('heading', { name: HUILA }).waitFor();
  await checkAccessibility(page);
  await until(() => JSON.stringify(rowOf(here, HUILA)?.when).includes('viewed'));
  await leave(page);
  await button(page, HUILA).waitFor();

  // An older row of the server, which knows nothing of that.
  const row = rowOf(here, HUILA);
  backend.records.put({ id: row?.id ?? '', _model: 'message', when: { sent: new Date().toISOString() } }, null);
  const again = isUpToDate(page);
  await page.reload();
  await again;
  await openMessages(here, 'Morrowbean', /^Messages, 1 new/);
  await button(page, HUILA).click();
  await pageOf(page, HUILA).getByRole('heading', { name: HUILA }).waitFor();
  await leave(page);

  await page.context().setOffline(true);
  await button(page, HUILA).click();
  const picture = pageOf(page, HUILA).locator('img');
  await until(() => picture.evaluate((image: HTMLImageElement) => image.complete && image.naturalWidth > 0));
  await leave(page);
});

journey('takes an answer, and sells out of a bag of its own', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  const question = 'Will you cup with us on Sunday?';
  await openMessages(here, 'Morrowbean', /^Messages/);
  await button(page, `${question}, unread`).click();
  const answer = pageOf(page, question).getByRole('button', { name: 'Yes, please' });
  await answer.waitFor();
  // Round and round by keys, nothing is passed over.
  for (let stop = 0; stop < 4; stop += 1) await page.keyboard.press('Tab');
  await until(() => answer.evaluate((one) => one === document.activeElement && document.hasFocus()));
  await answer.press('Enter');
  await pageOf(page, question).getByText('See you on Sunday, Mira').waitFor();
  await until(() => JSON.stringify(rowOf(here, question)?.localStates) === '{"coming":true}');
  await leave(page);
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');

  const seat = 'We kept you a window seat';
  await openMessages(here, 'Ostrella', /^Message/);
  await button(page, seat).click();
  await pageOf(page, seat).getByRole('button', { name: 'Add to bag' }).press('Enter');
  await button(page, 'Bag, 1').click();
  await page.getByText('Quince jam, 200 g').waitFor();
  await checkAccessibility(page);
  await button(page, 'Check out').click();
  await button(page, 'Confirm').click();
  // Whoever taps a link meanwhile sees first what came of the order.
  await page.evaluate((id) => orvikDevice?.openLink(`orvik://card/to?id=${id}`), cardId('mira', 'umaroku'));
  await page.getByText("This opens as soon as you're done here.").waitFor();
  await button(page, 'Back to the shop').waitFor();
  await checkAccessibility(page);
  await until(() => JSON.stringify(rowOf(here, seat)?.localStates).includes('"items":[]'));
  await button(page, 'Back to the shop').click();
  await page.getByRole('heading', { name: /^Umaroku/ }).waitFor();
  expect(here.backend.received('Cards.order')).toHaveLength(1);
});

journey(
  'is read with its cover when there is nothing behind it, and a receipt goes when it is swiped away',
  async (here) => {
    const { page } = here;
    await signIn(here, 'mira');
    await openMessages(here, 'Aerolune', /^Messages, 1 new/);
    await page.getByRole('img', { name: 'Your wing turns silver again', exact: true }).waitFor();
    await page.keyboard.press('Escape');
    await button(page, /^Messages$/).waitFor();
    await page.keyboard.press('Escape');

    await openMessages(here, 'Fennmark', /^Receipts, 1 new/);
    await checkAccessibility(page);
    await button(page, 'Delete, Receipt: S$42.80').press('Enter');
    await button(page, 'Delete').press('Enter');
    // With the last one the list closes.
    await button(page, /^Cook tonight/).waitFor();
    await until(() => rowOf(here, 'Receipt: S$42.80')?.deletedAt);
  },
);

journey(
  'is read to its end with keys alone, and nothing behind it is reached by them',
  async (here) => {
    const { page } = here;
    const scrolled = (title: string) =>
      pageOf(page, title)
        .locator('html')
        .evaluate((html) => html.scrollTop);
    const readByKeys = async (title: string) => {
      await page.setViewportSize({ width: 320, height: 320 });
      await button(page, new RegExp(`^${title.replace('$', '\\$')}`)).press('Enter');
      await pageOf(page, title).locator('body').waitFor();
      await checkAccessibility(page);
      await page.getByRole('dialog').locator('iframe').focus();
      await page.keyboard.press('End');
      await until(async () => (await scrolled(title)) > 0);
      await page.keyboard.press('Escape');
      await page.getByRole('dialog').waitFor({ state: 'detached' });
      await page.setViewportSize({ width: 320, height: 568 });
      await page.keyboard.press('Escape');
      await page.keyboard.press('Escape');
    };
    await signIn(here, 'mira');
    await openMessages(here, 'Morrowbean', /^Messages/);
    await readByKeys('Will you cup with us on Sunday?');
    await openMessages(here, 'Fennmark', /^Receipt/);
    await readByKeys('Receipt: S$42.80');
  },
  { viewport: { width: 320, height: 568 } },
);
