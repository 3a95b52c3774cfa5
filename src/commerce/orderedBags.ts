/**
 * Bags of whose order the phone hears by synchronisation alone: it was paid after a sign-out, or on another phone
 * that has ended since.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import { type WidgetDataRepositoryService, WidgetDataType } from '@/data/repositories/widgetData';
import { bringsBags } from '@/shared/bag/bagService';
import type { BagItem } from './bagRecord';
import type { BagService } from './bagService';

const log = logger('OrderedBags');

const keyOf = ({ id, quantity, modifiedAt }: PlainObject): string => JSON.stringify([id, quantity, modifiedAt]);

/**
 * Whether a line of a bag is among those that were ordered. An order takes them over as they are, with the moment of
 * their last change: the same thing again is another.
 */
export function linesOf(orders: readonly PlainObject[]): (line: BagItem) => boolean {
  const ordered = new Set(orders.flatMap(({ items }) => objectsIn(items)).map(keyOf));
  return (line) => line.modifiedAt !== undefined && ordered.has(keyOf(line));
}

interface Sources {
  readonly eventEmitter: EventBus;
  readonly widgetDataRepository: Pick<WidgetDataRepositoryService, 'findByKey'>;
  readonly bagService: Pick<BagService, 'emptyOrdered'>;
}

/** Answers what ends it. */
export function followOrders({ eventEmitter, widgetDataRepository, bagService }: Sources): () => void {
  const look = async (): Promise<void> => {
    const records = await widgetDataRepository.findByKey(WidgetDataType.ORDER);
    const known = records.map(({ cardId, data }) => ({ cardId, orders: objectsIn(getValue(data, 'orders')) }));
    for (const { cardId, orders } of known) await bagService.emptyOrdered(cardId, orders);
  };
  // The person may sign out meanwhile, and the next synchronisation looks again.
  const tryToLook = () => look().catch((cause: unknown) => log.warn('Ordered bags stay full', {}, cause));
  void tryToLook();
  return eventEmitter.on(Events.SYNC_MODEL_COMPLETED, (synchronised) => void (bringsBags(synchronised) && tryToLook()));
}
