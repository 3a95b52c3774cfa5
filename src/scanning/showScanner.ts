/** The one way to scan a code: opens the scanner and waits for its end. */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { returnCamera, whenCameraIsFree } from '@/shared/ui/camera/cameraTurns';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { ScannerCore, type ScanWishes } from './scanner/ScannerCore';
import type { ScanResult } from './scanRecords';

/** Nothing pops up over the scanner. */
const HOLD = 'scanner';

let closeOpenOne: (() => void) | undefined;

interface ScanOptions extends ScanWishes, Spoken {
  /** Receives the way to close the scanner from outside. */
  readonly cancelRef?: { current: (() => void) | null };
}

/**
 * Never fails: what went wrong is in the result. The scanner is still sliding out when this resolves. One that is
 * open already closes.
 */
export async function showScanner({ cancelRef, speaker, ...wishes }: ScanOptions = {}): Promise<ScanResult> {
  do {
    closeOpenOne?.();
    await whenCameraIsFree();
  } while (closeOpenOne);
  return new Promise((resolve) => {
    store.dispatch(lock(HOLD));
    let id: string | undefined;
    let isOver = false;
    const end = (result: ScanResult) => {
      if (isOver) return;
      isOver = true;
      closeOpenOne = undefined;
      returnCamera();
      if (id) ModalManager.hideModal(id);
      store.dispatch(release(HOLD));
      globalEventEmitter.emit(Events.DND_RELEASED, { dndContext: HOLD }, 'showScanner');
      resolve(result);
    };
    const close = () => end({ barcode: null, cancelled: true });
    closeOpenOne = close;
    if (cancelRef) cancelRef.current = close;
    ModalManager.showModal({
      component: ScannerCore,
      position: 'full',
      speaker,
      backdrop: false,
      animationType: 'slide',
      props: {
        ...wishes,
        title: wishes.description ?? translate('scan.description'),
        onSuccess: (barcode) => end({ barcode, cancelled: false }),
        onError: (error) => end({ barcode: null, cancelled: false, error }),
      },
      // Also the way back, and whoever hides all modals.
      onClose: close,
    }).then(
      (shown) => {
        id = shown;
        if (isOver) ModalManager.hideModal(shown);
      },
      (error: unknown) => end({ barcode: null, cancelled: false, error }),
    );
  });
}
