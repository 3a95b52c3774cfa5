import { clearPartyServices, clearReceptionServices, setPartyServices, setReceptionServices } from '@/core/services';
import { ServiceRegistry } from './serviceRegistry';

afterEach(() => {
  clearPartyServices();
  clearReceptionServices();
});

it('knows which mode runs, and forgets both without ending anything', async () => {
  const registry = new ServiceRegistry();
  const dispose = jest.fn();
  const modes = () => [registry.isReceptionMode(), registry.isPartyMode(), registry.isInitialized()];
  expect(modes()).toEqual([false, false, false]);
  setReceptionServices({ receptionService: { dispose } } as never);
  expect(modes()).toEqual([true, false, true]);
  setPartyServices({ cardService: { dispose } } as never);
  expect(modes()).toEqual([false, true, true]);
  await registry.reset();
  expect(modes()).toEqual([false, false, false]);
  expect(dispose).not.toHaveBeenCalled();
});

it('fails for services that are not there, or gives none to whoever prefers that', () => {
  expect(() => new ServiceRegistry().getPartyServices()).toThrow('Party services not initialized');
  const lenient = new ServiceRegistry({ throwOnMissingService: false });
  expect([lenient.getPartyServices(), lenient.getReceptionServices()]).toEqual([{}, {}]);
});
