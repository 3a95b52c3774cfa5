/** Arrivals that many journeys have in common; each looks at the screen as people see it. */
import type { Page } from 'playwright-core';
import { checkAccessibility } from './accessibility';

/** The first screen before sign-in. */
export async function isWelcomed(page: Page): Promise<void> {
  await page.getByRole('heading', { name: /^All your loyalty cards/ }).waitFor();
  await checkAccessibility(page);
}

export async function hasCard(page: Page, name: string): Promise<void> {
  // Brands can have several cards, and each says more than its brand.
  await page
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .first()
    .waitFor();
  await checkAccessibility(page);
}

export async function openTab(page: Page, name: string): Promise<void> {
  await page.getByRole('tab', { name }).click();
  await page.getByRole('tab', { name, selected: true }).waitFor();
  await checkAccessibility(page);
}

/** By keys: a field's label lies over it while it is empty, and a wheel that is turned by hand takes a while to rest. */
export async function chooseBirth(page: Page): Promise<void> {
  await page.getByRole('button', { name: /^Date of birth/ }).press('Enter');
  await page.getByRole('slider', { name: 'Year' }).press('ArrowDown');
  const confirm = page.getByRole('button', { name: 'Confirm' });
  await confirm.click();
  await confirm.waitFor({ state: 'hidden' });
}

/** Stores are asked for last, when everything else is up to date. Call it before the sign-in. */
export const isUpToDate = (page: Page) => page.waitForRequest(/\/sync\/placelist$/);
