/**
 * A card whose stores have not come with it asks for them when it opens. Their arrival is announced, and
 * whoever shows stores shows them then.
 */
import { useEffect } from 'react';
import { getCountry } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { clock } from '@/platform/clock';
import { NetworkMonitor } from '@/remote/network/networkMonitor';

const log = logger('useMissingStores');
/** A brand that has no store here would be asked at every opening. */
const PAUSE_MS = 60_000;
/** By card, when its stores were last asked for; the wall clock may be set back by the server's meanwhile. */
let asked: ReadonlyMap<string, number> = new Map();

export async function fetchMissingStores(cardId: string, now = clock.monotonic()): Promise<void> {
  asked = new Map([...asked].filter(([, at]) => now - at < PAUSE_MS));
  if (asked.has(cardId) || !NetworkMonitor.isNetworkAvailable()) return;
  const { placeListService } = getPartyServices();
  const stores = await placeListService.getPlacesForCard(cardId, getCountry());
  if (stores.length > 0) return;
  asked = new Map([...asked, [cardId, now]]);
  await placeListService.fetchMissingPlaceLists();
}

export function useMissingStores(cardId: string | undefined, cardMaster: CardMaster | null): void {
  const hasStores = (cardMaster?.placeListIds.length ?? 0) > 0;
  useEffect(() => {
    if (!cardId || !hasStores) return;
    fetchMissingStores(cardId).catch((cause: unknown) => log.warn('The stores did not come', { cardId }, cause));
  }, [cardId, hasStores]);
}
