import { personId } from '../tools/backend/world/people';
import { journey } from './support/journey';
import { askToLeave, signOut } from './support/leave';
import { hasCard, isWelcomed, openTab } from './support/screens';
import { signIn } from './support/signIn';
import { button } from './support/taps';

journey("shows a person's cards and tabs, and leaves nothing of them to the next one", async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await hasCard(page, 'Ostrella');
  await openTab(page, 'Discover');
  await page.getByRole('button', { name: 'How a broth takes eighteen hours' }).waitFor();
  await openTab(page, 'Profile');
  await page.getByRole('heading', { name: 'Mira Tan' }).waitFor();
  await signOut(page);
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
  await Promise.all([page.waitForRequest(/./), button(page, 'Sign out').click()]);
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
