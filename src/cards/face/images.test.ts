import { settled } from '@/core/testing/until';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { givenCard } from '../testing/records';
import { imageEditorResultToCustomImage, resolveCardImageData, selectCardImageUrls } from './images';
import { preloadCardImages, resetPreloadState } from './preloading';

it.each([
  ['own', { useCustomImage: true }],
  ['two', { useCustomImage: false, imageIndex: 1 }],
  ['one', { useCustomImage: true, customImage: { id: 'i1', front: '' } }],
  ['copy', { imageIndex: 7 }],
  ['one', { imageIndex: 7, cardImageSnapshot: null }],
])('shows the picture "%s" by %j', (front, choice) => {
  const pictures = {
    customImage: { id: 'i1', front: 'own' },
    cardImageSnapshot: { front: 'copy', width: 1012 },
    masterImages: [{ front: 'one' }, { front: 'two' }],
  };
  const image = resolveCardImageData({ ...pictures, ...choice });
  expect(image).toMatchObject({ front, ...('cardImageSnapshot' in choice ? {} : { width: 1012 }) });
  expect(image?.imageId).toBe(front === 'own' ? 'i1' : undefined);
});

it('names each picture to load once, the small one first', async () => {
  const database = await openTestDatabase();
  const card = (cardImage: object) => selectCardImageUrls(givenCard(database, { cardImage }));
  expect(card({ front: 'a', thumbnail: 's' })).toEqual({ spotlightUrl: 's', preloadUris: ['s', 'a'] });
  expect(card({ front: 'a', thumbnail: 'a' })).toEqual({ spotlightUrl: 'a', preloadUris: ['a'] });
  expect(selectCardImageUrls({})).toEqual({ spotlightUrl: undefined, preloadUris: [] });
});

it('shows an edited picture from the phone until it is uploaded', () => {
  const cropData = { size: { width: 1011.6, height: 638 }, rotate: 0 };
  const edited = { id: 'i1', uri: 'file:///cut', originalUri: 'file:///full', cropData, isRegularCard: false };
  const local = { id: 'i1', front: 'file:///cut', raw: 'file:///full', width: 1012, irregularShape: true };
  expect(imageEditorResultToCustomImage(edited)).toMatchObject(local);
  expect(imageEditorResultToCustomImage(edited, { front: 'https://a.example/f' }).front).toBe('https://a.example/f');
});

it('loads a picture once', async () => {
  preloadCardImages(['one', '', undefined, 'two'], 'normal');
  preloadCardImages(['three', 'one'], 'high');
  await settled();
  expect([...standIns.prefetchedImages].sort()).toEqual(['one', 'three', 'two']);
  resetPreloadState();
  preloadCardImages(['one'], 'high');
  expect(standIns.prefetchedImages).toHaveLength(4);
});
