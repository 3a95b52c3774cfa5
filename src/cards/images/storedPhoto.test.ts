import type { Card } from '@/data/records/cards/card';
import { hydrateCustomImageFromCard } from './storedPhoto';

const image = {
  id: 'i1',
  front: 'https://cdn/a/front.webp',
  raw: '',
  original: 'https://cdn/a/full.jpg',
  width: 80,
  height: 50,
};
const hydrate = (more: object = {}, useCustomImage = true) =>
  hydrateCustomImageFromCard({ id: 'c1', useCustomImage, image: { ...image, ...more } } as Card);

it('gives the editor back what was made of a photo', () => {
  expect(hydrate({ irregularShape: true })).toEqual({
    key: 'c1:i1',
    result: {
      ...{ id: 'i1', uri: image.front, filename: 'front.webp', originalUri: image.original },
      ...{ isLandscape: true, isRegularCard: false, dimensions: { width: 80, height: 50 } },
      cropData: {
        ...{ offset: { x: 0, y: 0 }, rotate: 0 },
        ...{ size: { width: 80, height: 50 }, image: { width: 80, height: 50 } },
      },
    },
  });
  expect([hydrate({ front: '' }), hydrate({}, false)]).toEqual([null, null]);
});
