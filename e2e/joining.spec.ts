import { mobileOf } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { chooseBirth, hasCard } from './support/screens';
import { enterCode, enterNumber, signIn } from './support/signIn';

journey('invites to a card that an action needs, and goes on with the action once it is there', async (here) => {
  const { page, backend } = here;
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last();
  await signIn(here, 'mira');
  await page.getByRole('button', { name: /^Ostrella/ }).click();

  await button('Tea time').click();
  await button('Join').waitFor();
  await checkAccessibility(page);
  await button('Join').click();
  await button('Join as member').waitFor();
  await checkAccessibility(page);

  await page.context().setOffline(true);
  await button('Join as member').click();
  await page.getByText('Internet connection needed').waitFor();
  await page.context().setOffline(false);
  await page.getByText('Internet connection needed').waitFor({ state: 'detached' });

  await page.getByRole('checkbox', { name: /^I agree/ }).click();
  // The answer gets lost when the work is done: there is one card all the same.
  backend.faults.add({ call: 'Cards.register', times: 1, fault: { kind: 'drop', when: 'after' } });
  await button('Join as member').click();
  await page.getByText('A pot is waiting next door.').waitFor();
  await button('OK').click();
  await button('Back').click();
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  await hasCard(page, 'Kettlewren');
});

journey('greets a newcomer with the card that a brand has sent them', async (here) => {
  const { page, backend } = here;
  const mobile = mobileOf('newcomer');
  await enterNumber(here, mobile);
  await enterCode(here, mobile);
  await page.getByRole('button', { name: 'Join', exact: true }).waitFor();
  await checkAccessibility(page);
  await page.reload();
  await page.getByRole('button', { name: 'Join', exact: true }).click();
  await page.getByLabel(/^Given name/).fill('Wing');
  await page.reload();
  await page.getByLabel(/^Given name/).fill('Wing');
  await page.getByLabel(/^Family name/).fill('Lau');
  await page.getByLabel(/^Email/).fill('wing@mail.example');
  await chooseBirth(page);
  // Whoever hasn't agreed to the terms yet gets to read them.
  const finish = page.getByRole('button', { name: 'Open my wallet' });
  await finish.click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Cancel' }).waitFor({ state: 'hidden' });
  await finish.click();
  await page.getByRole('button', { name: 'Agree', exact: true }).click();
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  await hasCard(page, 'Morrowbean');
  expect(backend.received('Cards.registerIssued')).toHaveLength(1);
});
