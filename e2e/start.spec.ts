import { journey } from './support/journey';

journey('opens on its first screen', async ({ page }) => {
  await page.getByRole('heading', { name: 'Orvik' }).waitFor();
});
