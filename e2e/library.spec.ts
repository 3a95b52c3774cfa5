import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { hasCard } from './support/screens';
import { signIn } from './support/signIn';

journey('finds a card in the library, joins by its form and has it in the wallet', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'sora');
  await page.getByRole('button', { name: 'Add card' }).first().click();
  await page.getByRole('button', { name: /^Fashion/ }).waitFor();
  await checkAccessibility(page);

  await page.getByPlaceholder('Search brands and cards').fill('quillfin');
  const found = page.getByRole('button', { name: /Quillfin Tide Table/ });
  await found.waitFor();
  await checkAccessibility(page);
  await found.click();

  await page.getByRole('checkbox', { name: /^I agree/ }).click();
  await page.getByRole('button', { name: 'Join as member' }).click();
  await page.getByRole('button', { name: /^Card number/ }).waitFor();
  // Whoever doesn't see the card fly hears of it.
  const word = page.getByRole('status').filter({ hasText: /^Quillfin.* is in your wallet\.$/ });
  await word.waitFor({ state: 'attached' });
  expect(backend.received('Cards.register')).toHaveLength(1);

  await page.getByRole('button', { name: 'Back' }).last().click();
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  await hasCard(page, 'Quillfin');
});
