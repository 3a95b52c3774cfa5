import { until } from '@/core/testing/until';
import { personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { ALLOWED, journey } from './support/journey';
import { signIn } from './support/signIn';
import { button } from './support/taps';

/** In Tiong Bahru, where the invented brands have a branch each. */
const HERE = {
  geolocation: { latitude: 1.2853, longitude: 103.8321 },
  permissions: ['geolocation', ...ALLOWED],
  timezoneId: 'Asia/Singapore',
};

journey(
  'finds the stores of a card, and keeps a place of somebody’s own through a dead spot',
  async (here) => {
    const { page, backend } = here;
    const ownPlaces = () => backend.records.live('place', personId('mira')).filter(({ custom }) => custom);
    await signIn(here, 'mira');
    await button(page, /^Umaroku/).click();
    await button(page, /^You're at Umaroku/).click();
    await page.getByRole('switch', { name: 'Show only what is open' }).click();
    await checkAccessibility(page);
    await page.getByRole('switch', { name: 'Show only what is open' }).click();
    await button(page, 'Search').click();
    await page.getByPlaceholder('Name or address').fill('night');
    await button(page, /^Umaroku Night Market/).click();
    await page.getByText('6pm - 2am (next day)').waitFor();
    await checkAccessibility(page);
    await page.keyboard.press('Escape');
    await page.getByPlaceholder('Name or address').fill('holland');
    await button(page, /^Umaroku Holland/).click();
    await button(page, /^Directions, \d+ min/).click();
    await until(() => page.evaluate(() => orvikDevice?.openedLinks.some((link) => link.includes('navigate')) ?? false));
    await page.keyboard.press('Escape');
    await button(page, 'Cancel').click();

    await button(page, /^Add /).click();
    const name = page.getByRole('textbox', { name: /^Name of/ });
    await name.fill('Noodle corner');
    await checkAccessibility(page);
    await page.context().setOffline(true);
    await button(page, 'Save').click();
    await button(page, /^Noodle corner/).click();
    await page.context().setOffline(false);
    await until(() => ownPlaces().some((place) => place.name === 'Noodle corner'));

    await button(page, 'Edit').click();
    await name.fill('Noodle bar');
    await button(page, 'Save').click();
    await until(() => ownPlaces().some((place) => place.name === 'Noodle bar'));
    await button(page, 'Edit').click();
    await button(page, 'Delete').click();
    await page.getByText('Delete this entry?').waitFor();
    await button(page, 'Delete').click();
    await until(() => ownPlaces().every((place) => place.name !== 'Noodle bar'));
    await button(page, /^Noodle bar/).waitFor({ state: 'detached' });
    await page.keyboard.press('Escape');
    await button(page, /^You're at Umaroku/).waitFor();
  },
  HERE,
);

journey(
  'keeps the place where somebody opens a card of their own, and opens it there from then on',
  async (here) => {
    const { page, backend } = here;
    await signIn(here, 'mira');
    await button(page, /City Library/)
      .first()
      .click();
    await page.getByText('Show this card first here?').waitFor();
    await checkAccessibility(page);
    await button(page, 'Yes').click();
    await button(page, /^You're at /).waitFor();
    await until(() => backend.records.live('place', personId('mira')).some(({ type }) => type === 'custom'));
  },
  // At sea, where nothing is around.
  { ...HERE, geolocation: { latitude: 1.2, longitude: 103.9 } },
);

journey(
  'changes the hours of the place where somebody is checked in',
  async (here) => {
    const { page } = here;
    await signIn(here, 'priya');
    await button(page, /^Driftline/).click();
    await button(page, 'Check in').click();
    await button(page, 'Check out').waitFor();
    await button(page, 'Opening hours').click();
    await button(page, 'Done').waitFor();
    await checkAccessibility(page);
    await button(page, /^Mon/).click();
    await checkAccessibility(page);
    await page.getByRole('checkbox', { name: 'Fri' }).click();
    expect(await button(page, 'Done').isDisabled()).toBe(true);
    await button(page, 'Save').click();
    await button(page, 'Done').click();
    await page.getByText('The front desk has the new hours.').waitFor();
  },
  HERE,
);

journey(
  'shows the stores of the country where somebody has landed on a map that was open before the phone told where it is',
  async (here) => {
    const { page } = here;
    /** A pin is called as its place, a row says more. */
    const pin = (name: string) => page.getByRole('button', { name, exact: true });
    await signIn(here, 'mira');
    await button(page, /^Umaroku/).click();
    await button(page, /places/i)
      .first()
      .click();
    await pin('Umaroku Bugis').waitFor();
    await page.context().grantPermissions(['geolocation', ...ALLOWED]);
    await page.evaluate(() => {
      orvikDevice?.sendToBackground();
      orvikDevice?.bringToForeground();
    });
    await pin('Umaroku Sheung Wan').waitFor();
    await page.getByText('Within 10 minutes').waitFor();
    await button(page, /^Umaroku Sheung Wan\b.+/).click();
    await button(page, /^Directions, \d+ min/).waitFor();
  },
  { ...HERE, geolocation: { latitude: 22.2773, longitude: 114.1728 }, permissions: [...ALLOWED] },
);
