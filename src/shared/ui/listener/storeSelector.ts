/** Lets the person choose a store. The area that owns the stores brings the way to do it. */
import { logger } from '@/core/log/logger';

export interface StoreSelection {
  readonly cardId?: string;
  readonly cardMasterId?: string;
  readonly types?: readonly string[];
  readonly category?: string;
  readonly plural?: string;
}

export type ShowStoreSelector = (selection: StoreSelection) => Promise<{ readonly place?: unknown }>;

export interface StoreSelectorRequest extends StoreSelection {
  readonly masterId?: string;
  readonly onSelect?: (place: unknown) => void;
  readonly onCancel?: () => void;
}

const log = logger('UIEventHandler');

let showStoreSelector: ShowStoreSelector | null = null;

export function registerStoreSelector(show: ShowStoreSelector): void {
  showStoreSelector = show;
}

export async function handleStoreSelectorShowEvent(request: StoreSelectorRequest = {}): Promise<void> {
  const { cardId, masterId, cardMasterId = masterId, types, category, plural, onSelect, onCancel } = request;
  if (!showStoreSelector) log.warn('No store selector is available');
  const answer = await showStoreSelector?.({ cardId, cardMasterId, types, category, plural }).catch((cause: unknown) =>
    log.debug('Failed to show store selector', {}, cause),
  );
  if (answer?.place) onSelect?.(answer.place);
  else onCancel?.();
}
