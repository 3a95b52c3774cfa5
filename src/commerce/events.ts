/** What happens to bags and orders. */
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';

/** A bag by its card and its name; `bagId` changes with each new bag of the name. */
interface BagEvent extends PlainObject {
  readonly cardId: string;
  readonly bagName: string;
  readonly bagId?: string;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.BAG_CREATED]: BagEvent;
    /** `quantity` was added, `itemTotalQuantity` is what there is now. Without `toast` nobody tells the person. */
    [Events.BAG_ITEM_ADDED]: BagEvent;
    [Events.BAG_ITEM_REMOVED]: BagEvent;
    [Events.BAG_ITEM_UPDATED]: BagEvent;
    [Events.BAG_CLEARED]: BagEvent;
  }
}
