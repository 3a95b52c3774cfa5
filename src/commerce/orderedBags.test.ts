import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { settled } from '@/core/testing/until';
import { followOrders } from './orderedBags';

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
