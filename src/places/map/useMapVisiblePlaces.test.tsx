import { renderHook } from '@testing-library/react-native';
import type { Place } from '@/data/records/places/place';
import { useMapVisiblePlaces } from './useMapVisiblePlaces';

const at = (id: string, lat: number, lng: number) => ({ id, lat, lng }) as unknown as Place;
const places = [at('edge', 1, 180), at('beyond', 0.5, -179), at('away', 0.5, 170), at('sea', 0, 0)];
/** Ten degrees around the date line. */
const region = { latitude: 0, longitude: 180, latitudeDelta: 2, longitudeDelta: -350 };

it.each([
  { why: 'of the region', shown: { region }, ids: ['edge', 'beyond'] },
  { why: 'without a region', shown: {}, ids: ['edge', 'beyond', 'away', 'sea'] },
  { why: 'when nobody asks', shown: { region, enabled: false }, ids: ['edge', 'beyond', 'away', 'sea'] },
])('shows the places $why', ({ shown, ids }) => {
  const { visiblePlaces, ...counts } = renderHook(() => useMapVisiblePlaces({ places, ...shown })).result.current;
  expect(visiblePlaces.map(({ id }) => id)).toEqual(ids);
  expect(counts).toEqual({ totalCount: 4, visibleCount: ids.length });
});
