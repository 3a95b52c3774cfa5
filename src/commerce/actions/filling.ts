/** What a bag takes in and how its lines change, one after the other: what was done before a failure stays. */
import { type CommandData, memberIn, numberIn } from '@/actions/command/data';
import type { Bag, BagService } from '@/shared/bag/bagService';
import type { BagItem } from '../bagRecord';
import { choicesIn, invalid, toBagItem } from './incomingItems';

export const openBag = async (bags: BagService, cardId: string, bagName: string): Promise<Bag> =>
  (await bags.getBagByName(cardId, bagName)) ?? bags.createBag(cardId, bagName);

export async function fillBag(
  bags: BagService,
  before: Bag,
  cardId: string,
  items: readonly CommandData[],
  { saidBy, ...options }: Parameters<BagService['addItem']>[3] & Pick<BagItem, 'saidBy'>,
): Promise<Bag> {
  let bag = before;
  for (const item of items) {
    bag = await bags.addItem(cardId, before.name, { ...toBagItem(item), saidBy }, options);
  }
  return bag;
}

export async function updateLine(
  bags: BagService,
  cardId: string,
  bagName: string,
  itemId: string,
  update: CommandData,
): Promise<void> {
  const [options, configurations] = [choicesIn(update, 'options'), memberIn(update, 'configurations')];
  const quantity = numberIn(update, 'quantity');
  if (memberIn(update, 'quantity') !== undefined) {
    if (quantity === undefined) throw invalid('Item quantity must be a number');
    await bags.updateItemQuantity(cardId, bagName, itemId, quantity);
  }
  const isGone = quantity === 0;
  if (isGone || (options === undefined && configurations === undefined)) return;
  const changes = {
    ...(options !== undefined && { options }),
    ...(configurations !== undefined && { configurations }),
  };
  await bags.updateItem(cardId, bagName, itemId, changes);
}
