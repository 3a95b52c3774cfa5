import { encodePayload } from '@/scanning/ownCodes';
import { masterId } from '../tools/backend/world/cardMasters';
import { codes } from '../tools/backend/world/codes';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { hold, scan } from './support/scan';
import { signIn } from './support/signIn';
import { button } from './support/taps';

const CODES = codes();

async function answer({ page }: Journey, title: string): Promise<void> {
  await page
    .getByRole('dialog', { name: title })
    .or(page.getByRole('alertdialog', { name: title }))
    .waitFor();
  await button(page, 'OK').click();
  await page.getByText(title, { exact: true }).waitFor({ state: 'detached' });
}

journey('does what the codes on tables, doors and leaflets are for', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hold(here, null);
  await button(page, 'Scan code').click();
  await page.getByText('Point the camera at a code').waitFor();
  await checkAccessibility(page);
  await hold(here, CODES.note);
  await answer(here, 'A note');

  await scan(here, CODES.ended);
  await page.getByText("This code can't be used at this time.").waitFor();
  await scan(here, CODES.door);
  await page.getByText(/^You're at Umaroku/).waitFor();
  await scan(here, CODES.packet);
  await answer(here, 'Barcode');
  await scan(here, CODES.hello);
  await answer(here, 'Hello');
});

journey('reads without a network what a code carries, and goes on where it needs one', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  // A browser gets its reader of codes with the first one.
  await scan(here, CODES.note);
  await answer(here, 'A note');
  await page.context().setOffline(true);
  await scan(here, CODES.hello);
  await answer(here, "This code can't be used");
  await hold(here, CODES.note);
  await answer(here, 'A note');

  await hold(here, null);
  await button(page, 'Scan code').click();
  await button(page, 'Close').waitFor();
  await page.keyboard.press('Escape');
  await page.getByText('Point the camera at a code').waitFor({ state: 'detached' });
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
});

journey('lets no printed code send money of the person who scans it before they agree', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'priya');
  const data = {
    cardMasterIds: [masterId('umaroku')],
    method: 'POST',
    hostKey: 'orvik',
    endpoint: 'cards/{{card.id}}/transfers',
    body: { amount: 5, toMobile: '+6590000000' },
  };
  const payload = encodePayload({ object: 'remote', action: 'api', data });
  await scan(here, { type: 'QRCODE', value: `https://code.orvik.example/prize?q=${encodeURIComponent(payload)}` });
  const question = page.getByRole('dialog', { name: 'Send S$5.00?' });
  await question.getByText('It goes to +6590000000').waitFor();
  await checkAccessibility(page);
  await button(page, 'Cancel').click();
  await question.waitFor({ state: 'detached' });
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  expect(backend.received('Cards.paySend')).toEqual([]);
});

journey('reads a tag, and tells what it says', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  const actions = [
    { object: 'nfc', action: 'read', data: { options: { description: 'Touch the sign at the door.' } }, key: 'sign' },
    { object: 'interact', action: 'dialog', data: { title: 'The sign', message: '{{sign}}' } },
  ];
  // One that the server knows: to others nobody tells what stands on a tag.
  backend.records.put({ id: 'sign', _model: 'intent', command: { data: {}, actions } }, null);
  await scan(here, { type: 'QRCODE', value: 'https://code.orvik.example/sign' });
  await page.getByText('Touch the sign at the door.').waitFor();
  await checkAccessibility(page);
  await page.evaluate((text) => orvikDevice?.presentTag(text), CODES.text.value);
  await page.getByText(CODES.text.value).waitFor();
  await answer(here, 'The sign');
});

journey('takes the number of a card from the card', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await button(page, 'Add card').click();
  await button(page, 'Add your own card').click();
  await hold(here, null);
  await button(page, 'Scan code').click();
  await page.getByText('Point the camera at a code').waitFor();
  await hold(here, CODES.packet);
  await page.getByText('Point the camera at a code').waitFor({ state: 'detached' });
  expect(await page.getByLabel('Card number').inputValue()).toBe(CODES.packet.value);
});
