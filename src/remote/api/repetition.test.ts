import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { SettingsModel } from '@/data/records/device/settings';
import { createRemoteService, type RemoteService, setRemoteService } from '@/remote/service';
import { startTestRemote } from '@/remote/testing/testRemote';
import { isVerdict } from '@/remote/verdict';
import { type Backend, startBackend } from '../../../tools/backend/server';

/** What the server has done, whatever it was asked. */
let done: string[];
beforeEach(() => {
  done = [];
});

const work = ({ name }: { name: string }) => ({ work: done.push(name) });
const handlers = {
  'Cards.pay': work,
  'Cards.paySend': work,
  'CardMaster.orderCreateWithPayment': work,
  'Offer.notified': work,
  'Accounts.otp': work,
  'Brands.api': work,
};
const start = () => startTestRemote({ world: [], handlers });

const LOST = { kind: 'drop', when: 'after' } as const;
const retry = { maxRetries: 3, backoff: () => 0 };
const transfer = { cardId: 'c1', amount: 5, toCardId: 'c2' };
/** Others hear nothing of who calls, and this one wants to hear something. */
const forOthers = { retry, skipAppAuth: true, headers: { 'x-orvik-signature': 's' } };
const raw = (method: string, idempotencyKey?: string) => (service: RemoteService, host: string) =>
  service.callRaw({ method, uri: `${host}/brands/tea/cups`, idempotencyKey }, host ? forOthers : { retry });

describe('when the answer is lost', () => {
  it.each<{ what: string; ask: (service: RemoteService) => Promise<unknown>; sent: number; works: number }>([
    { what: 'news', ask: (it) => it.call('Offer', 'notified', {}, { retry }), sent: 2, works: 2 },
    { what: 'a transfer', ask: (it) => it.call('Cards', 'paySend', transfer, { retry }), sent: 2, works: 1 },
    {
      what: 'an order that is paid already',
      ask: (it) => it.call('CardMaster', 'orderCreateWithPayment', { masterId: 'm1' }, { retry }),
      sent: 2,
      works: 1,
    },
    { what: 'a payment', ask: (it) => it.call('Cards', 'pay', { masterId: 'm1' }, { retry }), sent: 1, works: 1 },
    { what: 'what a page asks', ask: (it) => raw('GET')(it, ''), sent: 2, works: 2 },
    { what: 'what a page has done', ask: (it) => raw('POST')(it, ''), sent: 2, works: 1 },
  ])('$what is sent $sent times and done $works times', async ({ ask, sent, works }) => {
    const { service, backend } = await start();
    backend.faults.add({ times: 1, fault: LOST });
    await Promise.allSettled([ask(service)]);
    expect([backend.received().length, done.length]).toEqual([sent, works]);
  });

  it.each<{ what: string; ask: ReturnType<typeof raw>; sent: number }>([
    { what: 'a question', ask: raw('GET'), sent: 2 },
    { what: 'work', ask: raw('POST'), sent: 1 },
    { what: 'work that its sender has named', ask: raw('POST', 'cup-1'), sent: 2 },
  ])('somebody else’s server gets $what $sent times', async ({ ask, sent }) => {
    const { service } = await start();
    const other: Backend = await startBackend({ world: [], handlers });
    try {
      other.faults.add({ times: 1, fault: LOST });
      await Promise.allSettled([ask(service, other.url)]);
      expect(other.received()).toHaveLength(sent);
    } finally {
      await other.close();
    }
  });

  it('the same request is the same try after a restart, and a new one once it was answered', async () => {
    const { service, settings, backend } = await start();
    backend.faults.add({ times: 1, fault: LOST });
    await expect(service.call('Cards', 'paySend', transfer, { retry: false })).rejects.toThrow();
    const restarted = await createRemoteService(settings);
    setRemoteService(restarted);
    await restarted.call('Cards', 'paySend', { ...transfer, amount: 7 });
    expect(await restarted.call('Cards', 'paySend', transfer)).toEqual({ work: 1 });
    expect(await restarted.call('Cards', 'paySend', transfer)).toEqual({ work: 3 });
  });

  it('the same request is the same try after an update of the app', async () => {
    const { service, backend } = await start();
    const note = 'unanswered_c9elGwC4xQsDRAZWarrDoepfqOPTh6VVJ0EwGLXJmqw';
    openStore(MMKV_INSTANCE_IDS.DEFERRED_OPERATIONS).set(note, 'first-try');
    await service.call('Cards', 'paySend', transfer);
    expect(backend.received()[0]?.headers['idempotency-key']).toBe('first-try');
  });

  it('whoever comes back minutes later wants a new code, and no new transfer', async () => {
    const { service, backend } = await start();
    const later = Date.now() + 6 * 60_000;
    for (const [group, name] of [
      ['Accounts', 'otp'],
      ['Cards', 'paySend'],
    ] as const) {
      const ask = () => service.call(group, name, transfer, { retry: false });
      backend.faults.add({ times: 1, fault: LOST });
      await expect(ask()).rejects.toThrow();
      await ask();
      backend.faults.add({ times: 1, fault: LOST });
      await expect(ask()).rejects.toThrow();
      const now = jest.spyOn(Date, 'now').mockReturnValue(later);
      await ask();
      now.mockRestore();
    }
    expect(done).toEqual(['Accounts.otp', 'Accounts.otp', 'Accounts.otp', 'Cards.paySend', 'Cards.paySend']);
  });

  it('a sign-in that has ended meanwhile says nothing of the first try, now or after a restart', async () => {
    const { service, settings, backend } = await start();
    const endSignIn = () => backend.faults.add({ call: 'Cards.paySend', fault: { kind: 'status', status: 401 } });
    backend.faults.add({ times: 1, fault: LOST });
    const sent = service.call('Cards', 'paySend', transfer, { retry: { ...retry, onRetry: endSignIn } });
    expect(isVerdict(await sent.catch((cause: unknown) => cause))).toBe(false);
    const restarted = await createRemoteService(settings);
    setRemoteService(restarted);
    const again = await restarted.call('Cards', 'paySend', transfer).catch((cause: unknown) => cause);
    expect([isVerdict(again), again]).toMatchObject([false, { code: 'processing' }]);
    // Nothing was sent before: this one is refused.
    const other = await restarted
      .call('Cards', 'paySend', { amount: 7, cardId: 'c1' })
      .catch((cause: unknown) => cause);
    expect(isVerdict(other)).toBe(true);
    backend.faults.clear();
    expect(await restarted.call('Cards', 'paySend', transfer)).toEqual({ work: 1 });
  });
});

it('lets no settings of the server loosen the rule', async () => {
  const { service, settings, database, backend } = await start();
  const pay = { uri: 'cardmasters/{masterId}/payments', method: 'POST', repeat: 'free' };
  database.write(() => {
    database.delete(database.objects('Settings'));
    SettingsModel.create(database, { kind: 'APIs', data: { host: { orvik: backend.url }, Cards: { pay } } });
  });
  await settings.loadAPIs();
  expect(settings.getAPIs()).toMatchObject({ Cards: { pay: { repeat: 'free' } } });
  backend.faults.add({ times: 1, fault: LOST });
  await expect(service.call('Cards', 'pay', { masterId: 'm1' }, { retry })).rejects.toThrow();
  expect(done).toHaveLength(1);
});
