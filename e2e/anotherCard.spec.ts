/** The way to another brand's card: what the library leads to, and what gets in between. */
import type { Locator, Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { masterId } from '../tools/backend/world/cardMasters';
import { checkAccessibility } from './support/accessibility';
import { cardsOf } from './support/cards';
import { journey } from './support/journey';
import { signOut } from './support/leave';
import { hasCard } from './support/screens';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

const KETTLEWREN = masterId('kettlewren');
const GLIMMERFOLD = masterId('glimmerfold');

async function openLibrary(page: Page): Promise<void> {
  await tap(page, 'Add card', button(page, 'Add your own card'));
}

async function choose(page: Page, brand: string, outcome: Locator): Promise<void> {
  await page.getByPlaceholder('Search brands and cards').fill(brand);
  await tap(page, new RegExp(brand), outcome);
}

const alertOf = (page: Page, text: string): Locator => page.getByRole('dialog').filter({ hasText: text });

/** Back in the network, the app sends what it has. */
async function catchUp(page: Page): Promise<void> {
  await page.context().setOffline(true);
  await page.context().setOffline(false);
}

/** Reads what the app has to say, and closes it. */
async function hear(page: Page, text: string, answer = 'OK'): Promise<void> {
  const said = alertOf(page, text);
  await said.waitFor();
  await checkAccessibility(page);
  await said.getByRole('button', { name: answer }).click();
  await said.waitFor({ state: 'detached' });
}

journey('is told why a card is out of reach, and finds the library as it was', async (here) => {
  const { page } = here;
  const join = button(page, 'Join as member');
  await signIn(here, 'mira');
  await openLibrary(page);
  await choose(page, 'Driftline', button(page, 'Add card'));
  await tap(page, 'Add card', alertOf(page, 'together with one that you already have'));
  await hear(page, 'together with one that you already have');
  await tap(page, 'Close', button(page, /Driftline/));

  await choose(page, 'Owlet', button(page, 'Add card'));
  await tap(page, 'Add card', join);
  await page.getByRole('checkbox', { name: /^I agree/ }).click();
  await tap(page, 'Join as member', alertOf(page, "isn't available to you right now"));
  await hear(page, "isn't available to you right now");
  await page.keyboard.press('Escape');
  await hear(page, 'Finish this later?', 'Later');
  await join.waitFor({ state: 'detached' });
  await tap(page, 'Close', button(page, /Owlet/));

  const paid = /^Join · S\$/;
  await choose(page, 'Pedalisk', button(page, paid));
  const pay = button(page, 'Pay S$89.00');
  await tap(page, paid, pay);
  await checkAccessibility(page);
  await page.keyboard.press('Escape');
  await pay.waitFor({ state: 'detached' });
  await page.keyboard.press('Escape');
  await button(page, paid).waitFor({ state: 'detached' });

  await choose(page, 'Ostrella', alertOf(page, 'You already have this card'));
  await hear(page, 'You already have this card', 'View');
  await button(page, 'Tea time').waitFor();
  await tap(page, 'Back', page.getByRole('heading', { name: 'Wallet' }));
});

journey('joins a brand once, however often it is asked to, with the face that was chosen', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await openLibrary(page);
  await choose(page, 'Kettlewren', button(page, 'Add card'));
  await checkAccessibility(page);
  await button(page, 'Add card').dblclick();
  await button(page, 'Join as member').waitFor();
  await checkAccessibility(page);
  await tap(page, 'Image 2 of 3', page.locator('[aria-current][aria-label="Image 2 of 3"]'));
  await page.keyboard.press('Escape');
  await hear(page, 'Finish this later?', 'Keep editing');
  await page.getByRole('checkbox', { name: /^I agree/ }).click();
  await button(page, 'Join as member').dblclick();
  await button(page, 'Edit').waitFor();
  await tap(page, 'Back', page.getByRole('heading', { name: 'Wallet' }));
  await hasCard(page, 'Kettlewren');
  await until(() => cardsOf(here, 'mira', KETTLEWREN)[0]?.imageIndex === 1);
  expect(backend.received('Cards.register')).toHaveLength(1);
});

journey('has the card all the same when the app is closed while the brand answers', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'sora');
  await openLibrary(page);
  await choose(page, 'Kettlewren', button(page, 'Add card'));
  await tap(page, 'Add card', button(page, 'Join as member'));
  await page.getByRole('checkbox', { name: /^I agree/ }).click();
  backend.faults.add({ call: 'Cards.register', fault: { kind: 'delay', ms: 15_000, when: 'after' } });
  await button(page, 'Join as member').click();
  await until(() => cardsOf(here, 'sora', KETTLEWREN).length > 0);
  // Nobody gets out of the form while the brand is asked.
  await page.keyboard.press('Escape');
  await button(page, 'Join as member').waitFor();
  await page.reload();
  await hasCard(page, 'Kettlewren');
  expect(cardsOf(here, 'sora', KETTLEWREN)).toHaveLength(1);
});

journey('keeps a card that was typed in while the server is out of reach, until it is deleted', async (here) => {
  const { page, backend } = here;
  const onServer = () => cardsOf(here, 'sora', GLIMMERFOLD);
  await signIn(here, 'sora');
  await openLibrary(page);
  await choose(page, 'Glimmerfold', page.getByLabel('Card number'));
  await page.getByLabel('Card number').fill('12345678');
  await page.keyboard.press('Escape');
  await hear(page, 'Discard your changes?', 'Keep editing');
  backend.faults.add({ fault: { kind: 'drop', when: 'before' } });
  await button(page, 'Add').dblclick();
  await hear(page, 'Add the barcode?', 'Save anyway');
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  await page.reload();
  await hasCard(page, 'Glimmerfold');
  expect(onServer()).toEqual([]);

  backend.faults.clear();
  await catchUp(page);
  await until(() => onServer().length > 0);
  expect(onServer()).toMatchObject([{ number: '12345678' }]);

  await tap(page, /^Glimmerfold/, button(page, 'Delete'));
  await tap(page, 'Delete', alertOf(page, 'Delete card'));
  await hear(page, 'Delete card', 'Delete');
  await button(page, /^Glimmerfold/).waitFor({ state: 'detached' });
  await catchUp(page);
  await until(() => onServer().every(({ deletedAt }) => deletedAt));
});

journey('leaves a late answer about a card to the person who asked', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'sora');
  await openLibrary(page);
  await choose(page, 'Glimmerfold', page.getByLabel('Card number'));
  backend.faults.add({ call: 'Sync', fault: { kind: 'delay', ms: 5000, when: 'after' } });
  await tap(page, 'Add', alertOf(page, 'Save without a number?'));
  await hear(page, 'Save without a number?', 'Save anyway');
  await until(() => cardsOf(here, 'sora', GLIMMERFOLD).length > 0);
  await signOut(page);
  backend.faults.clear();
  await signIn(here, 'kenji');
  await hasCard(page, 'Strideon');
  expect(await page.getByLabel('Glimmerfold').count()).toBe(0);
});

journey('forgets what waited for a card that the person did not want', async (here) => {
  const { page } = here;
  const join = button(page, 'Join as member');
  await signIn(here, 'mira');
  await tap(page, /^Ostrella/, button(page, 'Tea time'));
  await tap(page, 'Tea time', button(page, 'Later'));
  await button(page, 'Later').click();
  await button(page, 'Later').waitFor({ state: 'detached' });
  await tap(page, 'Back', page.getByRole('heading', { name: 'Wallet' }));
  await openLibrary(page);
  await choose(page, 'Kettlewren', button(page, 'Add card'));
  await tap(page, 'Add card', join);
  await page.getByRole('checkbox', { name: /^I agree/ }).click();
  await tap(page, 'Join as member', button(page, 'Edit'));
  await tap(page, 'Back', page.getByRole('heading', { name: 'Wallet' }));
  await hasCard(page, 'Kettlewren');
  expect(await page.getByText('A pot is waiting next door.').count()).toBe(0);
});
