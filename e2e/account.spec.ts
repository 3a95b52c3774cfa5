import { personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { askToLeave, openAccount } from './support/leave';
import { hasHeardAll } from './support/news';
import { hasCard, isWelcomed, openTab } from './support/screens';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

journey("shows a person's cards and tabs, and leaves nothing of them to the next one", async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Ostrella');
  await openTab(page, 'Discover');
  await page.getByRole('button', { name: /^How a broth takes eighteen hours/ }).waitFor();
  await openTab(page, 'Profile');
  await page.getByRole('heading', { name: 'Mira Tan' }).waitFor();
  await openAccount(page);
  // No page can open the settings of its browser.
  await tap(page, 'App settings', page.getByText('Your browser has these settings'));
  await button(page, 'OK').click();
  await tap(page, 'Terms and Conditions', page.frameLocator('iframe').getByText('What Orvik is'));
  await button(page, 'Close').click();
  await tap(page, 'Sign out', button(page, 'Just sign out'));
  await checkAccessibility(page);
  await button(page, 'Just sign out').click();
  await isWelcomed(page);

  await signIn(here, 'kenji');
  await hasCard(page, 'Strideon');
  expect(await page.getByLabel('Ostrella', { exact: true }).count()).toBe(0);
});

journey('stays signed out when it is closed while the server keeps it waiting', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await askToLeave(page);
  backend.faults.add({ fault: { kind: 'silence' } });
  // Its first word to the server. Pictures may be asked for at any time.
  await Promise.all([page.waitForRequest(/\/sync\/appevent$/), button(page, 'Sign out').click()]);
  await page.reload();
  await isWelcomed(page);
});

journey('ends the sign-in of a phone whose account was deleted on another one', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Ostrella');
  const account = backend.records.all('account').find(({ row }) => row.personId === personId('mira'));
  backend.records.remove('account', String(account?.row.id));
  // A server in trouble refuses people, too: once is not enough.
  const isRefused = page.waitForResponse(
    (response) => response.status() === 401 && /accounts\/token$/.test(response.url()),
  );
  await Promise.all([isRefused, page.reload()]);
  await hasCard(page, 'Ostrella');
  await page.reload();
  await isWelcomed(page);
});

journey('comes back with a passkey, and takes it away again, like a payment card that was kept', async (here) => {
  const { page, backend } = here;
  hasHeardAll(here, 'lina');
  await signIn(here, 'lina');
  await openAccount(page);
  await tap(page, /^Set up/, page.getByRole('heading', { name: 'Sign in without codes' }));
  await checkAccessibility(page);
  page.on('dialog', (sheet) => sheet.accept());
  await tap(page, 'Continue', button(page, 'Passkey On'));
  await tap(page, 'Sign out', page.getByText('Sign out?'));
  await button(page, 'Sign out').click();
  await isWelcomed(page);
  // The next start asks by itself.
  await page.reload();
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  expect(backend.received('Accounts.otpVerify')).toHaveLength(1);

  await openAccount(page);
  await tap(page, 'Passkey On', page.getByText('Remove passkey?'));
  await button(page, 'Remove').click();
  await tap(page, 'Close', button(page, /^Payment methods/));
  const card = button(page, /^Delete, .*4242/);
  await tap(page, /^Payment methods/, button(page, 'Add a card'));
  await button(page, 'Add a card').click();
  await page.getByText(/^Valid until/).waitFor();
  await checkAccessibility(page);
  await card.press('Enter');
  await page.getByText('Remove this card?').waitFor();
  await button(page, 'Delete').click();
  await card.waitFor({ state: 'detached' });
  await tap(page, 'Close', button(page, /^Passkey Set up/));
});
