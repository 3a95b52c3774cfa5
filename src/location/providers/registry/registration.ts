/**
 * Fills the remote registry of a signed-in mode. Nothing is built here: a provider comes into being
 * when it is first asked for.
 */

import { Provider, RemoteProviderSubcategory } from '@/core/providers/vocabulary';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { type BaseGeocodingProvider, FallbackProvider } from '@/location/geocoding/services/base';
import { type GaodeMapsOptions, GaodeMapsProvider } from '@/location/geocoding/services/gaode';
import { type GoogleMapsOptions, GoogleMapsProvider } from '@/location/geocoding/services/google';
import { type HereMapsOptions, HereMapsProvider } from '@/location/geocoding/services/here';
import { AnalyticsRemoteAdapter } from '../analyticsAdapter';
import { GeocodingRemoteAdapter } from '../geocodingAdapter';
import type { ProviderRegistryManager } from './registryManager';

/** A service's key and addresses in the settings, where Google's have names of their own. */
interface ServiceSettings extends HereMapsOptions, GaodeMapsOptions {
  appKey?: string;
}

const toGoogleOptions = ({ geocodeAPI, autoCompleteAPI, ...settings }: ServiceSettings): GoogleMapsOptions => ({
  ...settings,
  geocodingAPI: geocodeAPI,
  autocompleteAPI: autoCompleteAPI,
});

interface GeocoderEntry {
  name: Provider;
  priority: number;
  isDefault?: boolean;
  build(settings: ServiceSettings): BaseGeocodingProvider;
}

const GEOCODERS: readonly GeocoderEntry[] = [
  {
    name: Provider.GOOGLE,
    priority: 0,
    isDefault: true,
    build: ({ appKey = '', ...settings }) => new GoogleMapsProvider(appKey, toGoogleOptions(settings)),
  },
  {
    name: Provider.HERE,
    priority: 1,
    build: ({ appKey = '', ...settings }) => new HereMapsProvider(appKey, settings),
  },
  {
    name: Provider.GAODE,
    priority: 1,
    build: ({ appKey = '', ...settings }) => new GaodeMapsProvider(appKey, settings),
  },
  { name: Provider.FALLBACK, priority: 999, build: () => new FallbackProvider() },
];

/** Travel times and health checks ask without a configuration, and keys can arrive after the start. */
function readSettings(name: Provider): ServiceSettings {
  if (!hasPartyServices()) return {};
  const location = getPartyServices().settingsService.getApp<{
    providers?: Partial<Record<Provider, ServiceSettings>>;
  }>('location');
  return location?.providers?.[name] ?? {};
}

export function registerGeocodingProviders(registryManager: ProviderRegistryManager): void {
  const utilities = registryManager.getSharedUtilities();
  for (const { name, priority, isDefault, build } of GEOCODERS) {
    registryManager.getRemoteRegistry().register({
      name,
      priority,
      isDefault,
      subcategory: RemoteProviderSubcategory.GEOCODING,
      factory: (config) => new GeocodingRemoteAdapter(build(config?.appKey ? config : readSettings(name)), utilities),
    });
  }
}

export function registerAnalyticsProviders(registryManager: ProviderRegistryManager): void {
  registryManager.getRemoteRegistry().register({
    name: Provider.FIREBASE,
    priority: 1,
    isDefault: true,
    subcategory: RemoteProviderSubcategory.ANALYTICS,
    factory: (config = {}) => new AnalyticsRemoteAdapter(config, registryManager.getSharedUtilities()),
  });
}
