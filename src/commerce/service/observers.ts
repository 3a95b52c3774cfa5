/** While somebody looks at a bag, it follows their offers and check-ins, and what the shop has left. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getText, getValue } from '@/core/util/objects';

/** Why a bag is worked out anew. */
export type BagChange = 'offerDeleted' | 'offerUpdated' | 'locationChange' | 'rewardUpdate' | 'inventoryUpdate';

interface News {
  readonly event: string;
  readonly source: BagChange;
  /** Where the event names its card. */
  readonly card: readonly string[];
  /** Events without it tell of nothing that a bag could use. */
  readonly needs?: string;
}

const NEWS: readonly News[] = [
  { event: Events.OFFER_DELETED, source: 'offerDeleted', card: ['cardId'] },
  { event: Events.OFFER_UPDATED, source: 'offerUpdated', card: ['cardId', 'changes.cardId'], needs: 'changes' },
  { event: Events.LOCATION_SPOT_CHECK_IN, source: 'locationChange', card: ['card.id'] },
  { event: Events.LOCATION_SPOT_CHECK_OUT, source: 'locationChange', card: ['card.id'] },
  { event: Events.REWARD_QUALIFIED, source: 'rewardUpdate', card: ['cardId'] },
  // What a shop has again, or no more, is no matter of a card.
  { event: Events.INVENTORY_RESTOCKED, source: 'inventoryUpdate', card: [] },
  // Names no card: any may have ended.
  { event: Events.LOCATION_SPOT_EXPIRED, source: 'locationChange', card: [] },
];

interface Observed {
  count: number;
  readonly release: () => void;
}

export class BagObservers {
  private readonly observed = new Map<string, Observed>();

  constructor(
    private readonly bus: EventBus,
    private readonly onNews: (cardId: string, bagName: string, source: BagChange, data: unknown) => void,
  ) {}

  observe(cardId: string, bagName: string): void {
    const key = `${cardId}:${bagName}`;
    const known = this.observed.get(key);
    if (known) known.count += 1;
    else this.observed.set(key, { count: 1, release: this.follow(cardId, bagName) });
  }

  unobserve(cardId: string, bagName: string): void {
    const key = `${cardId}:${bagName}`;
    const known = this.observed.get(key);
    if (!known) return;
    known.count -= 1;
    if (known.count > 0) return;
    known.release();
    this.observed.delete(key);
  }

  dispose(): void {
    for (const { release } of this.observed.values()) release();
    this.observed.clear();
  }

  private follow(cardId: string, bagName: string): () => void {
    const releases = NEWS.map(({ event, source, card, needs }) =>
      this.bus.on<string>(event, (data: unknown) => {
        const concerned = card.map((path) => getText(data, path)).find(Boolean);
        if (needs && !getValue(data, needs)) return;
        if (!concerned || concerned === cardId) this.onNews(cardId, bagName, source, data);
      }),
    );
    return () => {
      for (const release of releases) release();
    };
  }
}
