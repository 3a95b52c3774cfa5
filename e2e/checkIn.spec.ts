import { getField } from '@/core/util/objects';
import { codes } from '../tools/backend/world/codes';
import { checkAccessibility } from './support/accessibility';
import { journey } from './support/journey';
import { hold } from './support/scan';
import { signIn } from './support/signIn';
import { button } from './support/taps';

journey('gives guests and staff what is theirs at a place, until they leave', async (here) => {
  const { page, backend } = here;
  const card = () => button(page, /^Strideon/).click();
  const isThere = (name: string) => button(page, name).waitFor();
  await signIn(here, 'kenji');
  await card();
  await isThere('Quiet hours');
  const hasSeenTag = () => page.evaluate((text) => orvikDevice?.presentTag(text), codes().gym.value);
  const sheet = page.getByText('Hold your phone to the sign at the entrance.');
  await button(page, 'Check in').click();
  await sheet.waitFor();
  await page.keyboard.press('Escape');
  await sheet.waitFor({ state: 'detached' });
  expect(await hasSeenTag()).toBe(false);
  await button(page, 'Check in').click();
  await sheet.waitFor();
  expect(await hasSeenTag()).toBe(true);
  await isThere('A fresh towel');
  await isThere("You're at Strideon Joo Chiat");
  await button(page, 'Begin shift').dblclick();
  await isThere('Lockers');
  await checkAccessibility(page);

  // Nothing of it is lost with the process.
  await page.evaluate(() => orvikDevice?.closeApp());
  await page.reload();
  await card();
  await isThere('A fresh towel');
  await isThere('Lockers');

  const gym = backend.records.all('place').find(({ row }) => row.name === 'Strideon Joo Chiat');
  const [longitude = 0, latitude = 0] = getField(gym, 'row.geo.coordinates', 'list')?.map(Number) ?? [];
  const standAt = (position: { latitude: number; longitude: number }) =>
    page.evaluate((given) => {
      // Half a minute later the app would ask anew.
      localStorage.removeItem('orvik/orvik-cache-storage/location-position');
      orvikDevice?.setPermission('locationWhenInUse', 'granted');
      orvikDevice?.setPosition(given);
      orvikDevice?.sendToBackground();
      orvikDevice?.bringToForeground();
    }, position);
  await standAt({ latitude, longitude });
  await page.waitForFunction(() => JSON.stringify(localStorage).includes('wasSeenNear'));
  await standAt({ latitude: latitude + 0.0045, longitude });
  await isThere('Quiet hours');
  await button(page, 'On shift').click();
  await page.getByText('Check out of Strideon Tanjong Pagar?').waitFor();
  await button(page, 'Check out').click();
  await button(page, 'Lockers').waitFor({ state: 'detached' });

  // Whoever scans another brand's code there means that brand's card.
  await hold(here, codes().table);
  await button(page, 'Scan').click();
  await page.frameLocator('iframe[title="Lunch"]').getByText('Shoyu ramen').waitFor();
  await page.keyboard.press('Escape');
  await isThere("You're at Umaroku Tiong Bahru");
});
