import type { Page } from 'playwright-core';
import { masterId } from '../tools/backend/world/cardMasters';
import { worldId } from '../tools/backend/world/ids';
import { journey } from './support/journey';
import { signIn } from './support/signIn';

const WELCOME = { name: /^All your loyalty cards/ };

const isWelcomed = (page: Page) => page.getByRole('heading', WELCOME).waitFor();
const hasCard = (page: Page, name: string) => page.getByLabel(name, { exact: true }).waitFor();
/** Stores are asked for last, when everything else is up to date. Call it before the sign-in. */
const isUpToDate = (page: Page) => page.waitForRequest(/\/sync\/placelist$/);
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

journey('starts for the first time with a splash, then with the cards that ship with it', async ({ page, backend }) => {
  await page.getByTestId('splash-overlay').waitFor();
  await isWelcomed(page);
  await page.getByRole('img', { name: 'Morrowbean' }).waitFor();
  await page.getByTestId('splash-overlay').waitFor({ state: 'detached' });
  expect(backend.received()).toEqual([]);
});

journey("shows a person's cards and tabs, and leaves nothing of them to the next one", async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Ostrella');
  await openTab(page, 'Discover Tab');
  await page.getByText('Nothing here yet').waitFor();
  await openTab(page, 'Profile Tab');
  await page.getByText('Mira Tan').waitFor();
  await page.getByRole('button', { name: 'Sign out' }).click();
  await isWelcomed(page);

  await signIn(here, 'kenji');
  await hasCard(page, 'Strideon');
  expect(await page.getByLabel('Ostrella', { exact: true }).count()).toBe(0);
});

journey('no longer offers a shipped card that the backend has withdrawn', async (here) => {
  const { page, backend } = here;
  const withdrawn = page.getByRole('img', { name: 'Fennmark' });
  await withdrawn.waitFor();
  backend.records.remove('cardmaster', masterId('fennmark'));
  await Promise.all([isUpToDate(page), signIn(here, 'kenji')]);
  await openTab(page, 'Profile Tab');
  await page.getByRole('button', { name: 'Sign out' }).click();
  await isWelcomed(page);
  expect(await withdrawn.count()).toBe(0);
});

journey('comes back signed in, whenever its process was killed', async (here) => {
  const { page } = here;
  const url = page.url();
  await signIn(here, 'mira');
  await page.goto('about:blank');
  for (const afterMs of [0, 50, 100, 200, 300, 400, 600, 800, 1200]) {
    const start = await page.context().newPage();
    await start.goto(url, { waitUntil: 'commit' });
    await start.waitForTimeout(afterMs);
    const process = await page.context().newCDPSession(start);
    // Nobody is left to answer.
    void process.send('Page.crash').catch(() => undefined);
    await start.waitForEvent('crash');
    await start.close();
  }
  await page.goto(url);
  await hasCard(page, 'Ostrella');
});

journey('starts without a network, with what it has', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Ostrella');
  backend.faults.add({ fault: { kind: 'drop', when: 'before' } });
  await page.reload();
  await hasCard(page, 'Ostrella');
  await openTab(page, 'Profile Tab');
  await page.getByText('Mira Tan').waitFor();
});

journey('offers another try when a start fails, before sign-in and after', async (here) => {
  const { page } = here;
  const failOnce = async () => {
    await page.route(/\.wasm/, (route) => route.abort());
    await page.reload();
    const retry = page.getByRole('button', { name: 'Try again' });
    await retry.waitFor();
    await page.unroute(/\.wasm/);
    await retry.click();
  };
  await failOnce();
  await isWelcomed(page);
  await signIn(here, 'mira');
  await failOnce();
  await hasCard(page, 'Ostrella');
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
