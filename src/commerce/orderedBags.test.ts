import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { settled } from '@/core/testing/until';
import { followOrders, isOrdered } from './orderedBags';

it('looks again for ordered bags after a look that a sign-out has cut short', async () => {
  const eventEmitter = new OrvikEventEmitter();
  const record = { cardId: 'card', data: { orders: [{ id: 'o1' }] } };
  const emptyOrdered = jest.fn().mockRejectedValueOnce(new Error('The person has left'));
  const stop = followOrders({
    eventEmitter,
    widgetDataRepository: { findByKey: async () => [record] as never },
    bagService: { emptyOrdered },
  });
  await settled();
  eventEmitter.emit(Events.SYNC_MODEL_COMPLETED, { models: ['WidgetData'], success: true });
  await settled();
  expect(emptyOrdered).toHaveBeenCalledTimes(2);
  stop();
});

it.each([
  { line: 'it', begunAt: '2026-01-02', isIt: true },
  { line: 'one to which more was added', begunAt: '2026-01-02', quantity: 3, isIt: false },
  { line: 'the same thing, put in later', begunAt: '2026-01-03', isIt: false },
  { line: 'what doesn’t say when it came in', begunAt: undefined, isIt: false },
])('knows whether a line is ordered: $line', async ({ begunAt, quantity = 1, isIt }) => {
  const items = ['2026-01-02', undefined].map((time) => ({ id: 'tea', quantity: 1, begunAt: time }));
  const records = { findByKey: async () => [{ cardId: 'card', data: { orders: [{ items }] } }] as never };
  const bag = { cardId: 'card', items: [{ id: 'tea', quantity, begunAt }] } as never;
  expect(await isOrdered(bag, records)).toBe(isIt);
});
