import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { AnalyticsRemoteAdapter } from '../analyticsAdapter';
import { GeocodingRemoteAdapter } from '../geocodingAdapter';
import { registerAnalyticsProviders, registerGeocodingProviders } from './registration';
import { createProviderRegistryManager } from './registryManager';

function startRegistry() {
  const manager = createProviderRegistryManager();
  registerGeocodingProviders(manager);
  registerAnalyticsProviders(manager);
  return manager.getRemoteRegistry();
}

afterEach(clearPartyServices);

it('builds a geocoder with the given key or, without one, with that of the settings', () => {
  const registry = startRegistry();
  expect(registry.getPrioritizedProviders('geocoding')).toEqual(['google', 'here', 'gaode', 'fallback']);
  expect(registry.getDefaultProvider('geocoding')).toBe('google');
  expect(registry.getProvider('google', { appKey: '' })).toBeNull();
  expect(registry.getProvider('fallback')).not.toBeNull();

  // The keys have arrived with the first synchronisation, after the start.
  const providers = { google: { appKey: 'g' }, here: { appKey: 'h' } };
  setPartyServices({ settingsService: { getApp: () => ({ providers }) } } as unknown as PartyServices);
  const keyOf = (name: string, config?: Record<string, unknown>) => {
    const provider = registry.getProvider(name, config);
    return provider instanceof GeocodingRemoteAdapter ? provider.getGeocodingProvider().apiKey : null;
  };
  expect(keyOf('google', { appKey: '' })).toBe('g');
  expect(keyOf('here', { appKey: 'mine' })).toBe('mine');
  expect(keyOf('gaode')).toBeNull();
});

describe('analytics', () => {
  const event = (name: string) => ({ name });

  function startAnalytics(config = {}): AnalyticsRemoteAdapter {
    const adapter = startRegistry().getProvider('firebase', config);
    if (!(adapter instanceof AnalyticsRemoteAdapter)) throw new Error('No analytics');
    return adapter;
  }

  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  it('hands a full buffer on, and every half minute what there is', async () => {
    const adapter = startAnalytics({ bufferSize: 2 });
    expect(await adapter.trackEvent(event('open'))).toEqual({ success: true, bufferedEvents: 1 });
    expect(await adapter.trackEvent(event('close'))).toEqual({ success: true, bufferedEvents: 0 });
    expect(await adapter.trackBatch(['a', 'b', 'c'].map(event))).toEqual({ success: true, bufferedEvents: 3 });
    await jest.advanceTimersByTimeAsync(30_000);
    expect(adapter.getBufferStatus()).toEqual({ size: 0, maxSize: 2, isEnabled: true });
    await adapter.dispose();
    expect(jest.getTimerCount()).toBe(0);
  });

  it('answers a failure instead of throwing it', async () => {
    const adapter = startAnalytics({ enableBuffering: false });
    expect(await adapter.processAnalyticsRequest({ type: 'batch', events: [] })).toEqual({
      success: false,
      error: '[firebase] Events array is required for batch operation',
    });
    expect(await adapter.processAnalyticsRequest()).toEqual({ success: false, error: 'Input data is required' });
    expect(await adapter.processAnalyticsRequest({ type: 'track', event: event('open') })).toEqual({
      success: true,
      eventsProcessed: 1,
    });
  });
});
