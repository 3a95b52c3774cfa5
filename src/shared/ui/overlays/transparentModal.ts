/**
 * Bottom sheets on a route of their own, above the navigator's screens and below the app's modals.
 *
 * A route takes only what can be stored, so the sheet waits here for its screen, under the id that
 * the route carries. Whoever asked for it hears of its end once, in whatever way it comes.
 */
import { logger } from '@/core/log/logger';
import { generateShortId } from '@/core/util/ids';
import type { BottomSheetConfig, KeptSheet } from '@/shared/ui/modals/types';

export const TRANSPARENT_MODAL_ROUTE = 'TransparentModal';

const log = logger('showTransparentModal');

/** What a sheet of the modal stack takes, as far as it has a meaning on a route. */
type TransparentModalRequest<Props extends object> = Omit<
  BottomSheetConfig<Props>,
  'dedupeKey' | 'disableBack' | 'backdropPressBehavior' | 'speaker'
>;

export interface SheetNavigation {
  navigate(route: string, params: { readonly requestId: string }): void;
}

interface KeptRequest extends KeptSheet {
  readonly onClose: () => void;
}

const waiting = new Map<string, KeptRequest>();
/** How to close the sheets that are on the screen. */
const shown = new Map<string, () => void>();

/** From the route's parameters, which may come from anywhere. */
export function requestIdOf(params?: object): string | undefined {
  const id: unknown = params && 'requestId' in params ? params.requestId : undefined;
  return typeof id === 'string' ? id : undefined;
}

function tellOnce(tell: (() => void) | undefined): () => void {
  let isTold = false;
  return () => {
    if (isTold) return;
    isTold = true;
    tell?.();
  };
}

export function showTransparentModal<Props extends object>(
  navigation: SheetNavigation,
  request: TransparentModalRequest<Props>,
): { readonly requestId: string; readonly close: () => void } {
  const requestId = generateShortId();
  waiting.set(requestId, { ...request, id: requestId, onClose: tellOnce(request.onClose) });
  log.debug('Enqueued modal request', { requestId, component: request.component.name });
  try {
    navigation.navigate(TRANSPARENT_MODAL_ROUTE, { requestId });
  } catch (cause) {
    waiting.delete(requestId);
    throw cause;
  }
  return {
    requestId,
    close() {
      const closeShown = shown.get(requestId);
      if (closeShown) closeShown();
      else hideTransparentModal(requestId);
    },
  };
}

/** Withdraws a sheet that has not come up yet; one that is there stays until it is closed. */
export function hideTransparentModal(requestId: string): void {
  const request = waiting.get(requestId);
  if (!request) return;
  waiting.delete(requestId);
  log.debug('Dequeued modal request', { requestId });
  if (!shown.has(requestId)) request.onClose();
}

export function getTransparentModalRequest(requestId = ''): KeptRequest | null {
  const request = waiting.get(requestId) ?? null;
  if (!request) log.warn('Modal request not found in queue', { requestId });
  return request;
}

/** The sheet's screen is there. Returns what it calls when it goes away, for whatever reason. */
export function attachTransparentModal({ id, onClose }: KeptRequest, close: () => void): () => void {
  shown.set(id, close);
  return () => {
    shown.delete(id);
    waiting.delete(id);
    onClose();
  };
}
