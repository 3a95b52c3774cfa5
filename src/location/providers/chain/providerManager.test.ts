import { AppError } from '@/core/errors/appError';
import { NETWORK, PROVIDER, Service } from '@/core/errors/codes';
import { ProviderPurpose } from './baseProvider';
import { ProviderManager, type ProviderManagerOptions } from './providerManager';

interface Payer {
  name: string;
  isAvailable(): Promise<boolean>;
  dispose(): Promise<void>;
}

class PaymentManager extends ProviderManager<Payer> {
  constructor(options?: ProviderManagerOptions<Payer>) {
    super(options);
    for (const [priority, name] of ['D', 'B', 'A'].entries()) this.add(name, priority);
  }
  add(name: string, priority: number, isAvailable = true, regions?: string[]): void {
    const payer = { name, isAvailable: async () => isAvailable, dispose: async () => undefined };
    this.registry.register({ name, priority, regions, factory: () => payer });
  }
  getManagerType(): ProviderPurpose {
    return ProviderPurpose.PAYMENT;
  }
  protected override detectRegion(): string {
    return 'SG';
  }
}

it('asks the preferred provider first, then the fallbacks, then everybody else', async () => {
  const manager = new PaymentManager({ preferredProvider: 'B', fallbackChain: ['C', 'A'] });
  expect(manager.getProviderChain()).toEqual(['B', 'C', 'A', 'D']);
  const regional = new PaymentManager({ enableRegionalOptimization: true, fallbackChain: ['E'] });
  regional.add('E', 0, true, ['MY']);
  expect(regional.getProviderChain()).toEqual(['D', 'B', 'A', 'E']);
});

it.each([
  { why: 'goes on after a failure that may pass', failure: new Error('busy'), asked: ['D', 'B'], isDone: true },
  {
    why: 'goes on when the network lies below a failure',
    failure: new AppError({
      code: Service.PAYMENT.PAYMENT_FAILED,
      cause: new AppError({ code: NETWORK.NETWORK_TIMEOUT }),
    }),
    asked: ['D', 'B'],
    isDone: true,
  },
  {
    why: 'ends with a refusal, which another provider must not overrule',
    failure: new AppError({ code: Service.PAYMENT.PAYMENT_DECLINED }),
    asked: ['D'],
    isDone: false,
  },
])('$why', async ({ failure, asked, isDone }) => {
  const names: string[] = [];
  const result = await new PaymentManager().executeWithResult(async ({ name }) => {
    names.push(name);
    if (name === 'D') throw failure;
    return name;
  });
  expect(names).toEqual(asked);
  expect(result).toMatchObject(isDone ? { success: true, data: 'B' } : { success: false, error: failure });
});

it('fails when nobody can be asked', async () => {
  const manager = new PaymentManager();
  for (const [priority, name] of ['D', 'B', 'A'].entries()) manager.add(name, priority, false);
  const pay = () => manager.executeWithFallback(async ({ name }) => name);
  await expect(pay()).rejects.toMatchObject({
    code: PROVIDER.PROVIDER_UNAVAILABLE,
    message: 'All providers failed. Last error: Unknown error',
    details: { category: 'payment' },
  });
  expect(await manager.performHealthChecks()).toMatchObject([{ provider: 'D', status: 'unavailable' }, {}, {}]);
  await manager.dispose();
  await expect(pay()).rejects.toThrow('No providers available for operation');
});

it('refuses a priority below zero', () => {
  expect(() => new PaymentManager().add('X', -1)).toThrow('Provider priority must be a non-negative number');
});
