import { givenCard, givenMaster } from '@/cards/testing/records';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { imageCache } from '@/platform/imageCache';
import { prefetchWelcomeCards } from '../valueProposition/welcomeCards';
import { useReceptionServices } from './useReceptionServices';

it('loads the pictures of a sent card and of the wall of cards before they are shown', async () => {
  const database = await openTestDatabase();
  const loaded: string[] = [];
  jest.spyOn(imageCache, 'prefetch').mockImplementation(async (url) => loaded.push(url) > 0);
  givenMaster(database, {
    images: [{ front: 'front', thumbnail: 'small' }],
    brand: { logos: [{ standard: 'logo' }] },
    discover: { enabled: true },
  });
  givenCard(database, { id: 'c1', useCustomImage: true, image: { id: 'i1', front: 'own' } });
  const { preloadCardImages } = useReceptionServices();
  preloadCardImages('c1', 'm1');
  expect(loaded).toEqual(['front', 'small', 'own', 'logo']);
  preloadCardImages('none', 'none');
  prefetchWelcomeCards(database);
  expect(loaded.slice(4)).toEqual(['small']);
});
