import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, type TestWallet } from '@/actions/testing/wallet';
import { Events } from '@/core/events/catalogue';
import { PlaceActionCommand } from './placeCommand';

let wallet: TestWallet;
beforeEach(async () => {
  wallet = await openWallet();
  wallet.addMaster('tea');
  wallet.addCard('old', 'tea', { createdAt: new Date('2025-01-01') });
  wallet.addCard('new', 'tea', { createdAt: new Date('2026-01-01') });
  wallet.addPlace('store');
  wallet.addPlace('home', { cardId: 'old' });
});

it.each([
  ['viewmap', { placeId: 'store' }, { placeId: 'store', cardId: 'new' }],
  ['viewmap', { placeId: 'home' }, { placeId: 'home', cardId: 'old' }],
  ['viewnearest', { masterId: 'tea' }, { cardId: 'new' }],
])('%s %j leads to the map', async (action, data, params) => {
  const services = wallet.services as never;
  expect(await runCommand(new PlaceActionCommand(() => services), action, data, { cardId: 'new' })).toMatchObject({
    success: true,
    data: { ...params, navigating: true },
  });
  expect(wallet.heard(Events.NAVIGATION_REQUESTED)).toMatchObject([{ screen: 'PlaceMap', params }]);
});

it.each([
  ['viewmap', { placeId: 'gone' }],
  ['viewnearest', { masterId: 'coffee' }],
])('%s %j leads nowhere', async (action, data) => {
  const services = wallet.services as never;
  const result = await runCommand(new PlaceActionCommand(() => services), action, data);
  expect(result).toMatchObject({ success: false, error: { code: 'not_found' } });
  expect(wallet.heard(Events.NAVIGATION_REQUESTED)).toEqual([]);
});
