/**
 * Bags of whose order the phone hears by synchronisation alone: it was paid after a sign-out, or on another phone
 * that has ended since.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getValue, objectsIn } from '@/core/util/objects';
import { isDoneWithin } from '@/core/util/timing';
import { type WidgetDataRepositoryService, WidgetDataType } from '@/data/repositories/widgetData';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine } from '@/remote/sync/models/models';
import { bringsBags } from '@/shared/bag/bagService';
import type { Bag } from './bag';
import { beganAt, leftBy } from './bag/ordered';
import type { BagService } from './bagService';

const log = logger('OrderedBags');

const PATIENCE_MS = 3000;

type OrderRecords = Pick<WidgetDataRepositoryService, 'findByKey'>;
type Bags = Pick<BagService, 'emptyOrdered'>;
type ShownBag = Pick<Bag, 'cardId' | 'items'>;

/** The lines of all orders of a card. One that doesn't say when it came into the bag could be of any of them. */
async function readOrdered(records: OrderRecords) {
  const found = await records.findByKey(WidgetDataType.ORDER);
  return found.map(({ cardId, data }) => {
    const lines = objectsIn(getValue(data, 'orders')).flatMap(({ items }) => objectsIn(items));
    return { cardId, lines: lines.filter((line) => beganAt(line)) };
  });
}

async function emptyOrderedBags(records: OrderRecords, bags: Bags): Promise<void> {
  for (const { cardId, lines } of await readOrdered(records)) await bags.emptyOrdered(cardId, lines);
}

/** Whether orders have taken all of it by now, whichever phone has sent them. */
export async function isOrdered({ cardId, items }: ShownBag, records: OrderRecords) {
  const known = (await readOrdered(records)).find((one) => one.cardId === cardId);
  const left = leftBy(known?.lines ?? []);
  return items.every((line) => line.injected || left(line) === 0);
}

/** What other phones have put into bags and ordered, as long as somebody can be asked to wait. */
export async function hearOfBags(): Promise<void> {
  if (!NetworkMonitor.isNetworkAvailable()) return;
  try {
    await isDoneWithin(PATIENCE_MS, getSyncEngine().sync('WidgetData', { force: true }));
  } catch (cause) {
    log.warn('Nobody knows what other phones have done with their bags', {}, cause);
  }
}

/** Whoever is about to order hears first what another phone has ordered. */
export async function hearOfOrders(records: OrderRecords, bags: Bags): Promise<void> {
  await hearOfBags();
  try {
    await emptyOrderedBags(records, bags);
  } catch (cause) {
    log.warn('Ordered bags stay full', {}, cause);
  }
}

interface Sources {
  readonly eventEmitter: EventBus;
  readonly widgetDataRepository: OrderRecords;
  readonly bagService: Bags;
}

/** Answers what ends it. */
export function followOrders({ eventEmitter, widgetDataRepository, bagService }: Sources): () => void {
  // The person may sign out meanwhile, and the next synchronisation looks again.
  const tryToLook = () =>
    emptyOrderedBags(widgetDataRepository, bagService).catch((cause: unknown) =>
      log.warn('Ordered bags stay full', {}, cause),
    );
  void tryToLook();
  return eventEmitter.on(Events.SYNC_MODEL_COMPLETED, (synchronised) => void (bringsBags(synchronised) && tryToLook()));
}
