import { RemoteProviderRegistry } from './registries';
import {
  createProviderRegistryManager,
  createProviderRegistryManagerForTesting,
  ProviderRegistryManager,
} from './registryManager';
import type { LivingProvider } from './shelf';

const GEOCODING = 'geocoding';

let manager: ProviderRegistryManager;
let disposed: string[];

beforeEach(() => {
  manager = createProviderRegistryManager();
  disposed = [];
});

const provider = (name: string, isAvailable: () => Promise<boolean> = async () => true): LivingProvider => ({
  isAvailable,
  dispose: async () => void disposed.push(name),
});

function register(name: string, priority = 1, isAvailable?: () => Promise<boolean>) {
  const factory = jest.fn(() => provider(name, isAvailable));
  manager.getRemoteRegistry().register({ name, priority, subcategory: GEOCODING, factory });
  return factory;
}

it('builds a provider once, with the configuration of the first who asks, and again after an eviction', () => {
  const factory = register('here');
  const registry = manager.getRemoteRegistry();
  const first = registry.getProvider('here', { appKey: 'a' });
  expect(registry.getProvider('here', { appKey: 'b' })).toBe(first);
  expect(factory.mock.calls).toEqual([[{ appKey: 'a' }]]);
  registry.evictProvider('here');
  expect(disposed).toEqual(['here']);
  expect(registry.getProvider('here')).not.toBe(first);
  expect(registry.getProvider('nobody')).toBeNull();
});

it('tries again to build what failed before', () => {
  const factory = register('google').mockImplementationOnce(() => {
    throw new Error('no key');
  });
  expect(manager.findProvider('google')).toMatchObject({ category: 'remote', provider: null });
  expect(manager.findProvider('google')?.provider).not.toBeNull();
  expect(factory).toHaveBeenCalledTimes(2);
});

it('orders by priority, then by registration', () => {
  register('fallback', 999);
  register('here');
  register('gaode');
  register('google', 0);
  expect(manager.getRemoteRegistry().getPrioritizedProviders(GEOCODING)).toEqual([
    'google',
    'here',
    'gaode',
    'fallback',
  ]);
  expect(manager.getRemoteRegistry().getRegisteredProviders()).toEqual(['fallback', 'here', 'gaode', 'google']);
});

it('keeps providers of other platforms out of use', () => {
  const registry = manager.getNativeRegistry();
  const entry = { subcategory: 'map', priority: 1, isDefault: true, factory: () => provider('maps') };
  registry.register({ ...entry, name: 'apple-maps', supportedPlatforms: ['ios'] });
  registry.register({ ...entry, name: 'google-maps', supportedPlatforms: ['android', 'ios'] });
  expect(registry.getProvidersBySubcategory('map')).toEqual(['apple-maps', 'google-maps']);
  expect(registry.getPrioritizedProviders('map')).toEqual(['google-maps']);
  expect(registry.getDefaultProvider('map')).toBe('google-maps');
  expect(registry.getProvider('apple-maps')).toBeNull();
});

it.each([
  { available: 9, total: 10, status: 'healthy' },
  { available: 5, total: 10, status: 'degraded' },
  { available: 4, total: 10, status: 'unhealthy' },
  { available: 0, total: 0, status: 'unhealthy' },
])('is $status with $available of $total providers available', async ({ available, total, status }) => {
  for (let index = 0; index < total; index += 1) {
    register(`p${index}`, 1, async () => {
      if (index >= available) throw new Error('down');
      return true;
    });
  }
  const health = await manager.getSystemHealthStatus();
  expect(health).toMatchObject({
    overallStatus: status,
    summary: { totalProviders: total, availableProviders: available },
  });
  if (total > 0) expect(health.categories[0]?.providers[9]).toEqual({ name: 'p9', isAvailable: false, error: 'down' });
});

it('ends every provider at its shutdown, also when one of them fails to end', async () => {
  await manager.initialize();
  const registry = manager.getRemoteRegistry();
  register('a').mockReturnValueOnce({ ...provider('a'), dispose: () => Promise.reject(new Error('stuck')) });
  register('b');
  for (const name of ['a', 'b']) registry.getProvider(name);
  await manager.shutdown();
  expect(disposed).toEqual(['b']);
  expect(registry.getStatistics()).toMatchObject({ totalProviders: 2, activeInstances: 0 });
  expect(manager.isReady()).toBe(false);
});

it('stands over the registries that a test brings, and not without utilities', () => {
  const remote = new RemoteProviderRegistry();
  const own = createProviderRegistryManagerForTesting(new Map([['remote', remote]]));
  expect([own.getRemoteRegistry(), own.getRegistry('native')]).toEqual([remote, undefined]);
  expect(() => new ProviderRegistryManager()).toThrow('use createProviderRegistryManager() factory');
});
