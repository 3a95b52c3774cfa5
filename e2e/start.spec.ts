import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { hasCard, isWelcomed, openTab } from './support/screens';
import { signIn } from './support/signIn';

journey('starts for the first time with a splash, then with the cards that ship with it', async ({ page, backend }) => {
  await page.getByTestId('splash-overlay').waitFor();
  await isWelcomed(page);
  await page.getByRole('img', { name: 'Morrowbean' }).first().waitFor();
  await page.getByTestId('splash-overlay').waitFor({ state: 'detached' });
  expect(backend.received()).toEqual([]);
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
  await openTab(page, 'Profile');
  await page.getByRole('heading', { name: 'Mira Tan' }).waitFor();
});

journey(
  'says what to allow where the browser is told to keep nothing',
  async ({ page }) => {
    await page.addInitScript(() => {
      Object.defineProperty(window, 'localStorage', {
        get: () => {
          throw new DOMException('Access is denied for this document.', 'SecurityError');
        },
      });
    });
    await page.reload();
    await page
      .getByRole('alert')
      .getByText(/^Orvik menyimpan kartu Anda/)
      .waitFor();
    await checkAccessibility(page);
  },
  { locale: 'id-ID' },
);

journey('offers another try when a start fails, before sign-in and after', async (here) => {
  const { page } = here;
  const failOnce = async () => {
    await page.route(/\.wasm/, (route) => route.abort());
    await page.reload();
    const retry = page.getByRole('button', { name: 'Try again' });
    await retry.waitFor();
    await checkAccessibility(page);
    await page.unroute(/\.wasm/);
    await retry.click();
  };
  await failOnce();
  await isWelcomed(page);
  await signIn(here, 'mira');
  await failOnce();
  await hasCard(page, 'Ostrella');
});

journey(
  'lets people choose their country by keys alone',
  async ({ page }) => {
    const country = page.getByRole('button', { name: /^Country or region/ });
    await country.press('Enter');
    await page.getByRole('radio', { name: /Afghanistan/ }).waitFor();
    await checkAccessibility(page);
    await page.keyboard.type('malay');
    await page.getByRole('radio', { name: /Afghanistan/ }).waitFor({ state: 'detached' });
    await page.keyboard.press('ArrowDown');
    await page.keyboard.press('Enter');
    await page.getByRole('button', { name: /^Country or region.*\+60$/ }).waitFor();
    expect(await country.evaluate((field) => field === document.activeElement)).toBe(true);
  },
  { isMobile: false, hasTouch: false },
);

journey(
  'leaves Korean words whole on a narrow phone',
  async ({ page }) => {
    const headline = page.getByRole('heading');
    await headline.waitFor();
    const wordsInTwoLines = await headline.evaluate(({ firstChild: text }) =>
      Array.from(text?.textContent?.matchAll(/\S+/g) ?? [])
        .filter(({ 0: word, index }) => {
          const range = document.createRange();
          if (text) range.setStart(text, index);
          if (text) range.setEnd(text, index + word.length);
          return range.getClientRects().length !== 1;
        })
        .map(String),
    );
    expect(wordsInTwoLines).toEqual([]);
  },
  { locale: 'ko-KR', viewport: { width: 320, height: 568 } },
);
