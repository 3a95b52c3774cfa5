import { readAppLink } from './appLink';

it('takes links of the app, of its web addresses and of short ones for the same, and none that is too long', () => {
  const before = process.env;
  process.env = { ...before, EXPO_PUBLIC_SHORT_LINK_HOST: 'orvk.example' };
  jest.isolateModules(() => {
    const { readAppLink: read } = require('./appLink') as typeof import('./appLink');
    expect(read('https://orvk.example/card/to?id=c1')).toEqual(read('orvik://card/to?id=c1'));
  });
  process.env = before;
  expect(readAppLink('https://orvk.example/card/to?id=c1')).toBeNull();
  expect(readAppLink('https://menu.orvik.example/card/to?id=c1')).toEqual(readAppLink('orvik://card/to?id=c1'));
  const ofLength = (length: number) => `orvik://card/to?id=${'c'.repeat(length - 'orvik://card/to?id='.length)}`;
  expect([2048, 2049].map((length) => readAppLink(ofLength(length)) !== null)).toEqual([true, false]);
});
