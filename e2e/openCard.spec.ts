import type { Page } from 'playwright-core';
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { until } from '@/core/testing/until';
import type { CodeFormat } from '@/platform/imageCodes/types';
import { CUSTOM_CARD } from '../tools/backend/world/cardMasters';
import { worldId } from '../tools/backend/world/ids';
import { cardId, personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { showsCode } from './support/codes';
import { type Journey, journey } from './support/journey';
import { signOut } from './support/leave';
import { isUpToDate, isWelcomed } from './support/screens';
import { signIn } from './support/signIn';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last();

const tap = (page: Page, name: string): Promise<void> => button(page, name).click();

/** A card can be tapped again as soon as the one before has landed. */
async function openCard(page: Page, name: string): Promise<void> {
  await page.getByRole('tab', { name: 'Wallet' }).waitFor();
  await page.getByTestId('morph-layer').waitFor({ state: 'detached' });
  await page
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .first()
    .click();
}

async function catchUp(page: Page): Promise<void> {
  await page.context().setOffline(true);
  await page.context().setOffline(false);
}

journey('turns a card for the till, and takes whoever leaves in a hurry along', async (here) => {
  const { page, backend } = here;
  const number = String(backend.records.find('card', cardId('mira', 'morrowbean'))?.row.barcode);
  await signIn(here, 'mira');
  await openCard(page, 'Morrowbean');
  await showsCode(page, 'qr', number);
  await checkAccessibility(page);
  await page.getByRole('button', { name: /^Card number/ }).click();
  await tap(page, 'Morrowbean Circle, Mira Tan');
  await showsCode(page, 'qr', number);
  await button(page, 'Back').dblclick();

  // Called back while it still flies.
  await openCard(page, 'Umaroku');
  await page.getByTestId('card-stage').waitFor({ state: 'attached' });
  await page.keyboard.press('Escape');
  await page.getByTestId('card-stage').waitFor({ state: 'detached' });

  // The phone dies with the card open.
  await openCard(page, 'Morrowbean');
  await showsCode(page, 'qr', number);
  await page.reload();
  await openCard(page, 'Morrowbean');
  await page.goBack();
  await signOut(page);
  await isWelcomed(page);
});

/** What fades in from now on, and each size in which the card's name is seen. */
const watch = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const seen = { fading: [] as string[], sizes: [] as string[] };
    Object.assign(window, { seen });
    const note = ({ type, target }: Event) => {
      if (type === 'animationstart' || target instanceof HTMLImageElement) seen.fading.push(type);
    };
    document.addEventListener('animationstart', note);
    document.addEventListener('transitionrun', note);
    const look = () => {
      const name = document.querySelector<HTMLElement>('[role="heading"][aria-label^="Morrowbean"]');
      const { fontSize } = name?.offsetWidth ? name.style : { fontSize: '' };
      if (fontSize && !seen.sizes.includes(fontSize)) seen.sizes.push(fontSize);
      requestAnimationFrame(look);
    };
    look();
  });
/** Every picture is there, and nothing fades in any more. What turns for ever doesn't count. */
const isAtRest = (page: Page) =>
  page.waitForFunction(() => {
    const isFading = ({ playState, effect }: Animation) =>
      playState === 'running' && effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY;
    return [...document.images].every(({ complete }) => complete) && !document.getAnimations().some(isFading);
  });
const whatWasSeen = (page: Page) =>
  page.evaluate(() => (window as unknown as { seen: { fading: string[]; sizes: string[] } }).seen);

journey('shows at once what was drawn before: the picture of an offer, and the card below it', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await openCard(page, 'Morrowbean');
  await page.getByText('A cup on us').waitFor({ state: 'attached' });
  await isAtRest(page);
  await watch(page);
  await page.getByRole('button', { name: /^Offers/ }).click();
  await page.getByText('A cup on us').waitFor();
  await tap(page, 'Close');
  await page.getByRole('button', { name: /^Offers/ }).waitFor();
  await isAtRest(page);
  expect(await whatWasSeen(page)).toEqual({ fading: [], sizes: [expect.any(String)] });
});

journey('tells an open card what its brand changes, and closes it when the brand takes it back', async (here) => {
  const { page, backend } = here;
  const owner = personId('mira');
  const card = cardId('mira', 'umaroku');
  await Promise.all([isUpToDate(page), signIn(here, 'mira')]);
  await openCard(page, 'Umaroku');
  await button(page, 'Offers, 1 new').waitFor();
  const [known] = backend.records.live('offer', owner).filter((offer) => offer.cardId === card);
  if (known) backend.records.put({ ...known, id: worldId('offer', 'late') }, owner);
  await catchUp(page);
  await button(page, 'Offers, 2 new').waitFor();

  backend.records.put({ id: card, _model: 'card', state: 'revoked' }, owner);
  await catchUp(page);
  await openCard(page, 'Cinevane');
  await tap(page, 'Back');
  expect(await page.getByRole('button', { name: /^Umaroku/ }).count()).toBe(0);
});

journey('registers a card that a brand has sent, though answers come late or never', async (here) => {
  const { page, backend } = here;
  const card = cardId('emil', 'kettlewren');
  await signIn(here, 'emil');
  await openCard(page, 'Kettlewren');
  await checkAccessibility(page);
  backend.faults.add({ call: 'Cards.accept', times: 1, fault: { kind: 'delay', ms: 9000, when: 'after' } });
  backend.faults.add({ call: 'Cards.registerIssued', times: 1, fault: { kind: 'drop', when: 'after' } });
  const lateAnswer = page.waitForResponse(/accept/);
  await tap(page, 'Accept');
  await page.getByRole('checkbox', { name: /^I agree/ }).click();
  await tap(page, 'Register');
  await showsCode(page, 'qr', String(backend.records.find('card', card)?.row.barcode));
  await tap(page, 'Back');
  await lateAnswer;
  await openCard(page, 'Kettlewren');
  await page.getByRole('button', { name: /^Card number/ }).waitFor();
});

journey('leads on from cards that can not be used yet, or no longer', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'emil');
  await openCard(page, 'Lanternhall');
  await tap(page, 'Pay S$60.00');
  await tap(page, 'Close');
  await tap(page, 'Back');

  await openCard(page, 'Pedalisk');
  await checkAccessibility(page);
  await tap(page, 'Join again');
  await tap(page, 'Close');
  await page.getByRole('heading', { name: 'Add card' }).waitFor();
  await tap(page, 'Back');

  await openCard(page, 'Kettlewren');
  await tap(page, 'No, thanks');
  await page.getByRole('button', { name: /^Kettlewren/ }).waitFor({ state: 'detached' });
  await until(() => backend.received('Cards.decline').length > 0);
});

/** The longest numbers that cards print, that a symbology has, or whose bars get two pixels each on the smallest phone. */
const CODES: readonly (readonly [type: BarcodeType, format: CodeFormat, number: string])[] = [
  ['QRCODE', 'qr', '301234567890123456789012345678'],
  ['AZTEC', 'aztec', '311234567890123456789012345678'],
  ['DATAMATRIX', 'data-matrix', '321234567890123456789012345678'],
  ['PDF417', 'pdf-417', '331234567890123456789012345678'],
  ['CODE128', 'code-128', '341234567890123456789012345678'],
  ['ITF', 'itf', '351234567890123456789012'],
  ['ITF14', 'itf', '15400141288763'],
  ['CODE39', 'code-39', 'GYM-0042-881'],
  ['EAN13', 'ean-13', '4006381333931'],
];

function addCards({ backend }: Journey): void {
  const owner = personId('sora');
  for (const [barcodeType, , number] of CODES) {
    const name = `Till ${barcodeType}`;
    const card = {
      id: worldId('card', 'sora', barcodeType),
      _model: 'card',
      masterId: CUSTOM_CARD,
      personId: owner,
      state: 'active',
      number,
      barcode: number,
      barcodeType,
      displayName: name,
      formData: { cardName: name, cardNumber: number },
    };
    backend.records.put(card, owner);
  }
}

journey(
  'shows each code so that a till reads it on the smallest phone',
  async (here) => {
    const { page } = here;
    addCards(here);
    await signIn(here, 'sora');
    // All of them are on the screen or close to it then.
    await tap(page, 'Show small cards');
    for (const [type, format, number] of CODES) {
      await openCard(page, `Custom card, Till ${type}\\b`);
      await showsCode(page, format, number);
      await tap(page, 'Back');
    }
  },
  { viewport: { width: 320, height: 568 } },
);
