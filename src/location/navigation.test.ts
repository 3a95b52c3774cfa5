import { cacheStorage, reduxStorage } from '@/core/storage/stores';
import { links } from '@/platform/links';
import { standIns } from '@/platform/standIns';
import { FallbackProvider } from './geocoding/services/base';
import type { ETAResult } from './geocoding/types';
import { createLocationService } from './locationService';
import { getNavigationUrl, mapAppStorage } from './mapApps';
import {
  createNavigationService,
  disposeNavigationService,
  getNavigationService,
  type NavigationService,
} from './navigation';
import { GeocodingRemoteAdapter } from './providers/geocodingAdapter';
import { createProviderRegistryManager } from './providers/registry/registryManager';
import type { Position } from './types';

const PLACE = { lat: 1.3, lng: 103.85 };

afterEach(() => {
  jest.restoreAllMocks();
  standIns.reset();
  reduxStorage.clearAll();
  cacheStorage.clearAll();
  disposeNavigationService();
});

it.each([
  ['apple-maps', 'cycling', 'http://maps.apple.com/?daddr=1.3,103.85&dirflg=d'],
  ['apple-maps', 'transit', 'http://maps.apple.com/?daddr=1.3,103.85&dirflg=r'],
  ['google-maps', 'transit', 'google.navigation:q=1.3,103.85&mode=d'],
  ['google-maps', 'walking', 'google.navigation:q=1.3,103.85&mode=w'],
  ['waze', undefined, 'https://waze.com/ul?ll=1.3,103.85&navigate=yes'],
  ['here-maps', 'walking', 'https://share.here.com/r/1.3,103.85/navigate?t=pedestrian'],
  ['gaode-maps', 'driving', 'https://uri.amap.com/navigation?to=103.85,1.3&mode=car'],
  ['uber', undefined, 'uber://?action=setPickup&dropoff[latitude]=1.3&dropoff[longitude]=103.85'],
  ['unknown', undefined, 'google.navigation:q=1.3,103.85&mode=d'],
])('opens %s for %s by %s', (app, mode, url) => expect(getNavigationUrl(PLACE, app, mode)).toBe(url));

describe('directions', () => {
  const service = createNavigationService({ getCurrentPosition: async () => PLACE });
  const opened = () => standIns.openedLinks.map((url) => url.split('?')[0]);

  it('open in the first app that takes them', async () => {
    await service.openInMaps(PLACE);
    standIns.installScheme('google.navigation:');
    await service.openInMaps(PLACE);
    mapAppStorage.setPreferred('gaode-maps');
    await service.openInMaps(PLACE);
    await service.openInMaps(PLACE, { provider: 'apple-maps' });
    expect(opened()).toEqual([
      'https://waze.com/ul',
      'google.navigation:q=1.3,103.85&mode=d',
      'https://uri.amap.com/navigation',
      'http://maps.apple.com/',
    ]);
  });

  it('name every app that was tried in vain', async () => {
    jest.spyOn(links, 'canOpen').mockRejectedValue(new Error('No'));
    await expect(service.openInMaps(PLACE, { provider: 'gaode-maps' })).rejects.toThrow(
      'Cannot open any navigation app. Tried: gaode-maps, google-maps, apple-maps, waze, citymapper',
    );
  });

  it('are offered in the installed apps, or in the usual one', async () => {
    expect(await service.getInstalledProviders()).toEqual(['google-maps']);
    standIns.installScheme('androidamap:');
    expect(await service.getInstalledProviders()).toEqual(['gaode-maps']);
  });

  it('remember no app but the three that a person can choose', () => {
    mapAppStorage.setPreferred('waze');
    expect(mapAppStorage.getPreferred()).toBeNull();
  });
});

describe('the travel time', () => {
  /** Knows a route of ten minutes, until it knows none. */
  class Router extends FallbackProvider {
    asked = 0;
    duration = 600;
    isEstimate = false;
    override supportsETA(): boolean {
      return true;
    }
    override async calculateETA(destination: Position): Promise<ETAResult> {
      this.asked += 1;
      return {
        destination,
        mode: 'driving',
        duration: this.duration,
        distance: 5000,
        timestamp: 0,
        isEstimate: this.isEstimate,
      };
    }
  }
  /** So many metres south of the place. */
  const south = (metres: number) => ({ ...PLACE, lat: PLACE.lat - metres / 111_194.93 });

  let position: Position | null;
  let router: Router;
  let service: NavigationService;

  beforeEach(() => {
    position = south(1390);
    router = new Router();
    const registryManager = createProviderRegistryManager();
    const register = (name: string, priority: number, geocoder: FallbackProvider) =>
      registryManager.getRemoteRegistry().register({
        name,
        priority,
        subcategory: 'geocoding',
        factory: () => new GeocodingRemoteAdapter(geocoder, registryManager.getSharedUtilities()),
      });
    register('router', 2, router);
    register('fallback', 1, new FallbackProvider());
    const getCurrentPosition = async () => {
      if (!position) throw new Error('No position');
      return position;
    };
    service = createNavigationService({ getCurrentPosition }, registryManager);
  });

  it('comes from a service that knows routes, once for each place of departure', async () => {
    expect(await service.getETA(PLACE)).toMatchObject({ duration: 600, distance: 5000, atPlace: false });
    position = south(1385);
    await service.getETA(PLACE);
    expect(router.asked).toBe(1);
    position = south(1370);
    await service.getETA(PLACE);
    expect(router.asked).toBe(2);
  });

  it.each([
    { why: 'no service knows a route', answer: { duration: 0 } },
    { why: 'a service has only guessed', answer: { isEstimate: true } },
  ])('is estimated along the straight line where $why, each time anew', async ({ answer }) => {
    Object.assign(router, answer);
    expect(await service.getETA(PLACE)).toMatchObject({ duration: 100, mode: 'driving' });
    position = south(140);
    expect(await service.getETA(PLACE, 'walking')).toMatchObject({ duration: 100, atPlace: true });
    expect(router.asked).toBe(2);
  });

  it('begins where the caller knows the person to be, without a wait for the phone', async () => {
    service = createNavigationService({ getCurrentPosition: () => new Promise(() => undefined) });
    expect(await service.getETA(PLACE, 'driving', south(1385))).toMatchObject({ duration: 100, atPlace: false });
  });

  it('is that of ten kilometres for somebody who could be anywhere', async () => {
    position = null;
    const answers = await service.getBatchETAs([PLACE, PLACE], 'walking');
    expect(answers).toEqual(
      Array(2).fill(expect.objectContaining({ duration: 7143, distance: 10_000, atPlace: false })),
    );
  });

  it.each([
    { distance: 399, mode: 'walking', atPlace: true },
    { distance: 400, mode: 'walking', atPlace: false },
    { distance: 401, mode: 'driving', atPlace: false },
  ])('of $distance m is for $mode, there already: $atPlace', ({ distance, mode, atPlace }) => {
    expect([service.getOptimalTransportMode(distance), service.isAtPlace(distance)]).toEqual([mode, atPlace]);
  });
});

it('draws the box around a circle', () => {
  const service = createNavigationService({ getCurrentPosition: async () => PLACE });
  const { north, south, east, west } = service.calculateBounds({ lat: 60, lng: 10 }, 111_194.93);
  expect([north, south, east, west].map((degrees) => Math.round(degrees * 1000))).toEqual([61000, 59000, 12000, 8000]);
});

it('has one navigation service in the signed-in mode, and none before it', async () => {
  await expect(getNavigationService()).rejects.toThrow('Party services not initialized');
  const locationService = createLocationService();
  const service = await getNavigationService(locationService, createProviderRegistryManager());
  expect(await getNavigationService()).toBe(service);
  disposeNavigationService();
  await expect(getNavigationService()).rejects.toThrow('Party services not initialized');
});
