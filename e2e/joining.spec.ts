import { mobileOf } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { chooseBirth, hasCard } from './support/screens';
import { enterCode, enterNumber } from './support/signIn';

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
  expect(await page.getByLabel(/^Given name/).inputValue()).toBe('Wing');
  await page.getByLabel(/^Family name/).fill('Lau');
  await page.getByLabel(/^Email/).fill('wing@mail.example');
  await chooseBirth(page);
  // The browser's own way back leaves the page of the terms, and nothing else.
  const terms = page.locator('iframe');
  await page.getByRole('link', { name: 'Terms and Conditions' }).click();
  await terms.waitFor();
  await page.goBack();
  await terms.waitFor({ state: 'detached' });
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
