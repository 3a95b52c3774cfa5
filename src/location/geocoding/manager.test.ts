import { LOCATION } from '@/core/errors/codes';
import { setLogOutput } from '@/core/log/logger';
import * as timing from '@/core/util/timing';
import { mapSettings } from '../../../tools/backend/geocoding/services';
import { type Backend, startBackend } from '../../../tools/backend/server';
import { registerGeocodingProviders } from '../providers/registry/registration';
import { createProviderRegistryManager } from '../providers/registry/registryManager';
import { GeocodingManager } from './manager';
import { getProviderPriority } from './priorities';

const TIONG_BAHRU = { lat: 1.2853, lng: 103.8321 };
const TEA = { id: 'a', description: 'Tea', provider: 'google' };

let backend: Backend;

beforeEach(async () => {
  backend = await startBackend();
  jest.spyOn(timing, 'delay').mockResolvedValue();
});
afterEach(async () => {
  jest.restoreAllMocks();
  setLogOutput(null);
  await backend.close();
});

/** A manager as the signed-in mode has it, with the keys of these services. */
function startManager(...services: string[]): GeocodingManager {
  const registryManager = createProviderRegistryManager();
  registerGeocodingProviders(registryManager);
  const all = mapSettings(backend.url);
  const providerConfigs = Object.fromEntries(services.map((name) => [name, all[name]]));
  return new GeocodingManager({ registryManager, providerConfigs });
}

const break_ = (call: string) => backend.faults.add({ call, fault: { kind: 'status', status: 404 } });

const asked = () => backend.received().map(({ name }) => name.split('.')[0]);

it.each([
  ['geocoding', 'hk', ['google', 'here', 'fallback']],
  ['geocoding', 'CN', ['gaode', 'here', 'google', 'fallback']],
  ['geocoding', 'MO', ['here', 'google', 'fallback']],
  ['autocomplete', 'DE', ['here', 'google']],
] as const)('asks for %s in %s in this order: %j', (kind, country, order) => {
  expect(getProviderPriority(kind, country)).toEqual(order);
});

describe('a request', () => {
  it('goes on to the next service until one answers, in the end to the one of last resort', async () => {
    const manager = startManager('google', 'here');
    expect(await manager.geocodePosition(TIONG_BAHRU)).toMatchObject({ provider: 'google' });
    break_('google');
    expect(await manager.geocodePosition(TIONG_BAHRU)).toMatchObject({ provider: 'here' });
    break_('here');
    expect(await manager.geocodePosition(TIONG_BAHRU)).toMatchObject({
      provider: 'fallback',
      address: { formatted: '1.2853, 103.8321' },
    });
    expect(asked()).toEqual(['google', 'google', 'here', 'google', 'here']);
  });

  it('passes over a service without a key', async () => {
    expect(await startManager('here').geocodePosition(TIONG_BAHRU)).toMatchObject({ provider: 'here' });
  });

  it('takes the second empty list of suggestions for the answer', async () => {
    const manager = startManager('gaode', 'google', 'here');
    expect(await manager.autocomplete('nowhere', 's1', { countries: ['CN'] })).toEqual([]);
    expect(asked()).toEqual(['gaode', 'google']);
  });

  it('answers an empty list rather than an earlier failure, and fails when nobody answers', async () => {
    const manager = startManager('google', 'here');
    break_('google');
    expect(await manager.autocomplete('nowhere', 's1', { countries: ['SG'] })).toEqual([]);
    break_('here');
    await expect(manager.autocomplete('tea', 's1', { countries: ['SG'] })).rejects.toMatchObject({
      // Nobody has said anything of the address.
      code: LOCATION.LOCATION_NETWORK_ERROR,
      message: 'Unable to retrieve address details. Please try again.',
    });
    const alone = new GeocodingManager();
    await expect(alone.autocomplete('tea', 's1')).rejects.toThrow('No geocoding providers available');
  });

  it('asks for the details where the suggestion came from, in the same session', async () => {
    const manager = startManager('google', 'here');
    const [suggestion] = await manager.autocomplete('Tiong Bahru', 's1', { countries: ['DE', 'SG'] });
    expect(suggestion).toMatchObject({ provider: 'here' });
    const metadata = { ...suggestion?.metadata, originProvider: suggestion?.provider };
    expect(await manager.getPlaceDetails(suggestion?.id ?? '', 's1', metadata)).toMatchObject({ country: 'SG' });
    expect(asked()).toEqual(['here', 'here']);

    await manager.autocomplete('Tiong Bahru', 's2', { countries: ['SG'] });
    expect(backend.received('google.autoCompleteAPI')[0]?.fields.sessiontoken).toBe('s2');
  });
});

it.each([
  { query: 'asakusa', countries: ['JP'], language: 'ja' },
  { query: 'asakusa', countries: ['kr'], language: 'ko' },
  { query: 'asakusa', countries: undefined, language: 'en' },
  { query: '浅草', countries: ['CN'], language: 'zh-Hans' },
])('suggests for "$query" in $countries in the language $language', async ({ query, countries, language }) => {
  const manager = startManager('google');
  const suggestions = await manager.autocomplete(query, 's1', { countries });
  expect(backend.received()[0]?.fields.language).toBe(language);
  for (const { metadata } of suggestions) expect(metadata).toMatchObject({ language, reference: expect.any(String) });
});

it('cleans up suggestions: no repetitions, the nearest first, those without a distance last', () => {
  const list = [
    { ...TEA, description: 'unknown' },
    { ...TEA, id: 'b', distance: 9 },
    { ...TEA, distance: 1 },
    { ...TEA, id: 'c', distance: 3 },
  ];
  const manager = new GeocodingManager();
  const cleaned = manager.preprocessSuggestions(list, { filterDuplicates: true, sortByDistance: true });
  expect(cleaned).toEqual([list[3], list[1], list[0]]);
  expect(manager.preprocessSuggestions(list)).toEqual(list);
});
