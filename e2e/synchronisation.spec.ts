import { masterId } from '../tools/backend/world/cardMasters';
import { worldId } from '../tools/backend/world/ids';
import { journey } from './support/journey';
import { isUpToDate, isWelcomed, openTab } from './support/screens';
import { signIn } from './support/signIn';

journey('no longer offers a shipped card that the backend has withdrawn', async (here) => {
  const { page, backend } = here;
  const withdrawn = page.getByRole('img', { name: 'Fennmark' });
  // For a moment there are two: the picture, and what stood in for it.
  await withdrawn.first().waitFor();
  backend.records.remove('cardmaster', masterId('fennmark'));
  await Promise.all([isUpToDate(page), signIn(here, 'kenji')]);
  await openTab(page, 'Profile Tab');
  await page.getByRole('button', { name: 'Sign out' }).click();
  await isWelcomed(page);
  expect(await withdrawn.count()).toBe(0);
});

journey('tells the backend at the first sign-in what the phone can do', async (here) => {
  await Promise.all([here.page.waitForResponse(/\/installations$/), signIn(here, 'mira')]);
  expect(here.backend.received('Installations.register')).toMatchObject([
    { fields: { capabilities: expect.arrayContaining([expect.objectContaining({ type: 'camera' })]) } },
  ]);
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
