import { standIns } from '@/platform/standIns';
import { stripe } from '@/platform/stripe';

const merchant = (stripeAccount: string) => ({ publishableKey: 'pk_test', stripeAccount });
const pay = (account: string) => stripe.use(merchant(account), (session) => session.confirm(account, 'Card'));
const settled = () => new Promise<void>((resolve) => process.nextTick(resolve));

beforeEach(() => jest.useFakeTimers({ doNotFake: ['nextTick'] }));
afterEach(() => {
  standIns.reset();
  jest.useRealTimers();
});

it('works for one merchant at a time, and for the next however the last one fared', async () => {
  standIns.playPayments({ answer: 'ask' });
  const first = pay('café').catch(({ code }) => code);
  const second = pay('books');
  await settled();
  expect(standIns.merchantsPaid).toEqual([merchant('café')]);
  standIns.answerBank('cancel');
  expect(await first).toBe('Canceled');
  await settled();
  standIns.answerBank('accept');
  expect([await second, standIns.merchantsPaid.at(-1)]).toEqual(['succeeded', merchant('books')]);
});

it('gives up on who never comes back, so that others can pay', async () => {
  standIns.playPayments({ answer: 'never' });
  const lost = pay('café').catch(({ code }) => code);
  const next = pay('books');
  await settled();
  standIns.playPayments({ answer: 'accept', delay: 2000 });
  await jest.advanceTimersByTimeAsync(299_000);
  expect(standIns.merchantsPaid).toHaveLength(1);
  await jest.advanceTimersByTimeAsync(3000);
  expect([await lost, await next]).toEqual(['Timeout', 'succeeded']);
});
