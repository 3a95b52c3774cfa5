import { type MapFrame, toCamera, toRegion } from './camera';
import type { MapRegion } from './types';

const frame: MapFrame = { width: 390, height: 844, top: 100, right: 20, bottom: 300, left: 0 };

/** The corners of what a camera shows. */
function cornersOf({ target, zoom }: ReturnType<typeof toCamera>): Parameters<typeof toRegion> {
  const world = 256 * 2 ** zoom;
  const wide = (frame.width / world) * 360;
  // Near enough where the map is close.
  const high = (frame.height / world) * 360 * Math.cos((target.latitude * Math.PI) / 180);
  const at = (sign: number) => ({
    latitude: target.latitude + (sign * high) / 2,
    longitude: target.longitude + (sign * wide) / 2,
  });
  return [at(-1), at(1), frame];
}

it.each<[string, MapRegion]>([
  ['Shanghai', { latitude: 31.23, longitude: 121.47, latitudeDelta: 0.01, longitudeDelta: 0.02 }],
  ['a tall part of Harbin', { latitude: 45.8, longitude: 126.53, latitudeDelta: 0.05, longitudeDelta: 0.01 }],
  ['south of the equator', { latitude: -33.86, longitude: 151.2, latitudeDelta: 0.02, longitudeDelta: 0.02 }],
])('shows all of %s between what lies over the map', (_name, region) => {
  const seen = toRegion(...cornersOf(toCamera(region, frame)));
  expect(seen.latitude).toBeCloseTo(region.latitude, 4);
  expect(seen.longitude).toBeCloseTo(region.longitude, 4);
  expect(seen.latitudeDelta).toBeGreaterThan(region.latitudeDelta * 0.999);
  expect(seen.longitudeDelta).toBeGreaterThan(region.longitudeDelta * 0.999);
  // One of the two just fits.
  const spare = Math.min(seen.latitudeDelta / region.latitudeDelta, seen.longitudeDelta / region.longitudeDelta);
  expect(spare).toBeCloseTo(1, 2);
});

it('goes no nearer than the map can for a single place', () => {
  const { zoom } = toCamera({ latitude: 31.23, longitude: 121.47, latitudeDelta: 1e-6, longitudeDelta: 1e-6 }, frame);
  expect(zoom).toBe(20);
});
