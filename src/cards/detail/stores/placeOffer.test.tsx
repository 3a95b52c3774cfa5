import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { disposeNavigationService } from '@/location/navigation';
import { forgetOffers } from '@/places/offerMemory';
import { createPlaceRepositoryService, type PlaceRepositoryService } from '@/places/placeRepository';
import { createPlaceService } from '@/places/placeService';
import { permissions } from '@/platform/permissions';
import { standIns } from '@/platform/standIns';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { NearestStoreETA } from './NearestStoreETA';

const QUESTION = 'Show this card first here?';
let places: PlaceRepositoryService;
let person: { readonly id: string } | null;
let locate: jest.Mock;

beforeEach(async () => {
  await globalI18nManager.init();
  forgetOffers();
  const database = await openTestDatabase();
  places = createPlaceRepositoryService(globalEventEmitter, database);
  person = { id: 'mira' };
  const position = { lat: 1.3, lng: 103.8, timestamp: Date.now() };
  locate = jest.fn(async () => position);
  standIns.answerPermission('locationWhenInUse', 'granted');
  await permissions.request('locationWhenInUse');
  const sources = {
    placeRepository: places,
    placeListService: {
      getPlacesForCard: async () => [],
      hasOfficialPlaces: async () => false,
      getCardNearestPlace: async () => null,
    },
    personRepository: { getPerson: () => person },
    eventEmitter: globalEventEmitter,
  };
  setPartyServices({
    ...sources,
    placeService: createPlaceService(sources as never),
    locationService: { getLocationContext: () => ({ position, country: 'SG' }), getCurrentPosition: locate },
    cardService: { getShiftSession: async () => null },
    spotSessionManager: { getActiveSession: async () => null },
  } as unknown as PartyServices);
});
afterEach(() => {
  disposeNavigationService();
  clearPartyServices();
  standIns.reset();
});

const open = (cardMaster: object = {}) =>
  draw(<NearestStoreETA cardId="card" cardMaster={{ widgets: [], ...cardMaster } as unknown as CardMaster} />);
const see = (text: string | RegExp) => screen.findByText(text);
const answer = (name: string) =>
  act(async () => {
    resetGlobalThrottle();
    fireEvent.press(screen.getByRole('button', { name }));
  });

it('keeps the place where a card without stores is open, which leads there from then on', async () => {
  open();
  await see(QUESTION);
  expect(screen.queryByText('Add a place')).toBeNull();
  await answer('Yes');
  await see(/Custom Place 1/);
  expect(screen.queryByText(QUESTION)).toBeNull();
  expect(await places.findByCardId('card')).toMatchObject([{ name: 'Custom Place 1', custom: true, lat: 1.3 }]);
});

it('takes a no, also when the card is opened again, and then leaves it to the person', async () => {
  const { unmount } = open();
  await see(QUESTION);
  await answer('No');
  await see('Add a place');
  unmount();
  open();
  await see('Add a place');
  await until(() => locate.mock.calls.length > 1);
  expect(screen.queryByText(QUESTION)).toBeNull();
});

it('keeps nothing for somebody who has signed out while the phone was still looking where it is', async () => {
  open();
  await see(QUESTION);
  let find = (_: object): void => undefined;
  locate.mockImplementation(() => new Promise((resolve) => (find = resolve)));
  await answer('Yes');
  person = null;
  await act(async () => find({ lat: 1.3, lng: 103.8 }));
  expect(await places.findByCardId('card')).toEqual([]);
});

it("asks nobody about a brand's card", async () => {
  open({ features: { managed: true } });
  await see('Add a place');
  expect(locate).not.toHaveBeenCalled();
});
