import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { signIn } from './support/signIn';
import { button } from './support/taps';

journey('shows developers which change has not reached the server, and all else that the phone keeps', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await button(page, /City Library/).waitFor();
  backend.faults.add({ call: 'Sync.sync.card', fault: { kind: 'drop', when: 'before' } });
  await button(page, /City Library/).click();
  await button(page, 'Edit').click();
  await page.getByLabel('Note').fill('Lost on its way');
  await button(page, 'Save').click();
  await button(page, 'Edit').waitFor();
  await page.goBack();

  const longPress = { delay: 900 };
  await page.getByRole('heading', { name: 'Wallet' }).click(longPress);
  await button(page, /^Card 1 unsent/).click();
  await page.getByRole('checkbox', { name: 'unsent 1' }).click();
  await button(page, /City Library/).click();
  await page.getByText('Lost on its way').waitFor();
  await page.getByText('"formData"').first().waitFor();

  const dashboard = page.getByTestId('debug-dashboard');
  for (const tab of await dashboard.getByRole('tab').all()) {
    await tab.click();
    await checkAccessibility(page);
  }

  await dashboard.getByRole('tab', { name: 'Widgets' }).click();
  await button(page, /^City Library/).click();
  await button(page, 'Build the widgets').click();
  await page.getByText(/of 50 ms$/).waitFor();
  await checkAccessibility(page);

  await dashboard.getByRole('tab', { name: 'Commands' }).click();
  await dashboard.getByLabel(/^Search/).fill('system time');
  await button(page, /^system\.time /).click();
  await button(page, 'Run').click();
  await button(page, /Done$/).waitFor();
  await checkAccessibility(page);

  await dashboard.getByRole('tab', { name: 'Services' }).click();
  await dashboard.getByLabel(/^Search/).fill('getUnreads');
  await button(page, /^messageService\.getUnreads /).click();
  await button(page, 'Call').click();
  await button(page, /Done$/).waitFor();
  await checkAccessibility(page);

  await dashboard.getByRole('tab', { name: 'Context' }).click();
  await button(page, /^Permissions/).click();
  await button(page, 'Explain one').click();
  await button(page, 'camera').click();
  await page.getByRole('heading', { name: 'Camera Required' }).waitFor();
  await checkAccessibility(page);
});
