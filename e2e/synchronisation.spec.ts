import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { getField, objectsIn } from '@/core/util/objects';
import { CUSTOM_CARD, masterId } from '../tools/backend/world/cardMasters';
import { worldId } from '../tools/backend/world/ids';
import { cardsOf } from './support/cards';
import { journey } from './support/journey';
import { signOut } from './support/leave';
import { isUpToDate, isWelcomed } from './support/screens';
import { signIn } from './support/signIn';

journey('no longer offers a shipped card that the backend has withdrawn', async (here) => {
  const { page, backend } = here;
  const withdrawn = page.getByRole('img', { name: 'Tidewick' });
  // For a moment there are two: the picture, and what stood in for it.
  await withdrawn.first().waitFor();
  backend.records.remove('cardmaster', masterId('tidewick'));
  await Promise.all([isUpToDate(page), signIn(here, 'kenji')]);
  await signOut(page);
  await isWelcomed(page);
  expect(await withdrawn.count()).toBe(0);
});

journey('tells the backend at the first sign-in what the phone can do', async (here) => {
  await signIn(here, 'mira');
  // It hears of the address for notifications in a call of its own.
  const reported = () =>
    here.backend.received('Installations.register').flatMap(({ fields }) => objectsIn(fields.capabilities));
  await until(() => reported().some(({ type }) => type === 'camera'));
});

journey('follows the settings that the backend changes while it runs', async (here) => {
  const { page, backend } = here;
  await Promise.all([isUpToDate(page), signIn(here, 'mira')]);
  const data = { Sync: { sync: { offer: { uri: 'sync/moved/offer' } } } };
  backend.records.put({ id: worldId('settings', 'APIs'), _model: 'settings', data }, null);
  const movedCall = page.waitForRequest(/sync\/moved\/offer$/);
  // Back in the network, the app catches up: first the settings, then the offers.
  await page.context().setOffline(true);
  await page.context().setOffline(false);
  await movedCall;
});

/** Otherwise each page of a driven browser takes itself for the one in use. */
async function hasFocusOfItsOwn(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setFocusEmulationEnabled', { enabled: false });
}

journey('lets the newest of two pages speak for the phone', async (here) => {
  const { page, backend } = here;
  const noteOnServer = () => getField(cardsOf(here, 'mira', CUSTOM_CARD), '0.formData.note', 'text');
  const card = (window: Page) => window.getByRole('button', { name: /City Library/ }).first();
  const note = async (window: Page, text: string) => {
    await card(window).click();
    await window.getByRole('button', { name: 'Edit' }).click();
    await window.getByLabel('Note').fill(text);
    await window.getByRole('button', { name: 'Save' }).click();
    await window.getByRole('button', { name: 'Edit' }).waitFor();
  };
  await hasFocusOfItsOwn(page);
  await signIn(here, 'mira');
  await card(page).waitFor();
  backend.faults.add({ call: 'Sync.sync.card', fault: { kind: 'drop', when: 'before' } });
  await note(page, 'older');
  const newest = await page.context().newPage();
  await hasFocusOfItsOwn(newest);
  await newest.goto(page.url());
  await note(newest, 'newer');
  const ofTheFirst: string[] = [];
  page.on('request', (request) => ofTheFirst.push(request.url()));
  backend.faults.clear();
  // Both hear that the network is back.
  const reconnect = () =>
    page
      .context()
      .setOffline(true)
      .then(() => page.context().setOffline(false));
  await reconnect();
  await until(() => noteOnServer() === 'newer');
  await Promise.all([isUpToDate(newest), reconnect()]);
  // It would send its older note, and take the news of the server for itself.
  expect(ofTheFirst).toEqual([]);
});
