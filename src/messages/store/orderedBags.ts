/**
 * Empties the bag that a message keeps when the phone hears only later that its order stands: whoever kept the bag
 * is gone by then, and what is left in it would be ordered again.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getField, getText, getValue, isObject, type PlainObject } from '@/core/util/objects';
import type { MessageRepositoryService } from '../messageRepository';

const log = logger('MessageBags');

const isOrdered = (bag: unknown, name: string): bag is PlainObject =>
  isObject(bag) && getText(bag, 'name') === name && Boolean(getField(bag, 'items', 'list')?.length);

/** Until the returned function is called. */
export const followOrderedBags = (bus: EventBus, messages: MessageRepositoryService): (() => void) =>
  bus.on<string>(Events.CHECKOUT_COMPLETED, async (order: unknown) => {
    const [cardId, name] = [getText(order, 'cardId'), getText(order, 'bagName')];
    if (!cardId || !name) return;
    try {
      const kept = await messages.findWhere('cardId == $0 && _localStates CONTAINS $1', cardId, name);
      for (const { id, localStates } of kept) {
        if (!isOrdered(getValue(localStates, 'bag'), name)) continue;
        await messages.saveStates(id, ({ bag, ...states }) => {
          const currency = getField(bag, 'currency', 'object');
          return { ...states, bag: isOrdered(bag, name) ? { name, currency, items: [] } : bag };
        });
      }
    } catch (cause) {
      log.error('An ordered bag stays full', { cardId, name }, cause);
    }
  });
