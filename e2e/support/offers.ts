import type { Page } from 'playwright-core';
import { personId } from '../../tools/backend/world/people';
import { checkAccessibility } from './accessibility';
import type { Journey } from './journey';
import { hasHeardAll } from './news';
import { signIn } from './signIn';
import { button, tap } from './taps';

export const heading = (page: Page, name: string) => page.getByRole('heading', { name }).last();

/** The widget of a card that lists them. */
export async function openList(here: Journey, card: string, widget: RegExp, title: string): Promise<void> {
  const { page } = here;
  hasHeardAll(here, 'lina');
  await signIn(here, 'lina');
  await tap(page, new RegExp(`^${card}`), button(page, widget));
  await tap(page, widget, heading(page, title));
  await checkAccessibility(page);
}

/** From the list, where they stand with their names. */
export async function choose(page: Page, name: string): Promise<void> {
  await tap(page, 'Show as a list', button(page, 'Show as cards'));
  await checkAccessibility(page);
  await tap(page, new RegExp(`\\b${name.replace('$', '\\$')}`), button(page, 'Show as a list'));
  await heading(page, name).waitFor();
}

export const stored = ({ backend }: Journey, title: string) =>
  backend.records.live('offer', personId('lina')).filter((offer) => offer.title === title);
