import { AppError } from '@/core/errors/appError';
import { BaseBusinessService, BaseRepository, ServiceLifecycle } from './baseService';

class Service extends BaseBusinessService<string> {
  readonly steps: string[] = [];
  failure: Error | null = null;

  protected async onInitialize(config: string): Promise<void> {
    this.steps.push(config);
    if (this.failure) throw this.failure;
  }
  protected onDispose(): void {
    this.steps.push('disposed');
  }
  run = <T>(work: () => Promise<T>) => this.safeExecute(work, 'run');
  email = (value: unknown) => this.validateEmail(value);
}

let service: Service;
beforeEach(() => {
  service = new Service('Service');
});

it('starts once, also when asked again while starting', async () => {
  await Promise.all([service.initialize('first'), service.initialize('second')]);
  expect(service.steps).toEqual(['first']);
  expect(service.getHealth()).toMatchObject({ status: 'healthy', errorCount: 0, dependencies: [] });
});

it('is over after a failed start or its end', async () => {
  service.failure = new Error('no database');
  await expect(service.initialize('first')).rejects.toBe(service.failure);
  expect(service.lifecycle).toBe(ServiceLifecycle.ERROR);
  const unused = new Service('Unused');
  await unused.dispose();
  await unused.dispose();
  await unused.initialize('late');
  expect(unused.steps).toEqual(['disposed']);
});

it('runs work only while it is up, and counts what goes wrong', async () => {
  const work = jest.fn(async () => Promise.reject(new Error('broken')));
  await expect(service.run(work)).rejects.toThrow("Service 'Service' is not initialized. Current state: uninitialized");
  expect(work).not.toHaveBeenCalled();
  await service.initialize('');
  const cancelled = async () => Promise.reject(new AppError({ code: 'passkey_user_cancelled' }));
  await expect(service.run(cancelled)).rejects.toThrow();
  for (let count = 1; count <= 4; count++) await expect(service.run(work)).rejects.toThrow('broken');
  expect(service.getHealth()).toMatchObject({ status: 'healthy', errorCount: 4 });
  await expect(service.run(work)).rejects.toThrow('broken');
  expect(service.getHealth()).toMatchObject({ status: 'degraded', details: { lastError: 'broken' } });
  service.resetErrorCount();
  expect(service.isHealthy()).toBe(true);
});

it('takes an e-mail address between blanks, none with a blank in it', () => {
  expect(service.email(' me@orvik.example ')).toBe('me@orvik.example');
  for (const value of ['m e@orvik.example', 'me@orvik', '', 7]) expect(() => service.email(value)).toThrow();
});

it('looks several ids up in their order, without those it does not find', async () => {
  class Numbers extends BaseRepository<number> {
    protected onInitialize(): void {}
    protected onDispose(): void {}
    find = async () => [1, 2, 3];
    findById = async (id: string) => (await this.find()).find((number) => String(number) === id);
  }
  const numbers = new Numbers('Numbers');
  await numbers.initialize();
  expect(await numbers.findByIds(['3', 'x', '1'])).toEqual([3, 1]);
  expect(await numbers.count()).toBe(3);
});
