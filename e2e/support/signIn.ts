/** Signs somebody of the backend's world in, by the same calls and events as onboarding. */
import { mobileOf, type PersonKey } from '../../tools/backend/world/people';
import type { Journey } from './journey';

export async function signIn({ page, backend }: Journey, person: PersonKey): Promise<void> {
  const mobile = mobileOf(person);
  await page.getByLabel('Mobile number').fill(mobile);
  await page.getByLabel('Mobile number').press('Enter');
  const field = page.getByLabel('One-time code');
  await field.waitFor();
  await field.fill(backend.codes.latestFor(mobile) ?? '');
  await field.press('Enter');
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
}
