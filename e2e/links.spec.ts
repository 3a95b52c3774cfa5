import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { until } from '@/core/testing/until';
import { masterId } from '../tools/backend/world/cardMasters';
import { codes } from '../tools/backend/world/codes';
import { cardId, mobileOf } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { hasCard, isUpToDate, isWelcomed } from './support/screens';
import { enterCode, enterNumber, signIn } from './support/signIn';
import { button } from './support/taps';

const CARD = cardId('mira', 'umaroku');
const GONE = "We couldn't find this. It may no longer be available.";

/** Somebody taps a link in another app. */
const tapLink = ({ page }: Journey, url: string): Promise<void> =>
  page.evaluate((link) => orvikDevice?.openLink(link), url);

/** The same while the app isn't running. */
async function startByLink(here: Journey, url: string): Promise<void> {
  const { page } = here;
  await page.evaluate(() => orvikDevice?.closeApp());
  await tapLink(here, url);
  await page.reload();
}

const offerOf = ({ backend }: Journey, name: string): string => {
  const found = backend.records.all('offer').find(({ row }) => row.cardId === CARD && row.name === name);
  if (!found) throw new Error(`No offer "${name}"`);
  return String(found.row.id);
};

const isOpen = async ({ page }: Journey, brand: string): Promise<void> => {
  await page
    .getByRole('heading', { name: new RegExp(`^${brand}`) })
    .last()
    .waitFor();
};

journey('leads from a link to the card, the offer and back to the wallet', async (here) => {
  const { page } = here;
  const isSynchronised = isUpToDate(page);
  await signIn(here, 'mira');
  await isSynchronised;
  await tapLink(here, `https://menu.orvik.example/card/to?id=${CARD}`);
  await isOpen(here, 'Umaroku');
  await checkAccessibility(page);

  await tapLink(here, `orvik://offer/to?id=${offerOf(here, 'S$5 off two bowls')}`);
  await page.getByText('Bring someone who has never had the black garlic.').waitFor();
  await page.keyboard.press('Escape');
  await isOpen(here, 'Umaroku');
  await page.keyboard.press('Escape');
  await hasCard(page, 'Umaroku');

  // Half a minute after the start, when nobody waits for anything else.
  const isFound = () => orvikDevice?.searchPhone('Umaroku Regulars').length;
  await page.waitForFunction(isFound, undefined, { timeout: 60_000 });
  await page.evaluate(() => orvikDevice?.openFoundByPhone('Umaroku Regulars'));
  await isOpen(here, 'Umaroku');
  await button(page, 'Edit').click();
  await page.getByRole('textbox').first().waitFor();
  // Whoever fills in a form finishes first.
  await tapLink(here, `orvik://card/to?id=${cardId('mira', 'fennmark')}`);
  await page.waitForTimeout(1000);
  expect(await page.getByRole('textbox').count()).toBeGreaterThan(0);
  await page.keyboard.press('Escape');
  await isOpen(here, 'Fennmark');
  await page.keyboard.press('Escape');

  const shop = here.backend.records.all('place').find(({ row }) => row.name === 'Umaroku Tiong Bahru');
  await tapLink(here, `orvik://place/to?id=${shop?.row.id}&cardId=${CARD}`);
  const directions = button(page, 'Directions');
  // The sheet leaves the map free.
  await until(async () => ((await directions.boundingBox())?.y ?? 0) > 600);
  await button(page, 'Close').click();
  await button(page, 'Close').click();

  // A page inside a brand's site opens where the brand's widget would.
  const named = page.waitForRequest((request) => request.url().endsWith('/sites/fennmark/recipes?dish=laksa'));
  const recipe = encodeURIComponent('http://api.orvik.test/sites/fennmark/recipes?dish=laksa');
  await tapLink(here, `orvik://widget/to?cardId=${cardId('mira', 'fennmark')}&key=recipes&uri=${recipe}`);
  await named;
  await button(page, 'Close').click();

  await tapLink(here, 'orvik://offer/to?id=ffffffffffffffffffffffff');
  await page.getByText(GONE).waitFor();
  // A card that nobody has.
  await tapLink(here, `orvik://card/to?masterId=${masterId('kettlewren')}`);
  await hasCard(page, 'Umaroku');
});

journey('says that what a link names is coming, or that it is gone', async (here) => {
  const { page, backend } = here;
  const isSynchronised = isUpToDate(page);
  await signIn(here, 'mira');
  await isSynchronised;
  const known = backend.records.all('message').find(({ row }) => row.kind === 'discover')?.row;
  const subject = 'Shared by a friend';
  const article = { ...known, _model: 'message', id: 'a'.repeat(24), templateId: `${'0'.repeat(16)}12345678`, subject };
  backend.records.put({ ...article, globalize: null }, null);
  backend.faults.add({ call: 'Sync.sync.discovermessage', fault: { kind: 'delay', ms: 2000 } });
  await tapLink(here, `${BASE_SETTINGS.App.installLink.baseUrl}/message/12345678`);
  await page.getByText('Opening…').waitFor();
  await checkAccessibility(page);
  await page.getByRole('dialog', { name: subject }).waitFor();
  await page.keyboard.press('Escape');

  backend.faults.add({ call: 'Sync.fetch.offer', fault: { kind: 'delay', ms: 2000 } });
  await tapLink(here, `orvik://offer/to?id=ffffffffffffffffffffffff&cardId=${CARD}`);
  await isOpen(here, 'Umaroku');
  await page.getByText('Opening…').waitFor();
  await page.getByText(GONE).waitFor();
  await checkAccessibility(page);
});

journey('starts by a link, once', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Umaroku');
  await startByLink(here, `orvik://card/to?id=${CARD}`);
  await isOpen(here, 'Umaroku');
  await page.reload();
  await hasCard(page, 'Umaroku');

  await startByLink(here, `orvik://offer/to?id=${offerOf(here, 'S$5 off two bowls')}`);
  await page.getByText('Bring someone who has never had the black garlic.').waitFor();
  // The bank sends somebody back for whom the app has been closed meanwhile.
  await startByLink(here, 'orvik://grabpay/success/stripe/gone');
  await hasCard(page, 'Umaroku');

  await startByLink(here, codes().note.value);
  await page.getByText('Anybody can write this.').waitFor();
  await button(page, 'OK').click();
  await tapLink(here, codes().ended.value);
  await page.getByText("This code can't be used at this time.").waitFor();
});

journey('leads from an address through the sign-in to the message', async (here) => {
  const { page, backend } = here;
  await isWelcomed(page);
  const letter = backend.records.all('message').find(({ row }) => row.cardId && row.kind === 'message');
  await page.goto(new URL(`/message/to?id=${letter?.row.id}`, page.url()).href);
  const mobile = mobileOf('mira');
  await enterNumber(here, mobile);
  await enterCode(here, mobile);
  await page
    .frameLocator('iframe')
    .getByRole('heading', { name: String(letter?.row.subject) })
    .waitFor();
  expect(new URL(page.url()).pathname).toBe('/');
});

journey('invites to a card by the link that a friend has sent', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Umaroku');
  await tapLink(here, `${BASE_SETTINGS.App.installLink.baseUrl}/${masterId('kettlewren').slice(-6)}`);
  await page
    .getByText(/Kettlewren/)
    .last()
    .waitFor();
  await checkAccessibility(page);
});
