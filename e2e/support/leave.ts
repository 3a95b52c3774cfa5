/** The way out, as people take it: their own page, the account, and a yes. */
import type { Page } from 'playwright-core';
import { checkAccessibility } from './accessibility';
import { openTab } from './screens';
import { button, tap } from './taps';

export async function openAccount(page: Page): Promise<void> {
  await openTab(page, 'Profile');
  await tap(page, /^Account/, page.getByRole('heading', { name: 'Account', exact: true }));
  await checkAccessibility(page);
}

/** Up to the question. The first time the app suggests a passkey instead. */
export async function askToLeave(page: Page): Promise<void> {
  await openAccount(page);
  const question = page.getByText('Sign out?');
  const invitation = page.getByText('Come back without codes');
  await tap(page, 'Sign out', question.or(invitation).first());
  if (await invitation.isVisible()) await page.keyboard.press('Escape');
  await question.waitFor();
}

export async function signOut(page: Page): Promise<void> {
  await askToLeave(page);
  await button(page, 'Sign out').click();
}
