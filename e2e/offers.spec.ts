import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { checkAccessibility } from './support/accessibility';
import { showsCode } from './support/codes';
import { type Journey, journey } from './support/journey';
import { goesOnAt } from './support/keys';
import { hasHeardAll } from './support/news';
import { choose, heading, openList, stored } from './support/offers';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

/** On a smaller phone the picture gives way, and no line of the words is cut. */
async function showsAllAbove(page: Page, last: string, control: string): Promise<void> {
  const size = page.viewportSize();
  await page.setViewportSize({ width: 360, height: 740 });
  await until(async () => {
    const [end, below] = await Promise.all([last, control].map((name) => button(page, name).boundingBox()));
    return Boolean(end && below && end.y + end.height < below.y);
  });
  if (size) await page.setViewportSize(size);
}

journey('uses offers at a till, with and without a network', async (here) => {
  const { page } = here;
  await openList(here, 'Morrowbean', /^Offers/, 'Offers');

  await choose(page, 'Three flat whites');
  await goesOnAt(page, 'Three flat whites');
  await showsAllAbove(page, 'Terms', 'Use now');
  await button(page, 'Use now').click();
  await page.getByText('Use this offer now?').waitFor();
  await tap(page, 'Use now', button(page, /^Done/));
  await showsCode(page, 'code-128', String(stored(here, 'Three flat whites')[0]?.barcode));
  await goesOnAt(page, 'Done');
  await checkAccessibility(page);
  await button(page, /^Done/).press('Enter');
  await page.getByText('2 of 3').waitFor();
  await goesOnAt(page, 'Use now');
  expect(stored(here, 'Three flat whites')).toMatchObject([{ redemption: { remain: 2 } }]);

  await page.context().setOffline(true);
  await choose(page, 'S$5 voucher');
  await button(page, 'Use now').press('Enter');
  await tap(page, 'Use now', button(page, /^Done/));
  await tap(page, /^Done/, page.getByText('× 2'));
});

/** For an answer from the server. */
const LONGEST_WAIT_MS = 30_000;

/** The brand gives Lina something, and her phone hears of it as soon as it can be reached. */
async function give({ backend }: Journey, title: string): Promise<void> {
  const order = (body: object) => fetch(`${backend.url}/control`, { method: 'POST', body: JSON.stringify(body) });
  await until(async () => (await order({ push: { to: 'lina' } })).ok);
  await order({ till: 'issue', person: 'lina', brand: 'morrowbean', title, push: true });
}

journey('counts a use once that began without an answer, whatever becomes of the app', async (here) => {
  const { page, backend } = here;
  hasHeardAll(here, 'lina');
  await signIn(here, 'lina');
  await give(here, 'A cup on us');
  await page.getByText('A cup on us').waitFor();
  await checkAccessibility(page);
  await tap(page, 'View', button(page, 'Use now'));
  await heading(page, 'A cup on us').waitFor();

  backend.faults.add({ call: 'Offer.redeem', times: 9, fault: { kind: 'silence' } });
  await button(page, 'Use now').press('Enter');
  await page.clock.install();
  await until(async () => {
    await button(page, 'Use now')
      .click({ timeout: 1000 })
      .catch(() => undefined);
    return backend.received('Offer.redeem').length > 0;
  });
  await page.clock.fastForward(LONGEST_WAIT_MS);
  await button(page, /^Done/).waitFor();
  expect(stored(here, 'A cup on us')).toMatchObject([{ redemption: { remain: 1 } }]);
  backend.faults.clear();
  const asked = backend.received('Offer.redeem').length;
  await page.reload();
  await until(() => stored(here, 'A cup on us')[0]?.state === 'redeemed');
  expect(backend.received('Offer.redeem')).toHaveLength(asked + 1);
});
