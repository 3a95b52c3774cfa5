/** What the app puts before people by itself: once, one after the other, and never in their way. */
import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { partOf } from '../tools/backend/records';
import { obeyTill } from '../tools/backend/till';
import { cardId, personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { type Journey, journey } from './support/journey';
import { hasHeardAll, lookAway } from './support/news';
import { isUpToDate } from './support/screens';
import { signIn } from './support/signIn';
import { button } from './support/taps';

const dialog = (page: Page) => page.getByRole('dialog');
const isFree = (page: Page) => dialog(page).waitFor({ state: 'detached' });

/** Whatever there is to come has had its time. */
async function staysQuiet(page: Page): Promise<void> {
  await page.waitForTimeout(2500);
  expect(await dialog(page).count()).toBe(0);
}

const unheard = ({ backend }: Journey) =>
  backend.records.live('offer', personId('lina')).filter((offer) => !partOf(offer, 'when').notified);

journey('tells of stamps, an offer and tickets once, one after the other, and leads to them', async (here) => {
  const { page } = here;
  await signIn(here, 'lina');
  await page.getByRole('heading', { name: 'You got a new stamp' }).waitFor();
  await checkAccessibility(page);
  await button(page, 'View').click();
  await page.getByRole('img', { name: '7 of 8 stamps' }).last().waitFor();
  await staysQuiet(page);

  // Nothing comes over the code of the card.
  await button(page, 'Back').click();
  await page.getByRole('img', { name: 'Card code' }).waitFor();
  await staysQuiet(page);

  await page.keyboard.press('Escape');
  await dialog(page).getByText('Iced coffee').first().waitFor();
  await checkAccessibility(page);
  await button(page, 'Later').click();
  await dialog(page).getByText('Midnight in Paper Town').first().waitFor();
  await checkAccessibility(page);
  // She has heard of a ticket when she has looked at it.
  while (unheard(here).length > 0) {
    await dialog(page).getByRole('slider').press('ArrowRight');
    await page.waitForTimeout(1000);
  }
  await page.keyboard.press('Escape');
  await isFree(page);

  const upToDate = isUpToDate(page);
  await page.reload();
  await upToDate;
  await staysQuiet(page);

  // Whoever writes is left alone until they have finished.
  await button(page, 'Add card').click();
  const search = page.getByRole('searchbox').or(page.getByRole('textbox')).last();
  await search.fill('tea');
  obeyTill({ till: 'stamp', person: 'lina', name: 'Autumn roasts', count: 2 }, here.backend);
  await lookAway(page);
  await staysQuiet(page);
  await search.blur();
  await page.getByRole('heading', { name: 'You got 2 new stamps' }).waitFor();
});

journey('lets a card that a friend shares wait in the wallet', async (here) => {
  const { page, backend } = here;
  const id = cardId('noor', 'umaroku');
  for (const { id: action } of backend.records.live('action', personId('noor')))
    backend.records.remove('action', action);
  hasHeardAll(here, 'noor');
  backend.records.put(
    { id, _model: 'card', state: 'active', when: { issued: new Date().toISOString() } },
    personId('noor'),
  );
  await signIn(here, 'noor');
  await page.getByText('Kenji Arai shared a card with you').waitFor();
  await checkAccessibility(page);
  await button(page, 'Later').click();
  await isFree(page);
  await button(page, /^Umaroku/).waitFor();
  await until(() => {
    const card = backend.records.live('card', personId('noor')).find((held) => held.id === id);
    return card !== undefined && Boolean(partOf(card, 'when').notified);
  });
  await staysQuiet(page);
});

journey('asks for notifications once, and takes no for an answer', async (here) => {
  const { page } = here;
  await page.evaluate(() => orvikDevice?.setPermission('notifications', 'denied'));
  hasHeardAll(here, 'kenji');
  await signIn(here, 'kenji');
  // Before they have opened a card people can't know what would come.
  await staysQuiet(page);
  await button(page, /^Umaroku/).click();
  await page.getByRole('img', { name: 'Card code' }).waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('heading', { name: 'Never miss what your cards bring' }).waitFor();
  await checkAccessibility(page);
  await page.keyboard.press('Escape');
  await isFree(page);
  await lookAway(page);
  await staysQuiet(page);
});
