/** Messages of brands that reach the phone: pressed while the app is open, away, closed and signed out. */
import { until } from '@/core/testing/until';
import { cardId, personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { signOut } from './support/leave';
import { hasHeardAll } from './support/news';
import { hasCard, isUpToDate } from './support/screens';
import { signIn } from './support/signIn';
import { button } from './support/taps';

const CARD = cardId('mira', 'umaroku');
const BOWL = 'S$5 off two bowls';

const offerId = ({ backend }: Journey): string =>
  String(backend.records.all('offer').find(({ row }) => row.cardId === CARD && row.name === BOWL)?.row.id);

/** The brand sends something to Mira's phone, as soon as that can be reached. */
async function send({ backend }: Journey, message: object): Promise<void> {
  const order = { method: 'POST', body: JSON.stringify({ push: { to: 'mira', ...message } }) };
  const headers = { 'content-type': 'application/json' };
  await until(async () => (await fetch(`${backend.url}/control`, { ...order, headers })).ok);
}

const toOffer = (here: Journey) => ({
  fetch: [{ model: 'Offer', ids: [offerId(here)] }],
  nav: { route: [{ card: { id: CARD } }, { offer: { id: offerId(here) } }] },
});

/** What the phone shows by itself, while the app isn't in front. */
const isShown = ({ page }: Journey, id: string) =>
  until(() => page.evaluate((wanted) => orvikDevice?.shownPushes().some((push) => push.id === wanted), id));
const press = ({ page }: Journey, id: string) => page.evaluate((pressed) => orvikDevice?.pressPush(pressed), id);

const isAtOffer = async ({ page }: Journey): Promise<void> => {
  await page.getByText('Bring someone who has never had the black garlic.').waitFor();
  await checkAccessibility(page);
};
const isAtCard = ({ page }: Journey, brand: string) =>
  page
    .getByRole('heading', { name: new RegExp(`^${brand}`) })
    .last()
    .waitFor();

journey('leads to the offer that a message is about, in front and from behind', async (here) => {
  const { page } = here;
  const upToDate = isUpToDate(page);
  await signIn(here, 'mira');
  await upToDate;
  await send(here, { id: 'front', title: 'Umaroku', body: BOWL, payload: toOffer(here) });
  await until(() => page.evaluate(() => orvikDevice?.shownNotifications().some(({ id }) => id === 'front')));
  await page.evaluate(() => orvikDevice?.pressNotification('front'));
  await isAtOffer(here);
  await page.keyboard.press('Escape');
  await isAtCard(here, 'Umaroku');
  await page.keyboard.press('Escape');
  await hasCard(page, 'Umaroku');

  await page.evaluate(() => orvikDevice?.sendToBackground());
  await send(here, { id: 'behind', title: 'Umaroku', body: BOWL, payload: toOffer(here), form: 'd' });
  await isShown(here, 'behind');
  await press(here, 'behind');
  await isAtOffer(here);
});

journey('shows what is new first, over the card, and the others of its kind for what is gone', async (here) => {
  const { page, backend } = here;
  const upToDate = isUpToDate(page);
  hasHeardAll(here, 'mira');
  await signIn(here, 'mira');
  await upToDate;
  const news = backend.records.find('offer', offerId(here))?.row;
  const name = 'A bowl for your birthday';
  const when = { issued: new Date().toISOString() };
  const row = { ...news, id: 'a'.repeat(24), _model: 'offer', name, title: name, when };
  backend.records.put(row, personId('mira'));
  const nav = { route: toOffer(here).nav.route, engage: { object: 'offer', param: { id: row.id } } };
  await page.evaluate(() => orvikDevice?.sendToBackground());
  await send(here, { id: 'new', title: name, payload: { fetch: [{ model: 'Offer', ids: [row.id] }], nav } });
  await isShown(here, 'new');
  await press(here, 'new');
  await page.getByRole('dialog', { name }).waitFor();
  await checkAccessibility(page);
  await button(page, 'Later').click();
  await isAtCard(here, 'Umaroku');

  const gone = { message: { id: 'f'.repeat(24) } };
  await page.evaluate(() => orvikDevice?.sendToBackground());
  await send(here, { id: 'gone', title: 'Umaroku', payload: { nav: { route: [{ card: { id: CARD } }, gone] } } });
  await isShown(here, 'gone');
  await page.context().setOffline(true);
  await press(here, 'gone');
  await page.getByRole('list', { name: 'Messages, newest first' }).waitFor();
});

journey('starts by a message, once', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Umaroku');
  await send(here, { payload: { options: { banner: false } } });
  await page.evaluate(() => orvikDevice?.closeApp());
  await send(here, { id: 'closed', title: 'Umaroku', body: BOWL, payload: toOffer(here), form: 'flat' });
  await isShown(here, 'closed');
  await press(here, 'closed');
  await page.reload();
  await isAtOffer(here);
  await page.keyboard.press('Escape');
  await isAtCard(here, 'Umaroku');
  await page.reload();
  await hasCard(page, 'Umaroku');
});

journey('leads through the sign-in to the card, and does nothing else', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Umaroku');
  await page.evaluate(() => orvikDevice?.sendToBackground());
  const action = { object: 'interact', action: 'dialog', data: { message: 'Not for the next one' } };
  const nav = { route: [{ card: { id: CARD } }] };
  await send(here, { id: 'left', title: 'Umaroku', body: BOWL, payload: { nav, action } });
  await isShown(here, 'left');
  const left = await page.evaluate(() => orvikDevice?.shownPushes().find(({ id }) => id === 'left'));
  await page.evaluate(() => orvikDevice?.bringToForeground());
  await signOut(here.page);
  await here.page.getByRole('heading', { name: /^All your loyalty cards/ }).waitFor();
  // The phone has taken away what it showed; this one comes late.
  expect(await page.evaluate(() => orvikDevice?.shownPushes())).toEqual([]);
  await page.evaluate((message) => orvikDevice?.pressPush(message ?? ''), left);
  await signIn(here, 'mira');
  await isAtCard(here, 'Umaroku');
  expect(await page.getByText('Not for the next one').count()).toBe(0);
});
