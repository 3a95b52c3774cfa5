import { getField, getText } from '@/core/util/objects';

/** How many things a bag holds; a booking is one, for however many people it is. */
export function countBag(bag: unknown): number {
  const items = getField(bag, 'items', 'list') ?? [];
  const quantities = items.map((item) =>
    getText(item, 'kind') === 'booking' ? 1 : (getField(item, 'quantity', 'number') ?? 0),
  );
  return quantities.reduce((sum, quantity) => sum + quantity, 0);
}
