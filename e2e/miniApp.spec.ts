/** A brand's mini app: on a card, in a sheet and on the brand's own site, and what becomes of it when something gets in its way. */
import type { FrameLocator, Page } from 'playwright-core';
import { cardId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { signOut } from './support/leave';
import { isWelcomed } from './support/screens';
import { signIn } from './support/signIn';

/** By its title: a hidden page may sign somebody in beside it. */
const pageOf = (page: Page, title: string): FrameLocator => page.frameLocator(`iframe[title="${title}"]`);
/** With the keyboard: clicks of this runner get lost on their way into a frame. */
const press = (site: FrameLocator, name: string): Promise<void> => site.getByRole('button', { name }).press('Enter');
const widget = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) });

async function openCard({ page }: Journey, brand: string, widgetName: string): Promise<void> {
  await page
    .getByRole('button', { name: new RegExp(`^${brand}`) })
    .first()
    .click();
  await widget(page, widgetName).waitFor();
}

/** The process ends, and the app starts anew. */
async function restart({ page }: Journey): Promise<void> {
  await page.reload();
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
}

journey('opens a page that is kept on the phone, once, and also without a network', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await openCard(here, 'Morrowbean', 'Order');
  await widget(page, 'Order').dblclick();
  const order = pageOf(page, 'Order');
  await order.getByRole('heading', { name: 'What will it be, Mira?' }).waitFor();
  await checkAccessibility(page);
  expect(await page.locator('iframe').count()).toBe(1);
  await page.keyboard.press('Escape');
  await page.locator('iframe').waitFor({ state: 'detached' });
  await page.keyboard.press('Enter');
  // Also from within the page.
  await order.getByRole('button').first().press('Escape');
  await page.locator('iframe').waitFor({ state: 'detached' });

  await page.context().setOffline(true);
  // The widget has the keyboard's focus again.
  await page.keyboard.press('Enter');
  await order.getByRole('heading', { name: 'What will it be, Mira?' }).waitFor();
  await page.getByRole('button', { name: 'Close' }).click();
  await page.locator('iframe').waitFor({ state: 'detached' });
});

journey('keeps its files also in a browser whose database takes no blobs', async (here) => {
  const { page, backend } = here;
  await page.addInitScript(() => {
    // As in Safari's private windows: the value is refused, and all that was written with it.
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (value: unknown, key?: IDBValidKey) {
      const request = put.call(this, value instanceof Blob ? null : value, key);
      if (value instanceof Blob) this.transaction.abort();
      return request;
    };
  });
  await page.reload();
  await signIn(here, 'mira');
  const order = pageOf(page, 'Order').getByRole('heading', { name: 'What will it be, Mira?' });
  await openCard(here, 'Morrowbean', 'Order');
  await widget(page, 'Order').click();
  await order.waitFor();

  await restart(here);
  backend.faults.add({ fault: { kind: 'drop', when: 'before' } });
  await openCard(here, 'Morrowbean', 'Order');
  await widget(page, 'Order').click();
  await order.waitFor();
});

journey("opens a brand's own site, and says that it needs the network where there is none", async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await openCard(here, 'Fennmark', 'Cook tonight');
  const again = page.getByRole('button', { name: 'Try again' });
  // The browser is asked twice whether the site is there at all.
  await page.route(/\/sites\//, (route) => route.abort('connectionreset'), { times: 2 });
  await widget(page, 'Cook tonight').click();
  await again.waitFor();
  await checkAccessibility(page);
  expect(await page.locator('iframe').count()).toBe(0);
  backend.faults.add({ call: 'File/sites', times: 1, fault: { kind: 'status', status: 503 } });
  const refused = page.waitForResponse((response) => response.status() === 503);
  await again.click();
  await refused;
  await again.click();
  await pageOf(page, 'Cook tonight').getByText('For Mira').waitFor();
  await checkAccessibility(page);
  await restart(here);
  await openCard(here, 'Umaroku', 'The line');
  await page.context().setOffline(true);
  await widget(page, 'The line').click();
  await page.getByText('Internet connection needed').waitFor();
  expect(await page.locator('iframe').count()).toBe(0);
});

journey("leads from a card's shop to the page that sells, and to the bag", async (here) => {
  const { page } = here;
  await signIn(here, 'priya');
  await page.goto(`${new URL(page.url()).origin}/card/to?id=${cardId('priya', 'needlegroove')}`);
  await widget(page, '3 Products').waitFor();
  await checkAccessibility(page);
  await widget(page, 'Shop').click();
  const crates = pageOf(page, 'The crates');
  await crates.getByText('The only one we have').waitFor();
  await press(crates, 'Add Songs for a Slow Lift');
  await checkAccessibility(page);
  await press(crates, 'View bag · 1');
  await page.getByText('Songs for a Slow Lift').first().waitFor();
});

journey(
  'keeps what a page has saved, through the end of the process, and lets go of a page that is slow to come',
  async (here) => {
    const { page, backend } = here;
    await signIn(here, 'mira');
    await openCard(here, 'Ostrella', 'How was it');
    await widget(page, 'How was it').click();
    const visit = pageOf(page, 'How was it?');
    // The focus in a sheet that still rises would scroll it within its frame.
    await page.waitForFunction(() => {
      const bottom = document.querySelector('iframe')?.getBoundingClientRect().bottom;
      return bottom !== undefined && bottom <= window.innerHeight;
    });
    await press(visit, '4 of 5');
    await visit.getByRole('textbox', { name: 'A word for the baker' }).fill('Warm');
    await checkAccessibility(page);
    await press(visit, 'Send');
    await widget(page, '4 ★').waitFor();

    await restart(here);
    await openCard(here, 'Ostrella', '4 ★');
    backend.faults.add({ call: 'File/sites', fault: { kind: 'delay', ms: 4000 } });
    await restart(here);
    await openCard(here, 'Umaroku', 'The line');
    const givenUp = page.waitForEvent('requestfailed', (request) => request.url().endsWith('queue'));
    await widget(page, 'The line').click();
    const close = page.getByRole('button', { name: 'Close' });
    await close.click();
    await close.waitFor({ state: 'detached' });
    await givenUp;
    expect(await page.locator('iframe').count()).toBe(0);
  },
);

journey(
  "signs people in at brands' sites, again when a site has forgotten them, and finds things there",
  async (here) => {
    const { page, backend } = here;
    await signIn(here, 'mira');
    await openCard(here, 'Aerolune', 'My trips');
    await widget(page, 'My trips').click();
    const trips = pageOf(page, 'My trips');
    await trips.getByText('Good to see you, Mira').waitFor();
    backend.sessions.expireAll();
    await page.keyboard.press('Escape');
    await widget(page, 'My trips').click();
    await trips.getByText('Good to see you, Mira').waitFor();

    await restart(here);
    const shelf = pageOf(page, 'My shelf');
    await openCard(here, 'Pagewright', 'My shelf');
    await widget(page, 'My shelf').click();
    await shelf.getByRole('heading', { name: 'Three to begin with' }).waitFor();
    await page.getByRole('button', { name: 'Search the shop' }).click();
    await page.getByPlaceholder('Search the shop').fill('salt');
    await page.getByRole('button', { name: /^The Salt Road/ }).waitFor();
    await checkAccessibility(page);
    await page.getByPlaceholder('Search the shop').press('Enter');
    await shelf.getByText('2 on our shelves').waitFor();
    await page.keyboard.press('Escape');
    await shelf.getByRole('heading', { name: 'Three to begin with' }).waitFor();
  },
);

journey('lets people in whom a site refuses, and forgets at the sign-out where they were known', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await openCard(here, 'Aerolune', 'My trips');
  await widget(page, 'My trips').click();
  const trips = pageOf(page, 'My trips');
  await trips.getByText('Good to see you, Mira').waitFor();
  await restart(here);
  await signOut(page);
  await isWelcomed(page);

  backend.faults.add({ call: 'File/sites/aerolune/session', fault: { kind: 'status', status: 401 } });
  await signIn(here, 'mira');
  await openCard(here, 'Aerolune', 'My trips');
  await widget(page, 'My trips').click();
  await trips.getByRole('heading', { name: 'Who is there?' }).waitFor();
});

journey('tells a page where the person is only once they allow it', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await openCard(here, 'Morrowbean', 'Order');
  await widget(page, 'Order').click();
  const order = pageOf(page, 'Order');
  await press(order, 'Find the nearest counter');
  await page.getByText('Access to your location').waitFor();
  await checkAccessibility(page);
  await page.getByRole('button', { name: 'Not now' }).click();
  await order.getByText('We could not see where you are').waitFor();

  await page.context().setGeolocation({ latitude: 1.3116, longitude: 103.9012 });
  await page.context().grantPermissions(['geolocation']);
  await press(order, 'Find the nearest counter');
  await order.getByText('Morrowbean Joo Chiat').waitFor();
});

journey('sends a form once its terms are read to the end and agreed to', async (here) => {
  const { page, backend } = here;
  const join = page.getByRole('button', { name: 'Join as member' });
  const agree = page.getByRole('button', { name: 'Agree' });
  await signIn(here, 'sora');
  await page.getByRole('button', { name: 'Add card' }).first().click();
  await page.getByPlaceholder('Search brands and cards').fill('quillfin');
  await page.getByRole('button', { name: /Quillfin Tide Table/ }).click();
  const lost = {
    status: 404,
    contentType: 'text/html',
    body: '<h1>Gone</h1>',
    headers: { 'Access-Control-Allow-Origin': '*' },
  };
  await page.route(/\/terms\//, (route) => route.fulfill(lost), { times: 1 });
  await join.click();
  await page.getByRole('button', { name: 'Try again' }).click();
  const end = page.frameLocator('iframe').getByText(/^The law of the country/);
  await end.waitFor();
  await checkAccessibility(page);
  expect(await agree.isDisabled()).toBe(true);
  await page.keyboard.press('Escape');
  await agree.waitFor({ state: 'detached' });
  expect(backend.received('Cards.register')).toHaveLength(0);

  await join.click();
  await end.scrollIntoViewIfNeeded();
  await agree.click();
  await page.getByRole('button', { name: /^Card number/ }).waitFor();
  expect(backend.received('Cards.register')).toHaveLength(1);
});

/** Asks for the card in every way that it finds, and says what it hears. */
const STRANGER = `<p>Silence</p><script>
  const hear = (message) => { document.body.textContent = 'Heard ' + JSON.stringify(message); };
  const ask = JSON.stringify({ type: 'action', id: '1', action: 'context.card' });
  window.$orvik = { onMessage: hear };
  addEventListener('message', ({ data }) => hear(data));
  setInterval(() => {
    window.ReactNativeWebView?.postMessage(ask);
    parent.postMessage({ orvikPage: { message: ask } }, '*');
  }, 100);
</script>`;

journey('tells nothing to a strange site that a page has led to', async (here) => {
  const { page } = here;
  const headers = { 'access-control-allow-origin': '*' };
  await page
    .context()
    .route('http://stranger.test/', (route) => route.fulfill({ contentType: 'text/html', body: STRANGER, headers }));
  await signIn(here, 'mira');
  await openCard(here, 'Umaroku', 'The line');
  const line = pageOf(page, 'The line');
  for (const way of ['script', 'link']) {
    await widget(page, 'The line').click();
    await line.getByRole('button', { name: 'Take a number' }).evaluate((button, isLink) => {
      if (!isLink) return location.assign('http://stranger.test/');
      const link = document.createElement('a');
      link.href = 'http://stranger.test/';
      button.append(link);
      link.click();
    }, way === 'link');
    await line.getByText('Silence').waitFor();
    await page.waitForTimeout(1000);
    expect(await line.getByText('Silence').count()).toBe(1);
    // A link leaves a way back in its place.
    if (way === 'script') await page.getByRole('button', { name: 'Close' }).click();
  }
});
