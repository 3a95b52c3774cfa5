/** Which places are drawn one by one on a map, and which together as a number. */
import Supercluster from 'supercluster';
import type { Place } from '@/data/records/places/place';
import type { MapPoint, MapRegion } from '@/platform/map/types';
import { getPlaceCoords } from '../placeFacts';

const MIN_ZOOM = 1;
const MAX_ZOOM = 20;
/** Of a bubble, in pixels. */
const RADIUS = 60;
const WHOLE_WORLD = 40;
/** Of a screen, beyond each of its edges: what a finger brings into view is there already. */
const MARGIN = 0.25;

/** A region over the date line has a negative width. */
const widthOf = ({ longitudeDelta }: MapRegion): number => (longitudeDelta < 0 ? longitudeDelta + 360 : longitudeDelta);

/** West, south, east, north. */
export function calculateBBox(region: MapRegion, margin = 0): [number, number, number, number] {
  const { latitude, longitude, latitudeDelta } = region;
  const width = widthOf(region) * (0.5 + margin);
  const height = latitudeDelta * (0.5 + margin);
  return [longitude - width, latitude - height, longitude + width, latitude + height];
}

export function calculateZoom(region: MapRegion): number {
  const width = widthOf(region);
  if (width >= WHOLE_WORLD) return MIN_ZOOM;
  return Math.min(MAX_ZOOM, Math.max(MIN_ZOOM, Math.floor(Math.log2(360 / width))));
}

interface PlacePin {
  readonly place: Place;
  readonly point: MapPoint;
}

export interface PlaceCluster {
  readonly id: number;
  readonly count: number;
  readonly point: MapPoint;
  readonly places: () => PlacePin[];
}

const pointOf = ([longitude = 0, latitude = 0]: readonly number[]): MapPoint => ({ latitude, longitude });

/** Built once for a list of places, read at each movement of the map. */
export class PlaceClusters {
  private readonly index = new Supercluster<{ readonly place: Place }>({
    radius: RADIUS,
    minZoom: MIN_ZOOM,
    maxZoom: MAX_ZOOM,
    extent: 512,
    nodeSize: 64,
  });

  /** All of them, each by itself. */
  readonly pins: PlacePin[];

  constructor(places: readonly Place[]) {
    this.pins = places.flatMap((place) => {
      const point = getPlaceCoords(place);
      return point ? { place, point: { latitude: point.lat, longitude: point.lng } } : [];
    });
    this.index.load(
      this.pins.map(({ place, point }) => ({
        type: 'Feature',
        properties: { place },
        geometry: { type: 'Point', coordinates: [point.longitude, point.latitude] },
      })),
    );
  }

  read(region: MapRegion): { pins: PlacePin[]; clusters: PlaceCluster[] } {
    const pins: PlacePin[] = [];
    const clusters: PlaceCluster[] = [];
    for (const { properties, geometry } of this.index.getClusters(
      calculateBBox(region, MARGIN),
      calculateZoom(region),
    )) {
      const point = pointOf(geometry.coordinates);
      if (!('cluster_id' in properties)) pins.push({ place: properties.place, point });
      else {
        const { cluster_id: id, point_count: count } = properties;
        clusters.push({ id, count, point, places: () => this.placesIn(id) });
      }
    }
    return { pins, clusters };
  }

  private placesIn(cluster: number): PlacePin[] {
    return this.index
      .getLeaves(cluster, Number.POSITIVE_INFINITY)
      .map(({ properties, geometry }) => ({ place: properties.place, point: pointOf(geometry.coordinates) }));
  }
}

/** The angle by which a sunflower sets its seeds: none covers another. */
const GOLDEN_ANGLE = (137.5 * Math.PI) / 180;

/** Points around a centre, each a little further out, for places that stand at one spot. */
export const createSpiral = (
  count: number,
  [longitude, latitude]: readonly [number, number],
  step = 0.0001,
): MapPoint[] =>
  Array.from({ length: count }, (_, turn) => {
    const distance = step * Math.sqrt(turn);
    return {
      latitude: latitude + distance * Math.cos(turn * GOLDEN_ANGLE),
      longitude: longitude + distance * Math.sin(turn * GOLDEN_ANGLE),
    };
  });

/** Larger for more places, but no larger than their number needs. */
export function getClusterMarkerStyle(count: number): { fontSize: number; size: number; width: number } {
  const digits = String(count).length;
  const fontSize = [18, 20, 24][digits - 1] ?? 18;
  const size = 2 * fontSize + (fontSize / 2) * (digits - 1);
  return { fontSize, size, width: size + 8 };
}
