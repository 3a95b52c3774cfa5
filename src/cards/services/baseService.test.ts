import { BaseService } from './baseService';

class LateService extends BaseService {
  begin = jest.fn<Promise<void>, []>();
  override onLazyInitialize = () => this.begin();
  constructor(timeoutMs?: number) {
    super();
    this.enableLazyInit(timeoutMs);
  }
  use = () => this.ensureInitialized();
  check = (id: unknown) => this.validateId(id, 'card');
  answer = (data: string) => this.createResponse(data);
}

it('begins once for all who need it, and again after a failure', async () => {
  const service = new LateService();
  service.begin.mockRejectedValueOnce(new Error('full')).mockResolvedValue();
  await Promise.all([service.use(), service.use()].map((use) => expect(use).rejects.toThrow('full')));
  await service.use();
  await service.use();
  expect(service.begin).toHaveBeenCalledTimes(2);
});

it('waits no longer than it may', async () => {
  const service = new LateService(5);
  service.begin.mockReturnValue(new Promise(() => undefined));
  await expect(service.use()).rejects.toThrow('Initialization timeout (5ms)');
});

it('refuses what is no id', () => {
  const service = new LateService();
  for (const id of ['', undefined, 42]) {
    expect(() => service.check(id)).toThrow(expect.objectContaining({ details: { field: 'cardId', value: id } }));
  }
  expect(service.answer('card')).toEqual({ data: 'card', success: true });
});
