import type { Page } from 'playwright-core';
import type { PersonKey } from '../../tools/backend/world/people';
import { type Journey, PHONE } from './journey';
import { signIn } from './signIn';

/** Somebody else's phone, beside the first. */
export async function phoneOf({ page }: Journey): Promise<Page> {
  const browser = page.context().browser();
  if (!browser) throw new Error('No browser');
  const phone = await (await browser.newContext(PHONE)).newPage();
  await phone.goto(new URL(page.url()).origin);
  return phone;
}

export async function friendOf(here: Journey, person: PersonKey): Promise<Page> {
  const friend = await phoneOf(here);
  await signIn({ page: friend, backend: here.backend }, person);
  return friend;
}
