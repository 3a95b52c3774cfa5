/** Bags for tests of those who use them. Prices and policies are no matter of theirs, so there are none. */
import { getText, type PlainObject } from '@/core/util/objects';
import { type Bag, type BagItem, type BagService, DEFAULT_BAG } from '../bagService';

interface Content {
  name: string;
  items: readonly BagItem[];
  currency?: { code: string };
  fulfillment?: { type: string };
  addon?: PlainObject | null;
  isWidget?: boolean;
  through?: PlainObject;
}

function bagOf(content: Content): Bag {
  const { items } = content;
  const currency = content.currency ?? { code: 'SGD' };
  return {
    ...content,
    currency,
    resolveItemId: ({ id, sku, variantId }) =>
      (
        items.find((item) => item.id === id) ??
        items.find((item) => sku && item.sku === sku) ??
        items.find((item) => variantId && item.variantId === variantId)
      )?.id,
    toJSON: () => ({ ...content, currency }),
  };
}

export class BagsInMemory implements BagService {
  /** Names of bags that a checkout works with. */
  readonly locked = new Set<string>();
  /** What was asked for, in turn. */
  readonly calls: Array<readonly [string, ...unknown[]]> = [];
  private readonly bags = new Map<string, Content>();
  private readonly current = new Map<string, string>();
  private lastId = 0;

  /** A bag that is there before the test begins. */
  put(cardId: string, content: Content): void {
    this.bags.set(`${cardId}:${content.name}`, content);
    this.current.set(cardId, content.name);
  }

  async getBagByName(cardId: string, bagName: string) {
    const content = this.bags.get(`${cardId}:${bagName}`);
    return content ? bagOf(content) : null;
  }

  async getCurrentBag(cardId: string) {
    return this.getBagByName(cardId, this.current.get(cardId) ?? '');
  }

  async createBag(cardId: string, bagName: string) {
    this.calls.push(['createBag', bagName]);
    this.put(cardId, { name: bagName, items: [] });
    return bagOf(this.contentOf(cardId, bagName));
  }

  async buildTransientBag(_cardId: string, { items, policy }: { items: readonly PlainObject[]; policy?: PlainObject }) {
    this.calls.push(['buildTransientBag', items, policy]);
    return bagOf({ name: DEFAULT_BAG, items: items.map(this.lineOf) });
  }

  async switchCurrentBag(cardId: string, bagName: string) {
    this.calls.push(['switchCurrentBag', bagName]);
    this.current.set(cardId, bagName);
  }

  clearBag = (cardId: string, bagName: string) => this.change(cardId, bagName, () => ({ items: [] }));

  async addItem(cardId: string, bagName: string, item: PlainObject, options: { through?: PlainObject } = {}) {
    this.calls.push(['addItem', item, options]);
    if (!this.bags.has(`${cardId}:${bagName}`)) this.put(cardId, { name: bagName, items: [] });
    const line = this.lineOf(item);
    return this.change(cardId, bagName, ({ items, through = options.through }) => {
      const known = items.some(({ id }) => id === line.id);
      const raise = (held: BagItem) =>
        held.id === line.id ? { ...held, quantity: (held.quantity ?? 0) + (line.quantity ?? 1) } : held;
      return { items: known ? items.map(raise) : [...items, line], through };
    });
  }

  async updateItem(cardId: string, bagName: string, itemId: string, changes: PlainObject) {
    this.calls.push(['updateItem', itemId, changes]);
    return this.change(cardId, bagName, ({ items }) => ({
      items: items.map((item) => (item.id === itemId ? { ...item, ...changes } : item)),
    }));
  }

  updateItemQuantity(cardId: string, bagName: string, itemId: string, quantity: number) {
    return quantity === 0
      ? this.removeItem(cardId, bagName, itemId)
      : this.updateItem(cardId, bagName, itemId, { quantity });
  }

  async removeItem(cardId: string, bagName: string, itemId: string) {
    this.calls.push(['removeItem', itemId]);
    return this.change(cardId, bagName, ({ items }) => ({ items: items.filter(({ id }) => id !== itemId) }));
  }

  setAddon = (cardId: string, bagName: string, addon: PlainObject | null) =>
    this.change(cardId, bagName, () => ({ addon }));

  async applyPolicyToBag(
    cardId: string,
    bagName: string,
    policy: PlainObject,
    source?: string,
    options?: { guest?: boolean },
  ) {
    this.calls.push(['applyPolicyToBag', policy, source, options]);
    return this.change(cardId, bagName, ({ isWidget }) => ({ isWidget: isWidget || source === 'widget' }));
  }

  isLocked(_cardId: string, bagName?: string): boolean {
    return bagName === undefined ? this.locked.size > 0 : this.locked.has(bagName);
  }

  private contentOf(cardId: string, bagName: string): Content {
    const content = this.bags.get(`${cardId}:${bagName}`);
    if (!content) throw new Error('Bag not found');
    return content;
  }

  private async change(cardId: string, bagName: string, edit: (content: Content) => Partial<Content>): Promise<Bag> {
    const content = this.contentOf(cardId, bagName);
    if (this.isLocked(cardId, bagName)) throw new Error('Cannot modify bag during checkout');
    const changed = { ...content, ...edit(content) };
    this.bags.set(`${cardId}:${bagName}`, changed);
    return bagOf(changed);
  }

  private readonly lineOf = (item: PlainObject): BagItem => {
    this.lastId += 1;
    return { ...item, id: getText(item, 'id') ?? `line-${this.lastId}` };
  };
}
