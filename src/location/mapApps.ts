/** The map apps that directions open in, and the one that the person prefers. */

import { IS_IOS } from '@/core/device/deviceFacts';
import { NativeProvider } from '@/core/providers/vocabulary';
import { reduxStorage } from '@/core/storage/stores';
import type { Coordinates } from './types';

const { APPLE_MAPS, GOOGLE_MAPS, GAODE_MAPS, WAZE, CITYMAPPER, HERE_MAPS, UBER, LYFT, TRANSIT } = NativeProvider;

interface Route extends Coordinates {
  /** "latitude,longitude" */
  at: string;
  /** The word for walking in the app's link, or the one for everything else. */
  by(walking: string, otherwise: string): string;
  mode?: string;
}

const toGoogle = ({ at, by }: Route): string =>
  IS_IOS
    ? `comgooglemaps://?daddr=${at}&directionsmode=${by('walking', 'driving')}`
    : `google.navigation:q=${at}&mode=${by('w', 'd')}`;

const LINKS: ReadonlyMap<string, (route: Route) => string> = new Map([
  [
    APPLE_MAPS,
    ({ at, by, mode }) => `http://maps.apple.com/?daddr=${at}&dirflg=${mode === 'transit' ? 'r' : by('w', 'd')}`,
  ],
  [GOOGLE_MAPS, toGoogle],
  [WAZE, ({ at }) => `https://waze.com/ul?ll=${at}&navigate=yes`],
  [CITYMAPPER, ({ at }) => `https://citymapper.com/directions?endcoord=${at}`],
  [HERE_MAPS, ({ at, by }) => `https://share.here.com/r/${at}/navigate?t=${by('pedestrian', 'fastest')}`],
  [UBER, ({ lat, lng }) => `uber://?action=setPickup&dropoff[latitude]=${lat}&dropoff[longitude]=${lng}`],
  [LYFT, ({ lat, lng }) => `lyft://ridetype?id=lyft&destination[latitude]=${lat}&destination[longitude]=${lng}`],
  [GAODE_MAPS, ({ lat, lng, by }) => `https://uri.amap.com/navigation?to=${lng},${lat}&mode=${by('walk', 'car')}`],
  [TRANSIT, ({ at }) => `https://transitapp.com/directions?to=${at}`],
]);

/** The link that opens directions in an app. */
export function getNavigationUrl({ lat, lng }: Coordinates, app: string = APPLE_MAPS, mode?: string): string {
  const toApp = LINKS.get(app) ?? toGoogle;
  return toApp({ lat, lng, at: `${lat},${lng}`, by: (walking, other) => (mode === 'walking' ? walking : other), mode });
}

/** The one that the phone comes with. */
export const USUAL_MAPS = IS_IOS ? APPLE_MAPS : GOOGLE_MAPS;

/** Every app to try, in this order. */
export function getProviderFallbackChain(preferred?: string | null): string[] {
  const chain = preferred
    ? [preferred, USUAL_MAPS, GOOGLE_MAPS, APPLE_MAPS, WAZE, CITYMAPPER]
    : [USUAL_MAPS, GOOGLE_MAPS, WAZE, APPLE_MAPS, HERE_MAPS, CITYMAPPER];
  return [...new Set(chain)];
}

/** An app is installed when the phone can open its link. */
export const PROBE_URLS: Readonly<Record<string, string>> = IS_IOS
  ? { [APPLE_MAPS]: 'http://maps.apple.com/', [GOOGLE_MAPS]: 'comgooglemaps://', [GAODE_MAPS]: 'iosamap://' }
  : { [GOOGLE_MAPS]: 'google.navigation:q=0,0', [GAODE_MAPS]: 'androidamap://' };

const PREFERRED_KEY = 'navigation.mapApp';
const PREFERABLE: readonly string[] = [APPLE_MAPS, GOOGLE_MAPS, GAODE_MAPS];

export const mapAppStorage = {
  getPreferred(): string | null {
    const app = reduxStorage.getString(PREFERRED_KEY);
    return app && PREFERABLE.includes(app) ? app : null;
  },
  setPreferred(app: string): void {
    reduxStorage.set(PREFERRED_KEY, app);
  },
  clear(): void {
    reduxStorage.delete(PREFERRED_KEY);
  },
};
