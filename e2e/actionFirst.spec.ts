/** Somebody taps something that needs a card first: how they get it, how they don't, and what becomes of the tap. */
import type { Locator, Page } from 'playwright-core';
import { isObject, type PlainObject } from '@/core/util/objects';
import { masterId } from '../tools/backend/world/cardMasters';
import { worldId } from '../tools/backend/world/ids';
import { cardId, personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { signOut } from './support/leave';
import { hold } from './support/scan';
import { hasCard, isWelcomed } from './support/screens';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

/** Where a tap on "Tea time" needs the card of the tea house next door. */
async function openPatisserie(page: Page): Promise<void> {
  await page
    .getByRole('button', { name: /^Ostrella/ })
    .first()
    .click();
  await button(page, 'Tea time').waitFor();
}

async function fillInForm(page: Page): Promise<void> {
  await tap(page, 'Join', button(page, 'Join as member'));
  await page.getByRole('checkbox', { name: /^I agree/ }).click();
}

const teaTime = (page: Page): Locator => page.getByText('A pot is waiting next door.');
const calls = ({ backend }: Journey, name: string): number => backend.received(`Cards.${name}`).length;

/** The tea house has somebody's card already, as far along as the fields say. */
function giveTeaCard({ backend }: Journey, fields: PlainObject): void {
  const model = backend.records.find('card', cardId('emil', 'kettlewren'))?.row;
  const row = { ...model, id: worldId('card', 'mira', 'kettlewren'), _model: 'card', personId: personId('mira') };
  // Long unused, so that it lies below the others.
  backend.records.put({ ...row, _lastUsed: new Date(0).toISOString(), ...fields }, personId('mira'));
}

/** The pâtisserie's card gets a button that needs another brand's card. */
function addButton({ backend }: Journey, label: string, brand: 'tidewick'): void {
  const patisserie = backend.records.find('cardmaster', masterId('ostrella'))?.row;
  const widgets = Array.isArray(patisserie?.widgets) ? patisserie.widgets.filter(isObject) : [];
  const data = { title: label, message: 'The beach is calling.', cardMasterIds: [masterId(brand)] };
  const param = { object: 'interact', action: 'dialog', data };
  const model = widgets.find(({ key }) => key === 'teatime');
  const widget = { ...model, id: worldId('widget', label), key: label, label, param };
  backend.records.put({ id: masterId('ostrella'), _model: 'cardmaster', widgets: [...widgets, widget] }, null);
}

journey('invites to a card that an action needs, and goes on with the action once it is there', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await openPatisserie(page);
  await checkAccessibility(page);

  await tap(page, 'Tea time', button(page, 'Join'));
  await checkAccessibility(page);
  await tap(page, 'Join', button(page, 'Join as member'));
  await checkAccessibility(page);

  await page.context().setOffline(true);
  await tap(page, 'Join as member', page.getByText('Internet connection needed'));
  await page.context().setOffline(false);
  await page.getByText('Internet connection needed').waitFor({ state: 'detached' });

  await page.getByRole('checkbox', { name: /^I agree/ }).click();
  // The answer gets lost when the work is done: there is one card all the same.
  backend.faults.add({ call: 'Cards.register', times: 1, fault: { kind: 'drop', when: 'after' } });
  await tap(page, 'Join as member', teaTime(page));
  await tap(page, 'OK', button(page, 'Offers, 1 new'));
  await tap(page, 'Back', page.getByRole('heading', { name: 'Wallet' }));
  await hasCard(page, 'Kettlewren');
});

journey('asks once, however often and in whatever state of the network somebody taps', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await openPatisserie(page);

  await page.context().setOffline(true);
  await tap(page, 'Tea time', page.getByText('Internet connection needed'));
  await page.context().setOffline(false);
  await page.getByText('Internet connection needed').waitFor({ state: 'detached' });
  expect(calls(here, 'request')).toBe(0);

  backend.faults.add({ call: 'Cards.request', times: 1, fault: { kind: 'delay', ms: 1500 } });
  await Promise.all([page.waitForRequest(/\/requests$/), button(page, 'Tea time').dblclick()]);
  await page.keyboard.press('Escape');
  await button(page, 'Join').waitFor();
  expect(calls(here, 'request')).toBe(1);

  // The way back is a "later", and leads to where the tap was.
  await page.keyboard.press('Escape');
  await button(page, 'Join').waitFor({ state: 'detached' });
  await tap(page, 'My table', page.getByText('Please check in first'));
  await hold(here, null);
  await tap(page, 'Scan code', page.getByText('Point the camera at a code'));
  await page.keyboard.press('Escape');
  await page.getByText('Point the camera at a code').waitFor({ state: 'detached' });

  await tap(page, 'Tea tour', button(page, 'Join'));
  await fillInForm(page);
  await page.keyboard.press('Escape');
  await button(page, 'Keep editing').click();
  // All that was to follow the step that had to wait follows it now.
  await tap(page, 'Join as member', page.getByText('The tour begins next door.'));
  await page.getByRole('button', { name: 'Add your own card' }).waitFor();
  expect(calls(here, 'register')).toBe(1);
});

journey('finds the card of somebody whose phone died while they joined, and runs what they tap then', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await openPatisserie(page);
  await tap(page, 'Tea time', button(page, 'Join'));
  await fillInForm(page);
  backend.faults.add({ call: 'Cards.register', times: 1, fault: { kind: 'silence' } });
  await Promise.all([page.waitForRequest(/\/cards$/), button(page, 'Join as member').click()]);
  await page.reload();
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  expect(await teaTime(page).count()).toBe(0);

  // Meanwhile they have joined at the till, of which this phone has not heard yet.
  await openPatisserie(page);
  giveTeaCard(here, { state: 'active', when: { registered: new Date().toISOString() }, flow: { steps: [], at: 0 } });
  await tap(page, 'Tea time', teaTime(page));
  await checkAccessibility(page);
  expect(await button(page, 'Join').count()).toBe(0);
});

journey('registers a card that the brand has sent before the action runs', async (here) => {
  const { page } = here;
  giveTeaCard(here, {});
  await signIn(here, 'mira');
  await openPatisserie(page);
  await tap(page, 'Tea time', page.getByText(/has sent you a card$/));
  await tap(page, 'Join', button(page, 'Join as member'));
  await page.getByRole('checkbox', { name: /^I agree/ }).click();
  await tap(page, 'Join as member', teaTime(page));
  expect([calls(here, 'request'), calls(here, 'register'), calls(here, 'registerIssued')]).toEqual([0, 0, 1]);
});

journey("keeps what waits for a card to the person who tapped, and runs nothing on the next one's", async (here) => {
  const { page } = here;
  addButton(here, 'Beach day', 'tidewick');
  await signIn(here, 'mira');
  await openPatisserie(page);
  await tap(page, 'Beach day', page.getByLabel('Card number'));
  await checkAccessibility(page);
  await tap(page, 'Back', page.getByRole('button', { name: 'Add your own card' }));
  await tap(page, 'Back', page.getByRole('heading', { name: 'Wallet' }));
  await signOut(page);
  await isWelcomed(page);
  await signIn(here, 'kenji');
  await hasCard(page, 'Tidewick');
  expect(await page.getByText('The beach is calling.').count()).toBe(0);
});
