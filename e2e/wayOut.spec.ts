/** People learn once where to close what has opened. */
import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { journey } from './support/journey';
import { hasHeardAll } from './support/news';
import { openTab } from './support/screens';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

/** How far the button lies from the upper right corner of the screen or sheet that it closes. */
const distances = (page: Page): Promise<string> =>
  button(page, 'Close').evaluate((cross) => {
    const isSheet = (view: Element) =>
      view.clientWidth === innerWidth && Number.parseFloat(getComputedStyle(view).borderTopLeftRadius) > 20;
    let edge = 0;
    for (let view = cross.parentElement; view; view = view.parentElement) {
      const sheet = [view, ...view.children].find(isSheet);
      if (!sheet) continue;
      edge = sheet.getBoundingClientRect().top;
      break;
    }
    const { right, top } = cross.getBoundingClientRect();
    return `${Math.round(innerWidth - right)} beside, ${Math.round(top - edge)} above`;
  });

async function expectInPlace(page: Page): Promise<void> {
  let before = '';
  const rests = async () => {
    const last = before;
    before = await distances(page);
    return before === last;
  };
  await until(rests);
  expect(before).toBe('24 beside, 20 above');
}

journey('closes screens and sheets by a button in one place', async (here) => {
  const { page } = here;
  hasHeardAll(here, 'mira');
  await signIn(here, 'mira');
  await openTab(page, 'Profile');
  for (const [row, title] of [
    [/Account/, 'Account'],
    [/^\W*Passkey/, 'Sign in without codes'],
  ] as const) {
    await tap(page, row, page.getByRole('heading', { name: title }).last());
    await expectInPlace(page);
    await tap(page, 'Close', page.getByRole('tab', { name: 'Profile' }));
  }
  await openTab(page, 'Wallet');
  await tap(page, /^Morrowbean/, button(page, 'Share'));
  for (const [widget, title] of [
    [/^Places/, 'Places'],
    [/^Share/, 'Share'],
    [/^Payment/, 'Payment methods'],
  ] as const) {
    await tap(page, widget, page.getByRole('heading', { name: title }).last());
    await expectInPlace(page);
    await tap(page, 'Close', button(page, 'Edit'));
  }
});
