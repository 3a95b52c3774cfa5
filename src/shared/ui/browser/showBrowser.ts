import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { BrowserScreenContent } from './BrowserScreenContent';
import type { BrowserPage } from './types';

/** Shows a page over everything else; resolves when it is closed, in whatever way. */
export function showBrowser({
  brandMasterId,
  ...page
}: BrowserPage & { readonly brandMasterId?: string }): Promise<void> {
  return new Promise((resolve) => {
    let goBack: (() => void) | undefined;
    ModalManager.showModal({
      component: BrowserScreenContent,
      masterId: brandMasterId,
      position: 'full',
      backdrop: false,
      animationType: 'slide',
      coverScreen: true,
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
  });
}
