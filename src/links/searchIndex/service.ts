/** Keeps the phone's search in step with the person's cards, offers, messages and stamp cards, where it has one. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { debounce, oneAtATime } from '@/core/util/timing';
import { DatabaseManager } from '@/data/database/manager';
import { searchIndex } from '@/platform/searchIndex';
import { DOMAINS, SearchEntries } from './entries';

const WATCHED: ReadonlySet<string> = new Set(['Card', 'CardMaster', 'Offer', 'Message', 'Reward']);
/** A synchronisation changes many records one after the other. */
const SETTLE_MS = 3000;
/** The phone still knows what it was told the last time, and people who have just come are about to open a card. */
const FIRST_AFTER_MS = 30_000;

const log = logger('SpotlightService');

/** Nothing of the person may be found once they have left. */
export const forgetFindings = async (): Promise<void> => searchIndex?.clearDomains(DOMAINS);

export class SearchIndexService {
  private readonly ended = new AbortController();
  private releases: ReadonlyArray<() => void> = [];
  private hasBegun = false;
  private readonly beginSoon = debounce(() => {
    this.hasBegun = true;
    void this.reconcile();
  }, FIRST_AFTER_MS);
  private readonly followSoon = debounce(() => void this.reconcile(), SETTLE_MS);

  constructor(private readonly bus: EventBus) {}

  private get isOver(): boolean {
    return this.ended.signal.aborted;
  }

  begin(): void {
    if (!searchIndex) return;
    const refresh = () => (this.hasBegun ? this.followSoon() : this.beginSoon());
    this.releases = [
      this.bus.on(Events.SYNC_MODEL_COMPLETED, ({ success, models }) => {
        if (success && models.some((model) => WATCHED.has(model))) refresh();
      }),
      this.bus.on(Events.CARD_DELETE, () => refresh()),
      this.bus.on(Events.I18N_LANGUAGE_CHANGED, () => refresh()),
      this.bus.on(Events.PARTY_CARD_RESTORATION_COMPLETED, () => refresh()),
      this.bus.on(Events.AUTH_USER_LOGOUT, () => this.dispose()),
    ];
  }

  dispose(): void {
    this.ended.abort();
    this.beginSoon.cancel();
    this.followSoon.cancel();
    for (const release of this.releases) release();
    this.releases = [];
  }

  /** All of it. Never fails: what could not be written is written after the next change. */
  readonly reconcile = oneAtATime(async () => {
    if (!searchIndex || this.isOver) return;
    try {
      const entries = new SearchEntries(DatabaseManager.getInstance());
      for (const domain of DOMAINS) {
        const items = await entries.build(domain, this.ended.signal);
        if (this.isOver) break;
        await searchIndex.replaceDomain(domain, items);
      }
      // What was written last may have come after the phone was emptied.
      if (this.isOver) await forgetFindings();
    } catch (cause) {
      log.warn('[Spotlight] reconcile failed', {}, cause);
    }
  });

  /** What people may look for next, in the moment that the app has when it is left. */
  async reconcileUrgentOnly(): Promise<void> {
    if (!searchIndex || this.isOver) return;
    try {
      const items = new SearchEntries(DatabaseManager.getInstance()).buildUrgent();
      if (items.length > 0) await searchIndex.upsertItems(items);
      if (this.isOver) await forgetFindings();
    } catch (cause) {
      log.warn('[Spotlight] reconcileUrgentOnly failed', {}, cause);
    }
  }
}

declare module '@/core/services' {
  interface PartyServices {
    searchIndexService: SearchIndexService;
  }
}
