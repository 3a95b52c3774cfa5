import { isStrange, openOver } from '@/shared/strangePages';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { BrowserScreenContent } from './BrowserScreenContent';
import type { BrowserPage } from './types';

interface ShownPage extends BrowserPage {
  readonly brandMasterId?: string;
  /** Closes the page when what it was for has happened elsewhere. */
  readonly signal?: AbortSignal;
}

/**
 * Shows a page over everything else; resolves when it is closed, in whatever way. What anybody has named, and nobody in
 * the app stands for, comes in the phone's own browser if it has one.
 */
export async function showBrowser(page: ShownPage): Promise<void> {
  const isShown =
    page.namedBy === 'anybody' &&
    isStrange(page.url) &&
    (await openOver(page.url).then(
      () => true,
      () => false,
    ));
  if (!isShown) await showInside(page);
}

function showInside({ brandMasterId, signal, ...page }: ShownPage): Promise<void> {
  return new Promise((resolve) => {
    // Nothing would close it any more.
    if (signal?.aborted) return resolve();
    let goBack: (() => void) | undefined;
    const shown = ModalManager.showModal({
      component: BrowserScreenContent,
      masterId: brandMasterId,
      position: 'full',
      backdrop: false,
      animationType: 'slide',
      coverScreen: true,
      isForOthers: page.namedBy !== undefined,
      onBack: () => goBack?.(),
      onClose: resolve,
      props: {
        ...page,
        brandMasterId,
        onBackChange: (next: () => void) => {
          goBack = next;
        },
      },
    });
    signal?.addEventListener('abort', () => void shown.then((id) => ModalManager.hideModal(id)));
  });
}
