/**
 * Position and country in any mode, also before sign-in, when there are no keys for the geocoding
 * services yet. The country is then the last known one.
 */

import { Provider, RemoteProviderSubcategory } from '@/core/providers/vocabulary';
import { COARSE_FIX } from './config';
import { FallbackProvider } from './geocoding/services/base';
import { AppleLocationProvider } from './geocoding/services/device';
import { createLocationService, type LocationService } from './locationService';
import { GeocodingRemoteAdapter } from './providers/geocodingAdapter';
import { createProviderRegistryManager } from './providers/registry/registryManager';
import type { Position } from './types';

interface LocationInfo {
  country: string | null;
  position: Position | null;
  /** Metres. */
  accuracy: number | null;
  timestamp: number;
}

let service: LocationService | null = null;

function createOwnService(): LocationService {
  const registryManager = createProviderRegistryManager();
  const utilities = registryManager.getSharedUtilities();
  const geocoders = [
    { name: Provider.APPLE, priority: 1, Geocoder: AppleLocationProvider },
    { name: Provider.FALLBACK, priority: 999, Geocoder: FallbackProvider },
  ];
  for (const { name, priority, Geocoder } of geocoders) {
    registryManager.getRemoteRegistry().register({
      name,
      priority,
      subcategory: RemoteProviderSubcategory.GEOCODING,
      factory: () => new GeocodingRemoteAdapter(new Geocoder(), utilities),
    });
  }
  return createLocationService({}, registryManager);
}

/** Never fails: what cannot be told is null. */
export async function getLocationInfo(): Promise<LocationInfo> {
  try {
    service ??= createOwnService();
    const position = await service.getCurrentPosition(COARSE_FIX);
    const country = await service.getCurrentCountry(position);
    const { lat, lng, accuracy, timestamp } = position;
    return { country, position: { lat, lng, accuracy, timestamp }, accuracy: accuracy ?? null, timestamp: Date.now() };
  } catch {
    return { country: null, position: null, accuracy: null, timestamp: Date.now() };
  }
}
