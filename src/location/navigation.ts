/**
 * How far a place is, how long it takes to get there, and the way there in a map app.
 *
 * Travel times come from the first geocoding service that knows routes. Without one, or without a
 * network, the straight line gives an estimate, which is never kept.
 */

import { logger } from '@/core/log/logger';
import { RemoteProviderSubcategory } from '@/core/providers/vocabulary';
import { getPartyServices } from '@/core/services';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { addressOf } from '@/platform/address';
import { links } from '@/platform/links';
import { type ETACacheManager, LocationCacheFactory, type TravelTime } from './caches';
import { COARSE_FIX } from './config';
import { estimateRoute } from './geocoding/services/estimate';
import type { ETAResult } from './geocoding/types';
import type { LocationService } from './locationService';
import { getNavigationUrl, getProviderFallbackChain, mapAppStorage, PROBE_URLS, USUAL_MAPS } from './mapApps';
import { GeocodingRemoteAdapter } from './providers/geocodingAdapter';
import type { ProviderRegistryManager } from './providers/registry/registryManager';
import {
  type Coordinates,
  calculateDistance,
  EARTH_RADIUS_METRES,
  type Position,
  TransportMode,
  toDegrees,
  toRadians,
} from './types';

/** Metres to a place when nobody knows where the person is. */
const ASSUMED_DISTANCE = 10_000;

const log = logger('NavigationService');

export interface Bounds {
  north: number;
  south: number;
  east: number;
  west: number;
}

interface DirectionsOptions {
  provider?: string;
  mode?: TransportMode;
  /** No map app's link has room for the name so far. */
  place?: { name?: string };
}

const walkingDistance = (): number => BASE_SETTINGS.App.location.walkingDistance;

export class NavigationService {
  constructor(
    private readonly locationService: Pick<LocationService, 'getCurrentPosition'>,
    private readonly etaCache: ETACacheManager,
    private readonly registryManager?: ProviderRegistryManager,
  ) {}

  /**
   * Never fails. Indoors the phone takes long to find itself, if it does: whoever knows a position gets the way from
   * there at once, and hears of a newer one by its event.
   */
  async getETA(
    destination: Coordinates,
    mode: TransportMode = TransportMode.DRIVING,
    known: Position | null = null,
  ): Promise<TravelTime> {
    const reading = this.locationService.getCurrentPosition(COARSE_FIX).catch(() => null);
    const position = known ?? (await reading);
    if (!position) return this.calculateFallbackETA(destination, mode);
    const kept = this.etaCache.getETA(position, destination, mode);
    if (kept) return kept;

    const distance = calculateDistance(position, destination);
    const atPlace = this.isAtPlace(distance);
    const route = await this.findRoute(position, destination, mode);
    if (!route) return { ...estimateRoute(destination, mode, distance), atPlace };
    const eta = { ...route, atPlace };
    this.etaCache.setETA(position, destination, mode, eta);
    return eta;
  }

  getBatchETAs(destinations: readonly Coordinates[], mode?: TransportMode): Promise<TravelTime[]> {
    return Promise.all(destinations.map((destination) => this.getETA(destination, mode)));
  }

  calculateFallbackETA(destination: Coordinates, mode: TransportMode): TravelTime {
    return { ...estimateRoute(destination, mode, ASSUMED_DISTANCE), atPlace: false };
  }

  getOptimalTransportMode(distance: number): TransportMode {
    return distance > walkingDistance() ? TransportMode.DRIVING : TransportMode.WALKING;
  }

  isAtPlace(distance: number): boolean {
    return distance < walkingDistance();
  }

  calculateDistances(origin: Coordinates, points: readonly Coordinates[]): number[] {
    return points.map((point) => calculateDistance(origin, point));
  }

  /** The box around a circle; it may reach over a pole or the date line. */
  calculateBounds(center: Coordinates, radius: number): Bounds {
    const latitudes = toDegrees(radius / EARTH_RADIUS_METRES);
    const longitudes = latitudes / Math.cos(toRadians(center.lat));
    return {
      north: center.lat + latitudes,
      south: center.lat - latitudes,
      east: center.lng + longitudes,
      west: center.lng - longitudes,
    };
  }

  clearETACache(): void {
    this.etaCache.clearCache();
  }

  // --- map apps

  async getInstalledProviders(): Promise<string[]> {
    const probes = Object.entries(PROBE_URLS).map(async ([app, url]) => {
      const isInstalled = await links.canOpen(addressOf(url)).catch(() => false);
      return isInstalled ? [app] : [];
    });
    const installed = (await Promise.all(probes)).flat();
    return installed.length > 0 ? installed : [USUAL_MAPS];
  }

  /** Opens directions in the first app that takes them. */
  async openInMaps(destination: Coordinates, { provider, mode }: DirectionsOptions = {}): Promise<void> {
    const apps = getProviderFallbackChain(provider ?? mapAppStorage.getPreferred());
    for (const app of apps) {
      try {
        const url = addressOf(getNavigationUrl(destination, app, mode));
        if (await links.canOpen(url)) return await links.open(url);
      } catch (cause) {
        log.warn(`Failed to open ${app}`, {}, cause);
      }
    }
    throw new Error(`Cannot open any navigation app. Tried: ${apps.join(', ')}`);
  }

  /** The first service that knows a way. */
  private async findRoute(
    currentPosition: Position,
    destination: Coordinates,
    mode: TransportMode,
  ): Promise<ETAResult | null> {
    const registry = this.registryManager?.getRemoteRegistry();
    for (const name of registry?.getPrioritizedProviders(RemoteProviderSubcategory.GEOCODING) ?? []) {
      const geocoder = registry?.getProvider(name);
      if (!(geocoder instanceof GeocodingRemoteAdapter)) continue;
      const route = await geocoder.calculateETA(destination, { mode, currentPosition });
      if (route && route.duration > 0 && !route.isEstimate) return route;
    }
    return null;
  }
}

export function createNavigationService(
  locationService: Pick<LocationService, 'getCurrentPosition'>,
  registryManager?: ProviderRegistryManager,
): NavigationService {
  return new NavigationService(locationService, LocationCacheFactory.getETACache(), registryManager);
}

let instance: NavigationService | null = null;

/** The one instance of the signed-in mode; whoever comes first may bring what it is built from. */
export async function getNavigationService(
  locationService?: LocationService,
  registryManager?: ProviderRegistryManager,
): Promise<NavigationService> {
  if (instance) return instance;
  try {
    const services = locationService && registryManager ? null : getPartyServices();
    const locator = locationService ?? services?.locationService;
    if (!locator) throw new Error('NavigationService requires LocationService');
    instance = createNavigationService(locator, registryManager ?? services?.registryManager);
    return instance;
  } catch (cause) {
    log.warn('Failed to initialize NavigationService', {}, cause);
    throw cause;
  }
}

export function disposeNavigationService(): void {
  instance = null;
}
