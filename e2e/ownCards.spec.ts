import { join } from 'node:path';
import { until } from '@/core/testing/until';
import { getField } from '@/core/util/objects';
import { CUSTOM_CARD } from '../tools/backend/world/cardMasters';
import { checkAccessibility } from './support/accessibility';
import { cardsOf } from './support/cards';
import { type Journey, journey } from './support/journey';
import { hasCard } from './support/screens';
import { signIn } from './support/signIn';

const PHOTO = join(__dirname, '../assets/images/favicon.png');

const ownCards = (here: Journey) => cardsOf(here, 'mira', CUSTOM_CARD);

journey('types a card in, finds that it is there already, and updates that one', async (here) => {
  const { page } = here;
  const [known] = ownCards(here);
  await signIn(here, 'mira');
  await page.getByRole('button', { name: 'Add card' }).first().click();
  await page.getByRole('button', { name: 'Add your own card' }).click();
  await page.getByLabel('Card name').fill('City Library');
  // The question closes with Escape, and the keyboard goes on where it was.
  const add = page.getByRole('button', { name: 'Add', exact: true });
  await add.press('Enter');
  await page.getByRole('dialog', { name: 'Save without a number?' }).waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect(await add.evaluate((button) => button === document.activeElement)).toBe(true);
  await page.getByLabel('Card number').fill(String(known?.number));
  await page.getByLabel('Note').fill('Reading room on the second floor');
  await checkAccessibility(page);

  await add.click();
  await page.getByRole('button', { name: 'Save anyway' }).click();
  await page.getByRole('button', { name: 'Update that card' }).click();
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  await hasCard(page, 'Custom card, City Library');
  // Its picture has room for the short name in large letters.
  const name = page.getByText('City Library', { exact: true }).first();
  await until(() => name.evaluate((text) => Number.parseFloat(getComputedStyle(text).fontSize) > 18));
  await until(() => getField(ownCards(here), '0.formData.note', 'text')?.startsWith('Reading room'));
  expect(ownCards(here)).toEqual([expect.objectContaining({ id: known?.id, barcode: known?.barcode })]);
});

journey('gives a card a photo while the network fails, and loses neither', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  await page
    .getByRole('button', { name: /City Library/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'Edit' }).click();
  await page.getByRole('button', { name: 'Use your own photo' }).click();
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: 'Choose a photo' }).click(),
  ]);
  await chooser.setFiles(PHOTO);
  await page.getByRole('button', { name: 'Done' }).click();
  await page.getByText('Your photo', { exact: true }).last().waitFor();
  await page.getByLabel('Note').fill('With my picture');
  await checkAccessibility(page);

  await page.context().setOffline(true);
  backend.faults.add({ call: 'Images.customCardUpload', times: 2, fault: { kind: 'status', status: 503 } });
  await page.getByRole('button', { name: 'Save' }).click();
  await page.getByRole('button', { name: 'Edit' }).waitFor();
  await page.context().setOffline(false);
  await until(() => getField(ownCards(here), '0.image.front', 'text')?.startsWith('http'));
  expect(ownCards(here)).toMatchObject([{ useCustomImage: true, formData: { note: 'With my picture' } }]);
  expect(backend.received('Images.customCardUpload').length).toBeGreaterThan(2);
});
