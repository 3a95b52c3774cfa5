import { act, renderHook } from '@testing-library/react-native';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import type { Place } from '@/data/records/places/place';
import { disposeNavigationService } from '@/location/navigation';
import { permissions } from '@/platform/permissions';
import { standIns } from '@/platform/standIns';
import { findNearestStore } from './findNearestStore';
import { useNearestStoreETA } from './useNearestStoreETA';

/** One degree of latitude is 111.2 km. */
const north = (metres: number) => 1.3 + metres / 111_195;
const place = (name: string, metres: number, country?: string): Place =>
  ({ id: name, name, lat: north(metres), lng: 103.8, addressList: country ? [{ country }] : [] }) as unknown as Place;

interface Given {
  readonly stores?: readonly Place[];
  readonly own?: readonly Place[];
  readonly shift?: string;
  readonly checkIn?: string;
  readonly isLocated?: boolean;
}

async function given({ stores = [], own = [], shift, checkIn, isLocated = true }: Given): Promise<void> {
  standIns.answerPermission('locationWhenInUse', isLocated ? 'granted' : 'denied');
  await permissions.request('locationWhenInUse');
  const position = { lat: 1.3, lng: 103.8, timestamp: Date.now() };
  const locationService = {
    getLocationContext: () => (isLocated ? { position, country: 'SG' } : null),
    getCurrentPosition: async () => position,
  };
  const sessionAt = (placeId?: string) => async () => (placeId ? { placeId } : null);
  setPartyServices({
    locationService,
    placeListService: { getPlacesForCard: async () => stores },
    placeRepository: { findByCardId: async () => own, findById: async () => null },
    cardService: { getShiftSession: sessionAt(shift) },
    spotSessionManager: { getActiveSession: sessionAt(checkIn) },
  } as unknown as PartyServices);
}

afterEach(() => {
  disposeNavigationService();
  clearPartyServices();
  standIns.reset();
});

it.each<Given & { why: string; found: string | null }>([
  { why: 'the nearest', stores: [place('far', 9000), place('near', 3000)], found: 'near' },
  { why: "the brand's own of two as far", stores: [place('brand', 900)], own: [place('mine', 900)], found: 'brand' },
  { why: 'none beyond reach', stores: [place('away', 161_000)], found: null },
  { why: 'none over a border', stores: [place('abroad', 500, 'MY'), place('home', 9000, 'SG')], found: 'home' },
  {
    why: 'that of a shift, without a position',
    stores: [place('work', 9000)],
    shift: 'work',
    isLocated: false,
    found: 'work',
  },
  { why: 'that of a check-in', stores: [place('near', 10), place('in', 9000)], checkIn: 'in', found: 'in' },
  {
    why: 'none when a shift is at an unknown place',
    stores: [place('a', 10)],
    shift: 'x',
    isLocated: false,
    found: null,
  },
])('finds $why', async ({ found, ...world }) => {
  await given(world);
  const { hasPlaces, nearest } = await findNearestStore('card');
  expect([hasPlaces, nearest?.name ?? null]).toEqual([true, found]);
});

it('tells a card without stores from one without a position', async () => {
  await given({});
  expect(await findNearestStore('card')).toMatchObject({ hasPlaces: false, nearest: null });
});

it('tells when it looks and when it has looked, also in vain, and looks only where that is wanted', async () => {
  await given({ stores: [place('near', 300)] });
  const told: string[] = [];
  const options = {
    cardId: 'card',
    cardMaster: { widgets: [] },
    onFetchStart: () => told.push('start'),
    onFetchComplete: () => told.push('complete'),
  };
  const { result, rerender } = renderHook((enabled: boolean) => useNearestStoreETA({ ...options, enabled }), {
    initialProps: false,
  });
  expect([told, result.current.search]).toEqual([[], null]);
  rerender(true);
  await act(() => until(() => told.length === 2));
  expect([result.current.search?.nearest?.name, result.current.category]).toEqual(['near', 'place']);
  setPartyServices({} as unknown as PartyServices);
  await act(() => result.current.refresh());
  expect([told.length, result.current.search?.nearest?.name, typeof result.current.error]).toEqual([
    4,
    'near',
    'string',
  ]);
});
