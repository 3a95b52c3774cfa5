/** Tells the others what has happened to a bag. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import { preloadImages } from '@/shared/ui/images/preloadImages';
import type { Bag, NewBagItem } from '../bag';

const EMITTER = 'BagService';

const describe = ({ id, name, currency, totalTax, totalPrice }: Bag) => ({
  id,
  name,
  currency,
  totalTax,
  totalPrice,
});

export class BagNews {
  constructor(private readonly bus: EventBus) {}

  tell(event: string, { id: bagId, name: bagName, cardId }: Bag, more: PlainObject = {}): void {
    this.bus.emit<string>(event, { bagId, bagName, cardId, ...more }, EMITTER);
  }

  tellOfCheckout(bag: Bag): void {
    this.tell(Events.BAG_INITIATE_CHECKOUT, bag, { bag: describe(bag) });
  }

  /** Without `toast` nobody tells the person. */
  tellOfItem(bag: Bag, item: NewBagItem, toast: boolean | undefined): void {
    const { id: itemId, quantity = 1, price, title, variantId, unitPrice, tags, images } = item;
    const [image] = images ?? [];
    if (image) preloadImages([{ source: { uri: image }, priority: 'high' }]);
    const itemTotalQuantity = bag.items.find(({ id }) => id === itemId)?.quantity ?? quantity;
    this.tell(Events.BAG_ITEM_ADDED, bag, { itemId, quantity, itemTotalQuantity, price, image, toast });
    const items = [{ variantId, title, quantity, unitPrice, tags }];
    const news = { cardId: bag.cardId, bag: describe(bag), items, first: bag.items.length === 1 };
    this.bus.emit<string>(Events.BAG_ADD_ITEMS, news, EMITTER);
  }
}
