import { until } from '@/core/testing/until';
import { mobileOf } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { chooseBirth, hasCard } from './support/screens';
import { enterCode, enterNumber } from './support/signIn';

const NEW_NUMBER = '+65 9111 2233';
const MISTYPED = '+65 9111 2234';

journey('leads somebody new to their wallet, wherever the app was closed on the way', async (here) => {
  const { page, backend } = here;
  await enterNumber(here, MISTYPED);
  await page.reload();
  const field = page.getByLabel('Verification code');
  await page.getByRole('button', { name: 'Back' }).click();
  await field.waitFor({ state: 'detached' });
  await enterNumber(here, NEW_NUMBER);
  await field.fill(backend.codes.latestFor(NEW_NUMBER) === '00000' ? '11111' : '00000');
  await page.getByText("That code doesn't match").waitFor();
  await checkAccessibility(page);
  // The boxes are empty, and still have the focus.
  await page.keyboard.type(backend.codes.latestFor(NEW_NUMBER) ?? '');

  const goOn = page.getByRole('button', { name: 'Set up my wallet' });
  await goOn.waitFor();
  await checkAccessibility(page);
  await page.reload();
  const flyingLogo = page.getByTestId('morph-ghost').waitFor({ state: 'attached' });
  await goOn.click();
  await flyingLogo;
  const finish = page.getByRole('button', { name: 'Open my wallet' });
  await finish.waitFor();
  await checkAccessibility(page);
  await page.reload();
  await page.getByLabel(/^Given name/).fill('Ada');
  await chooseBirth(page);
  await finish.click();
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();

  // The card that everybody begins with says what it is for.
  await hasCard(page, 'Orvik');
  await page
    .getByRole('button', { name: /^Orvik/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'Account', exact: true }).waitFor();
  expect(await page.getByRole('button', { name: 'Add a place' }).count()).toBe(0);
  await page.getByRole('button', { name: /^Messages, 1 new/ }).click();
  await page.getByRole('button', { name: /^(?!Like).*This card is yours/ }).waitFor();
  await checkAccessibility(page);
});

journey('keeps the card of a newcomer who joins later, also when the network is gone by then', async (here) => {
  const { page, backend } = here;
  const mobile = mobileOf('newcomer');
  await enterNumber(here, mobile);
  await enterCode(here, mobile);
  await page.getByRole('button', { name: 'Later' }).click();
  await page.getByLabel(/^Given name/).fill('Wing');
  await chooseBirth(page);
  await until(() => backend.received('Cards.notified').length > 0);
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Open my wallet' }).click();
  await hasCard(page, 'Morrowbean');
  await page.context().setOffline(false);
  await until(() => backend.received('Persons.update').length > 0);
  await hasCard(page, 'Orvik');
  await hasCard(page, 'Morrowbean');
  expect(backend.received('Cards.registerIssued')).toEqual([]);
});

journey('lets somebody in whose phone died while the code was checked', async (here) => {
  const { page, backend } = here;
  const mobile = mobileOf('mira');
  const neverSeen = { kind: 'delay', ms: 60_000, when: 'after' } as const;
  backend.faults.add({ call: 'Accounts.otpVerify', times: 1, fault: neverSeen });
  await enterNumber(here, mobile);
  const used = backend.codes.latestFor(mobile) ?? '';
  await enterCode(here, mobile);
  await until(() => backend.received('Accounts.otpVerify').length > 0);
  await page.reload();
  // The server knows the same proof again, and gives the answer that was lost.
  await page.getByLabel('Verification code').fill(used);
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
});
