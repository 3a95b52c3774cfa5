/** Signs somebody of the backend's world in, as people do it: with their number and the code that it gets. */
import { mobileOf, type PersonKey } from '../../tools/backend/world/people';
import type { Journey } from './journey';

export async function enterNumber({ page }: Journey, mobile: string): Promise<void> {
  const field = page.getByRole('textbox', { name: 'Mobile number' });
  await field.fill(`+${mobile.replace(/\D/g, '')}`);
  await field.press('Enter');
  await page.getByLabel('Verification code').waitFor();
}

export const enterCode = ({ page, backend }: Journey, mobile: string): Promise<void> =>
  page.getByLabel('Verification code').fill(backend.codes.latestFor(mobile) ?? '');

export async function signIn(here: Journey, person: PersonKey): Promise<void> {
  const mobile = mobileOf(person);
  await enterNumber(here, mobile);
  await enterCode(here, mobile);
  await here.page.getByRole('heading', { name: 'Wallet' }).waitFor();
}
