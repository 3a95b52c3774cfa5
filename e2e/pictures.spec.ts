import type { Locator, Page } from 'playwright-core';
import { until } from '@/core/testing/until';
import { getField } from '@/core/util/objects';
import { printCode } from '@/scanning/testing/paper';
import { CUSTOM_CARD } from '../tools/backend/world/cardMasters';
import { checkAccessibility } from './support/accessibility';
import { cardsOf } from './support/cards';
import { moveFingers } from './support/fingers';
import { type Journey, journey, PHONE } from './support/journey';
import { signOut } from './support/leave';
import { type Colour, colourAt, coloursOf, coloursOnScreen, type Held, type Place, takePhoto } from './support/pixels';
import { isWelcomed } from './support/screens';
import { signIn } from './support/signIn';
import { button } from './support/taps';

const SCREEN = PHONE.viewport ?? { width: 1, height: 1 };
/** Of the frame; none lies on a line of its grid. */
const PLACES: readonly Place[] = [0.08, 0.27, 0.6, 0.92].flatMap((across) =>
  [0.12, 0.4, 0.61, 0.9].map((down) => [across, down] as const),
);
/** Outside it calms down after the last touch. */
const CALM_MS = 1500;

async function openForm({ page }: Journey): Promise<void> {
  await button(page, /City Library/).click();
  await button(page, 'Edit').click();
  await button(page, 'Use your own photo').waitFor();
}

/** Its buttons wait for the picture. */
const isInEditor = (page: Page): Promise<void> =>
  page.getByRole('button', { name: 'Turn', exact: true, disabled: false }).waitFor();

async function choose(page: Page, photo: Buffer): Promise<void> {
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Choose a photo').click();
  await (await chooser).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer: photo });
  await isInEditor(page);
}

async function boxOf(shown: Locator) {
  const box = await shown.boundingBox();
  if (!box) throw new Error(`Not on the screen: ${shown}`);
  return box;
}

async function onScreen(frame: Locator, [across, down]: Place): Promise<Place> {
  const { x, y, width, height } = await boxOf(frame);
  return [(x + width * across) / SCREEN.width, (y + height * down) / SCREEN.height];
}

async function seenInFrame(page: Page): Promise<Colour[]> {
  await page.waitForTimeout(CALM_MS);
  const frame = page.getByTestId('crop-frame');
  return coloursOnScreen(page, await Promise.all(PLACES.map((place) => onScreen(frame, place))));
}

function expectAlike(found: readonly Colour[], expected: readonly Colour[]): void {
  const apart = found.map((colour, index) =>
    Math.max(...colour.map((value, part) => Math.abs(value - (expected[index]?.[part] ?? Number.NaN)))),
  );
  expect(Math.max(...apart)).toBeLessThan(16);
}

/** In the editor, as its frame shows it; quarters of a circle. */
const turnOf = (page: Page): Promise<number> =>
  page.evaluate(() => {
    const placed = document.querySelector('[data-testid="crop-frame"]')?.previousElementSibling?.firstElementChild;
    const { a, b } = new DOMMatrix(getComputedStyle(placed ?? document.body).transform);
    return Math.atan2(b, a) / (Math.PI / 2);
  });

const EDITS: Readonly<Record<Held, (page: Page) => Promise<void>>> = {
  upright: (page) => moveFingers(page, [150, 300, 90, 200], [240, 460, 330, 500]),
  sideways: async (page) => {
    const { x, y } = await boxOf(button(page, 'Turn'));
    await moveFingers(page, [x + 20, y + 20, x + 20, y + 20]);
    // It still turns.
    await moveFingers(page, [190, 400, 215, 330]);
    await page.waitForTimeout(CALM_MS);
    expect(await turnOf(page)).toBeCloseTo(1);
  },
  mirrored: async (page) => {
    await button(page, 'Change the shape').click();
    const frame = page.getByTestId('crop-frame');
    const { x, y, width, height } = await boxOf(frame);
    const [right, bottom] = [x + width, y + height];
    await moveFingers(page, [x, y, x + 70, y + 40], [right, bottom, right - 40, bottom - 20]);
    await page.waitForTimeout(CALM_MS);
    const pulled = await boxOf(frame);
    expect(pulled.width / pulled.height).toBeCloseTo((width - 110) / (height - 60), 1);
  },
};

journey('saves what is in the frame, however a photo was taken and whatever was done to it', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await openForm(here);
  await button(page, 'Use your own photo').click();
  const findShown = () =>
    page.locator('img[src^="blob:"]').evaluateAll((pictures) => pictures.at(-1)?.getAttribute('src') ?? '');
  for (const held of ['upright', 'sideways', 'mirrored'] as const) {
    const former = await findShown();
    await choose(page, await takePhoto(page, held));
    // The frame is wider than the photo: it leaves out a part above and below.
    const share = 4 / 3 / 1.6;
    const scene = PLACES.map(([across, down]) => colourAt([across, 0.5 + (down - 0.5) * share]));
    expectAlike(await seenInFrame(page), scene);
    if (held === 'upright') await checkAccessibility(page);

    await EDITS[held](page);
    const seen = await seenInFrame(page);
    await button(page, 'Done').click();
    await page.getByTestId('crop-frame').waitFor({ state: 'detached' });
    // The one before stays until this one is loaded.
    await until(async () => !['', former].includes(await findShown()));
    expectAlike(await coloursOf(page, await findShown(), PLACES), seen);
    await button(page, /photo/i).click();
  }
});

journey('keeps a photo in its place from the camera to the card and back to the editor', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  const photo = await takePhoto(page, 'upright');
  await page.evaluate(
    (scene) => {
      orvikDevice?.setPermission('camera', 'granted');
      orvikDevice?.pointCameraAt(scene);
    },
    `data:image/jpeg;base64,${photo.toString('base64')}`,
  );
  await openForm(here);

  // The way back leaves camera and editor, and the button works again.
  for (const goesOn of [false, true]) {
    await button(page, 'Use your own photo').click();
    await button(page, 'Take a photo').click();
    await button(page, 'Take photo').waitFor();
    if (goesOn) {
      await button(page, 'Take photo').click();
      await isInEditor(page);
    }
    await page.keyboard.press('Escape');
    await button(page, 'Close').waitFor({ state: 'detached' });
  }

  await button(page, 'Use your own photo').click();
  await button(page, 'Take a photo').click();
  await button(page, 'Take photo').waitFor();
  await checkAccessibility(page);
  const middle: Place = [0.5, 0.4];
  const before = await coloursOnScreen(page, [middle, [0.3, 0.4], [0.7, 0.5]]);
  await button(page, 'Take photo').click();
  await isInEditor(page);
  await page.waitForTimeout(CALM_MS);
  expectAlike(await coloursOnScreen(page, [middle, [0.3, 0.4], [0.7, 0.5]]), before);
  await button(page, 'Turn').click();
  const seen = await seenInFrame(page);
  await button(page, 'Done').click();
  await page.getByText('Your photo', { exact: true }).last().waitFor();

  // Ended before the photo has gone up: it is still there at the next start, and goes up then.
  await page.context().setOffline(true);
  await button(page, 'Save').click();
  await button(page, 'Edit').waitFor();
  await page.context().setOffline(false);
  await page.reload();
  const own = () => cardsOf({ page, backend }, 'mira', CUSTOM_CARD);
  await until(() => getField(own(), '0.image.front', 'text')?.startsWith('http'));

  // The link to it has run out; the editor gets a new one and finds the cut again.
  await button(page, /City Library/).click();
  await button(page, 'Edit').click();
  const path = `File/photos/${getField(own(), '0.image.id', 'text')}/original`;
  backend.faults.add({ call: path, times: 1, fault: { kind: 'status', status: 403 } });
  await button(page, 'Use your own photo').click();
  await button(page, 'Adjust photo').click();
  await isInEditor(page);
  expectAlike(await seenInFrame(page), seen);
  expect(backend.received('Images.customCardDownload')).toHaveLength(1);
});

journey('takes a photo for a code that asks for one', async (here) => {
  const { page, backend } = here;
  await signIn(here, 'mira');
  const photo = `data:image/jpeg;base64,${(await takePhoto(page, 'upright')).toString('base64')}`;
  const actions = [
    { object: 'media', action: 'takephoto', data: { maxWidth: 400 }, key: 'photo' },
    { object: 'interact', action: 'dialog', data: { title: 'Your photo', message: '{{photo.assets.0.width}} wide' } },
  ];
  // One that the server knows: others hear nothing of the photo.
  backend.records.put({ id: 'photo', _model: 'intent', command: { data: {}, actions } }, null);
  const code = await printCode({ type: 'QRCODE', value: 'https://code.orvik.example/photo' });
  await page.evaluate((scene) => {
    orvikDevice?.setPermission('camera', 'granted');
    orvikDevice?.pointCameraAt(scene);
  }, code);
  await button(page, 'Scan code').click();
  await button(page, 'Take photo').waitFor();
  await page.evaluate((scene) => orvikDevice?.pointCameraAt(scene), photo);
  await button(page, 'Take photo').click();
  await page.getByText('400 wide').waitFor();
});

journey('says what is wrong with a picture, and leaves the card as it is', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await openForm(here);
  await button(page, 'Use your own photo').click();
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Choose a photo').click();
  const torn = (await takePhoto(page, 'upright')).subarray(0, 40);
  await (await chooser).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer: torn });
  await page.getByText("This picture can't be opened. Please choose another one.").waitFor();
  await button(page, 'OK').click();
  await button(page, 'Use your own photo').click();
  await button(page, 'Close').click();
  await button(page, 'Use your own photo').waitFor();
});

/** All that the phone keeps in its folders. */
const filesOf = (page: Page): Promise<string[]> =>
  page.evaluate(
    () =>
      new Promise<string[]>((resolve, reject) => {
        const opening = indexedDB.open('orvik-files');
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const reading = opening.result.transaction('values').objectStore('values').getAllKeys();
          reading.onsuccess = () => resolve(reading.result.map(String));
        };
      }),
  );

journey('leaves no photo on the phone when its owner signs out', async (here) => {
  const { page } = here;
  await signIn(here, 'mira');
  await openForm(here);
  await button(page, 'Use your own photo').click();
  await choose(page, await takePhoto(page, 'upright'));
  await button(page, 'Done').click();
  await button(page, 'Save').click();
  await button(page, 'Edit').waitFor();
  const isPhoto = (path: string) => /\.(jpg|webp)$/.test(path);
  expect((await filesOf(page)).filter(isPhoto)).not.toEqual([]);
  await button(page, 'Back').click();
  await signOut(page);
  await isWelcomed(page);
  await until(async () => !(await filesOf(page)).some(isPhoto));
});
