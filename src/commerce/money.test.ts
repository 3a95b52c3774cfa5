/** What must hold for every bag, whatever is in it and whatever takes something off. */
import { Bag } from './bag';
import type { BagRecord } from './bagRecord';
import { fromBag } from './orders';
import { applyOffers } from './service/offers';
import { RandomShop, randomFrom } from './testing/randomBags';

const ROUNDS = 1500;
const seed = Number(process.env.BAG_SEED ?? Date.now() % 1_000_000);

const sumOf = (amounts: readonly number[]): number => amounts.reduce((sum, amount) => sum + amount, 0);
const untimed = ({ modifiedAt: _at, endTime: _end, items, ...record }: BagRecord) => ({
  ...record,
  items: items.map(({ modifiedAt: _changed, ...item }) => item),
});
const stored = (bag: Bag): BagRecord => JSON.parse(JSON.stringify(bag.toJSON()));

function check(round: number): void {
  const shop = new RandomShop(randomFrom(seed + round));
  const { currency, taxes, taxIncluded } = shop;
  const unit = 10 ** currency.precision;
  const items = [shop.item(0), ...shop.some(6, (at) => shop.item(at + 1))];
  const [fulfillment, addon, offers] = [shop.fulfillment(), shop.addon(), shop.some(5, (at) => shop.offer(at + 1))];

  const bagOf = (lines: typeof items): Bag => {
    const bag = new Bag({ name: 'default', currency, taxes, taxIncluded, fulfillment, addon });
    for (const line of lines) bag.addItem(line);
    applyOffers(bag, offers);
    return bag;
  };
  const bag = bagOf(items);
  const record = stored(bag);
  const { subtotalPrice, totalPrice, totalDiscounts, totalTax, discountsApplied } = record;

  // Nobody can pay a part of the smallest coin, or less than nothing.
  const amounts = [subtotalPrice, totalPrice, totalDiscounts, totalTax, ...record.items.map(({ price }) => price)];
  for (const amount of amounts) {
    expect(Math.abs(amount * unit - Math.round(amount * unit))).toBeLessThan(1e-6);
    expect(amount).toBeGreaterThanOrEqual(0);
  }
  // The total is what the lines, the delivery and the taxes say, less the discounts that no line shows.
  const handling = (record.fulfillment?.price ?? 0) + (record.addon?.price ?? 0);
  const ofLines = sumOf(record.items.map(({ discount }) => discount?.amount ?? 0));
  const due = sumOf(record.items.map(({ price }) => price)) + handling + (taxIncluded ? 0 : totalTax);
  expect(totalPrice).toBeCloseTo(Math.max(0, due - (totalDiscounts - ofLines)), 6);
  expect(totalDiscounts).toBeCloseTo(sumOf(discountsApplied.map(({ amount }) => amount)), 6);
  // Each share belongs to the discount at its place.
  for (const [index, { amount }] of discountsApplied.entries()) {
    const charges = [...record.items, ...(record.fulfillment ? [record.fulfillment] : [])];
    const shares = charges
      .flatMap(({ discount }) => discount?.allocations ?? [])
      .filter((share) => share.index === index);
    if (shares.length > 0) expect(sumOf(shares.map((share) => share.amount))).toBeCloseTo(amount, 6);
  }

  // The same after storing and reading, and after the same rules once more.
  const read = new Bag(record);
  read.calculateTotals();
  expect(untimed(stored(read))).toEqual(untimed(record));
  applyOffers(read, offers);
  expect(untimed(stored(read))).toEqual(untimed(record));

  // The same in any order, and after detours.
  const shuffled = bagOf(shop.shuffled(items));
  expect(shuffled.totalPrice).toBe(totalPrice);
  for (const { id, quantity = 1 } of shop.shuffled(items)) {
    bag.updateItemQuantity(id, quantity + 2);
    applyOffers(bag, shop.chance(0.5) ? offers : []);
    bag.updateItemQuantity(id, quantity);
  }
  applyOffers(bag, offers);
  expect(bag.totalPrice).toBe(totalPrice);

  const order = fromBag({ bag: record, cardId: 'card', personId: 'person' });
  expect(order.totalPrice).toBe(totalPrice);
}

it(`adds up for ${ROUNDS} bags (BAG_SEED=${seed})`, () => {
  for (let round = 0; round < ROUNDS; round += 1) {
    try {
      check(round);
    } catch (cause) {
      throw new Error(`BAG_SEED=${seed}, round ${round}`, { cause });
    }
  }
});
