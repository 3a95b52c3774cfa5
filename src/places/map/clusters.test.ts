import type { Place } from '@/data/records/places/place';
import { calculateBBox, calculateZoom, createSpiral, getClusterMarkerStyle, PlaceClusters } from './clusters';

const region = (longitudeDelta: number, longitude = 103.8) => ({
  latitude: 1.3,
  longitude,
  latitudeDelta: 0.02,
  longitudeDelta,
});

it.each([
  [0.02, 14],
  [1, 8],
  [39.9, 3],
  [40, 1],
  [0.0001, 20],
  // Over the date line.
  [-340, 4],
])('reads a width of %p degrees as zoom %p', (width, zoom) => {
  expect(calculateZoom(region(width))).toBe(zoom);
});

it('keeps the box of a region over the date line as wide as it is', () => {
  const [west, , east] = calculateBBox(region(-340, 179));
  expect(east - west).toBeCloseTo(20);
});

it.each([
  [9, 44],
  [10, 58],
  [100, 80],
  [1000, 71],
])('draws %p places %p wide', (count, width) => {
  expect(getClusterMarkerStyle(count).width).toBe(width);
});

it('spreads places that stand at one spot, the first on it', () => {
  const [first, ...others] = createSpiral(40, [103.8, 1.3], 0.0001);
  expect(first).toEqual({ latitude: 1.3, longitude: 103.8 });
  const nearest = others.map((one, index) =>
    Math.min(
      ...others
        .filter((_, other) => other !== index)
        .map((other) => Math.hypot(one.latitude - other.latitude, one.longitude - other.longitude)),
    ),
  );
  expect(Math.min(...nearest)).toBeGreaterThan(0.0001);
});

it('draws places that lie together as one, and none without a position', () => {
  const place = (id: string, lat: number, lng: number) => ({ id, lat, lng }) as unknown as Place;
  const places = [place('a', 1.3, 103.8), place('b', 1.3001, 103.8), place('c', 1.305, 103.805), place('sea', 0, 0)];
  const clusters = new PlaceClusters(places);
  const { pins, clusters: bubbles } = clusters.read(region(0.02));
  expect(pins.map(({ place: { id } }) => id)).toEqual(['c']);
  expect(bubbles.map((bubble) => bubble.places().map(({ place: { id } }) => id))).toEqual([['a', 'b']]);
  expect(clusters.read(region(0.0003)).pins.map(({ place: { id } }) => id)).toEqual(['a', 'b']);
});
