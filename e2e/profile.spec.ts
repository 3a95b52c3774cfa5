import type { Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { getText, getValue, isObject } from '@/core/util/objects';
import { masterId } from '../tools/backend/world/cardMasters';
import { personId } from '../tools/backend/world/people';
import { checkAccessibility } from './support/accessibility';
import { cardsOf } from './support/cards';
import { type Journey, journey, PHONE } from './support/journey';
import { openAccount } from './support/leave';
import { hasHeardAll } from './support/news';
import { takePhoto } from './support/pixels';
import { chooseBirth, hasCard, isUpToDate, isWelcomed, openTab } from './support/screens';
import { signIn } from './support/signIn';
import { button, tap } from './support/taps';

const BRAND = masterId('umaroku');
const NEW_NUMBER = '6591112222';

const answersOn = (here: Journey): object => {
  const [card] = cardsOf(here, 'mira', BRAND);
  return isObject(card?.formData) ? card.formData : {};
};
const onServer = ({ backend }: Journey) => backend.records.find('person', personId('mira'))?.row;

async function choosePicture(page: Page): Promise<void> {
  const photo = await takePhoto(page, 'upright');
  await button(page, 'Edit profile picture').click();
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Choose a photo').click();
  await (await chooser).setFiles({ name: 'me.jpg', mimeType: 'image/jpeg', buffer: photo });
  await tap(page, 'Done', button(page, 'Edit profile picture'));
}

/** What the phone itself has on the card. */
async function readCard(page: Page): Promise<string[]> {
  await openTab(page, 'Wallet');
  await tap(page, /^Umaroku/, button(page, 'Edit'));
  const field = page.getByRole('textbox', { name: 'Given name' });
  await tap(page, 'Edit', field);
  const found = [await field.inputValue(), await page.getByRole('textbox', { name: /^Mobile/ }).inputValue()];
  await tap(page, 'Back', button(page, 'Edit'));
  await tap(page, 'Back', page.getByRole('heading', { name: 'Wallet' }));
  return found;
}

journey('has cards, phone and server follow the profile, offline and online', async (here) => {
  const { page } = here;
  await Promise.all([isUpToDate(page), signIn(here, 'mira')]);
  await openTab(page, 'Profile');
  await page.context().setOffline(true);
  await tap(page, 'Edit', button(page, 'Save'));
  await tap(page, /^Name/, page.getByRole('textbox', { name: 'Given name' }));
  await page.getByRole('textbox', { name: 'Given name' }).fill('Myra');
  await checkAccessibility(page);
  await tap(page, 'Save', button(page, /^Name, Myra Tan/));
  await chooseBirth(page);
  await checkAccessibility(page, ['label-content-name-mismatch']);
  await choosePicture(page);
  await checkAccessibility(page);
  await tap(page, 'Save', page.getByRole('heading', { name: 'Myra Tan' }));
  await page.getByText(/cards? now ha/).waitFor();
  expect(await page.getByAltText('Profile picture').first().getAttribute('src')).toMatch(/^blob:/);
  expect(await readCard(page)).toEqual(['Myra', expect.stringContaining('8123')]);
  expect(getText(onServer(here), 'givenName')).toBe('Mira');

  await page.context().setOffline(false);
  await until(() => getText(onServer(here), 'image.original')?.includes('/uploads/'));
  await until(() => getText(answersOn(here), 'givenName') === 'Myra');
  await until(() => getText(onServer(here), 'fullName') === 'Myra Tan');
  const year = getValue(onServer(here), 'dateList.0.year');
  expect(year).not.toBe(1994);
  expect(answersOn(here)).toMatchObject({ birth: { year, month: 5, day: 17 } });

  await openTab(page, 'Profile');
  await tap(page, 'Edit', button(page, 'Save'));
  const number = page.getByRole('textbox', { name: 'New number' });
  await tap(page, /^Mobile number/, number);
  await number.fill('91112222');
  await checkAccessibility(page);
  await tap(page, 'Send code', page.getByLabel('Verification code'));
  await page.getByLabel('Verification code').fill(here.backend.codes.latestFor(NEW_NUMBER) ?? '');
  await page.getByText('Your new number is ready').waitFor();
  await button(page, /^Mobile number, \+65 9111 2222/).waitFor();
  // Nothing is lost: the number has changed already.
  await tap(page, 'Close', button(page, /^Account/));
  await until(() => getText(answersOn(here), 'mobile') === NEW_NUMBER);
  expect(onServer(here)).toMatchObject({ phoneList: [{ fullNumber: NEW_NUMBER }] });
  expect(await readCard(page)).toEqual(['Myra', expect.stringContaining('9111')]);
});

journey('leaves all of the profile in its place when it is opened for changes, and back', async (here) => {
  const { page } = here;
  hasHeardAll(here, 'kenji');
  await signIn(here, 'kenji');
  await openTab(page, 'Profile');
  const labels = ['Name', 'Gender', 'Date of birth', 'Mobile number', 'Email', 'Addresses', 'Home'];
  const values = ['Kenji Arai', 'Male', '3 Nov 1987', '+81 90 1234 5678', '3-8 Minato-dori'];
  const email = page.getByText('kenji@mail.example').or(page.getByRole('textbox', { name: 'Email' }));
  const texts = [
    page.getByRole('heading', { name: 'Profile', exact: true }),
    ...labels.map((label) => page.getByText(new RegExp(`^${label}\\*?$`)).last()),
    ...values.map((value) => page.getByText(value, { exact: true }).last()),
    email,
  ];
  const findPlaces = () => Promise.all(texts.map((text) => text.boundingBox()));
  const stayed = (before: Awaited<ReturnType<typeof findPlaces>>) => async () => {
    const places = await findPlaces();
    return places.every((now, at) => {
      const then = before[at];
      return now && then && Math.hypot(now.x - then.x, now.y - then.y) < 0.5;
    });
  };
  for (const viewport of [PHONE.viewport, { width: 320, height: 568 }]) {
    if (viewport) await page.setViewportSize(viewport);
    // The app lays its screen out anew a moment after the window has changed.
    await page.waitForTimeout(500);
    const before = await findPlaces();
    await tap(page, 'Edit', button(page, 'Save'));
    await until(stayed(before));
    await tap(page, 'Close', button(page, 'Edit'));
    await until(stayed(before));
  }

  // An address that is longer than its field ends with it.
  await page.setViewportSize({ width: 220, height: 568 });
  await tap(page, 'Edit', button(page, 'Save'));
  await until(async () => {
    const { x, width } = (await button(page, /^Home, 3-8/).boundingBox()) ?? { x: 0, width: Number.NaN };
    return x + width < 220;
  });
});

journey('brings what brands in other countries have to tell, and takes it away again', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  const opening = page.getByRole('button', { name: /^The counter on the sixth street/ });
  const walks = page.getByRole('button', { name: /^Five walks for a wet weekend/ });
  const look = async () => {
    await openTab(page, 'Discover');
    await page.getByRole('radio', { name: 'New This Week' }).click();
    await walks.waitFor();
  };
  await look();
  expect(await opening.count()).toBe(0);

  await openTab(page, 'Profile');
  await tap(page, /^Countries in Discover/, button(page, 'Add country'));
  await checkAccessibility(page);
  const search = page.getByPlaceholder('Search countries');
  await tap(page, 'Add country', search);
  await search.fill('jap');
  await checkAccessibility(page);
  await page.getByRole('button', { name: 'Japan' }).click();
  await page.getByText('Where you are').waitFor();
  await tap(page, 'Close', button(page, /^Account/));
  await look();
  await opening.waitFor();

  await openTab(page, 'Profile');
  await tap(page, /^Countries in Discover/, button(page, 'Add country'));
  await button(page, 'Delete, Japan').press('Enter');
  await button(page, 'Delete, Japan').waitFor({ state: 'detached' });
  await tap(page, 'Close', button(page, /^Account/));
  await look();
  await opening.waitFor({ state: 'detached' });
});

journey('lets nobody go over memberships that still count', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await openAccount(page);
  await tap(page, 'Delete account', button(page, 'Request deletion'));
  await page.getByText('Umaroku Regulars').last().waitFor();
  await checkAccessibility(page);
  expect(backend.received('Accounts.delete')).toEqual([]);
});

journey('leaves nothing of an account that is deleted', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'sora');
  await openAccount(page);
  const ask = page.getByRole('dialog').filter({ hasText: 'Are you sure?' });
  await tap(page, 'Delete account', page.getByRole('heading', { name: 'Delete your account?' }));
  await checkAccessibility(page);
  // The answer is lost on its way, and the account is gone all the same.
  backend.faults.add({ call: 'Accounts.delete', fault: { kind: 'drop', when: 'after' } });
  await tap(page, 'Delete account', ask);
  await ask.getByRole('button', { name: 'Delete account' }).click();
  await isWelcomed(page);
  expect(backend.records.find('person', personId('sora'))?.row.deletedAt).toBeTruthy();

  await signIn(here, 'kenji');
  await hasCard(page, 'Strideon');
  await openTab(page, 'Profile');
  await page.getByRole('heading', { name: 'Kenji Arai' }).waitFor();
});
