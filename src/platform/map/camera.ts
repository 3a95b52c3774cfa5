/** Between the part of the map that is to be seen, and a camera that knows only its middle and how near it is. */
import type { MapEdges, MapPoint, MapRegion } from './types';

/** The view, and what lies over it at its edges; in points. */
export interface MapFrame extends MapEdges {
  readonly width: number;
  readonly height: number;
}

interface MapCamera {
  readonly target: MapPoint;
  readonly zoom: number;
}

export const NO_EDGES: MapEdges = { top: 0, right: 0, bottom: 0, left: 0 };

export const addEdges = (one: MapEdges, other: MapEdges): MapEdges => ({
  top: one.top + other.top,
  right: one.right + other.right,
  bottom: one.bottom + other.bottom,
  left: one.left + other.left,
});

/** How wide the whole world is drawn from furthest away. */
const WORLD = 256;
const ZOOMS = { nearest: 20, furthest: 3 };

const toRadians = (degrees: number): number => (degrees * Math.PI) / 180;

/** Where a latitude lies on a map whose height is 1, counted upwards from the equator. */
const toHeight = (latitude: number): number =>
  Math.log(Math.tan(Math.PI / 4 + toRadians(latitude) / 2)) / (2 * Math.PI);
const toLatitude = (height: number): number =>
  ((Math.atan(Math.exp(height * 2 * Math.PI)) - Math.PI / 4) * 360) / Math.PI;

/** Shows all of a region in the part that nothing lies over. */
export function toCamera(
  { latitude, longitude, latitudeDelta, longitudeDelta }: MapRegion,
  { width, height, top, right, bottom, left }: MapFrame,
): MapCamera {
  const upper = toHeight(latitude + latitudeDelta / 2);
  const lower = toHeight(latitude - latitudeDelta / 2);
  const free = { width: Math.max(1, width - left - right), height: Math.max(1, height - top - bottom) };
  const scale = Math.min(free.width / (longitudeDelta / 360), free.height / (upper - lower)) / WORLD;
  const zoom = Math.min(ZOOMS.nearest, Math.max(ZOOMS.furthest, Math.log2(scale)));
  const world = WORLD * 2 ** zoom;
  return {
    zoom,
    target: {
      latitude: toLatitude((upper + lower) / 2 - (bottom - top) / 2 / world),
      longitude: longitude + ((right - left) / 2 / world) * 360,
    },
  };
}

/** What is seen between the edges, of a view that reaches from corner to corner. */
export function toRegion(
  southwest: MapPoint,
  northeast: MapPoint,
  { width, height, top, right, bottom, left }: MapFrame,
): MapRegion {
  const [lower, upper] = [toHeight(southwest.latitude), toHeight(northeast.latitude)];
  const point = (upper - lower) / height;
  const [south, north] = [toLatitude(lower + bottom * point), toLatitude(upper - top * point)];
  // A view over the date line ends further west than it begins.
  const span = (northeast.longitude - southwest.longitude + 360) % 360;
  const longitudeDelta = (span * (width - left - right)) / width;
  return {
    latitude: (south + north) / 2,
    longitude: southwest.longitude + (span * left) / width + longitudeDelta / 2,
    latitudeDelta: north - south,
    longitudeDelta,
  };
}

/** The least region that holds all points; nothing without any. */
export function regionOf(points: readonly MapPoint[], leastDelta: number): MapRegion | undefined {
  if (points.length === 0) return undefined;
  const latitudes = points.map(({ latitude }) => latitude);
  const longitudes = points.map(({ longitude }) => longitude);
  const [south, north] = [Math.min(...latitudes), Math.max(...latitudes)];
  const [west, east] = [Math.min(...longitudes), Math.max(...longitudes)];
  return {
    latitude: (south + north) / 2,
    longitude: (west + east) / 2,
    latitudeDelta: Math.max(leastDelta, (north - south) * 1.2),
    longitudeDelta: Math.max(leastDelta, (east - west) * 1.2),
  };
}
