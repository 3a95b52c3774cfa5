import { renderHook } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { storageRegistry } from '@/core/storage/stores';
import { until } from '@/core/testing/until';
import { standIns } from '@/platform/standIns';
import { surroundings } from '@/shared/ui/testing/draw';
import { Bag } from '../bag';
import { useBusyNotice } from './busyNotice';

const START = new Date(Date.now() + 3_600_000);

const bag = () =>
  new Bag({
    name: 'default',
    masterId: 'm',
    currency: { code: 'SGD' },
    items: [{ id: 'a', title: 'Cortado', quantity: 9, unitPrice: 4.8 }],
    policy: { fulfillments: { pickup: [{ type: 'store', availability: { check: true } }] } },
    fulfillment: {
      type: 'pickup',
      price: 0,
      destination: { type: 'store', placeId: 'p' },
      scheduled: { minTime: START.toISOString() },
    },
  });

beforeAll(() => globalI18nManager.init());
afterEach(clearPartyServices);

it('warns of a rush once, and again after it was over', async () => {
  storageRegistry.BAG.clearAll();
  let waitMinutes = 13;
  const call = jest.fn(async () => ({
    busy: waitMinutes > 0,
    first: { startTime: new Date(START.getTime() + waitMinutes * 60_000).toISOString() },
  }));
  const personService = { getPersonId: () => 'me' };
  setPartyServices({ remoteService: { call }, personService } as unknown as PartyServices);
  const told = () => standIns.shownAlerts.map(({ message }) => message);
  const { rerender } = renderHook((shown: Bag) => useBusyNotice(shown), {
    initialProps: bag(),
    wrapper: surroundings(),
  });
  await until(() => told().length > 0);

  const look = async () => {
    const before = call.mock.calls.length;
    rerender(bag());
    await until(() => call.mock.calls.length > before);
  };
  await look();
  expect(told()).toEqual(['Your order will take about 15 minutes longer.']);
  waitMinutes = 0;
  await look();
  waitMinutes = 30;
  await look();
  await until(() => told().length > 1);
});
