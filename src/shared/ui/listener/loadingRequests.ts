/** The overlay behind which people wait, for the app and for pages, which could lock the app with it. */
import { clock } from '@/platform/clock';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { brief } from '@/shared/ui/primitives/Speaker';
import type { LoadingRequest } from './requests';

/** How many wait behind the overlay because of an event. */
let waiting = 0;

/** So long pages may keep people waiting at most, and so long they leave them alone before it counts anew. */
const LONGEST_MS = 10_000;
const PAUSE_MS = 3000;
let ofPage: { readonly page: string; readonly timer: ReturnType<typeof setTimeout> } | undefined;
let began = 0;
let ended = Number.NEGATIVE_INFINITY;

function endOfPage(): void {
  if (!ofPage) return;
  clearTimeout(ofPage.timer);
  ofPage = undefined;
  ended = clock.monotonic();
  OverlayManager.hideLoading();
}

export function handleLoadingShowEvent({ message, speaker, page }: LoadingRequest = {}): void {
  const shown = { message: brief(message, speaker), speaker };
  if (page === undefined) {
    waiting += 1;
    OverlayManager.showLoading(shown);
    return;
  }
  const before = ofPage;
  if (!before && clock.monotonic() - ended > PAUSE_MS) began = clock.monotonic();
  const left = began + LONGEST_MS - clock.monotonic();
  if (left <= 0) return;
  OverlayManager.showLoading(shown);
  if (before) {
    clearTimeout(before.timer);
    OverlayManager.hideLoading();
  }
  ofPage = { page, timer: setTimeout(endOfPage, left) };
}

/** A page takes away only what it has laid there itself. */
export function handleLoadingHideEvent({ page }: Pick<LoadingRequest, 'page'> = {}): void {
  if (page !== undefined) {
    if (ofPage?.page === page) endOfPage();
    return;
  }
  waiting = Math.max(0, waiting - 1);
  OverlayManager.hideLoading();
}

/** Nobody would hear of their end any more, and the overlay would lock the next mode's screens. */
export function endAllLoading(): void {
  endOfPage();
  while (waiting > 0) handleLoadingHideEvent();
}
