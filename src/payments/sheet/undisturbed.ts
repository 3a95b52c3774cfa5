import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { BottomSheetConfig } from '@/shared/ui/modals/types';

const DND_CONTEXT = 'payment';

/**
 * A sheet about money: nothing pops up over it, and no slip of a finger closes it. Resolves once it has closed.
 * `onShown` gets its handle.
 */
export async function showUndisturbed<Props extends object>(
  sheet: Pick<BottomSheetConfig<Props>, 'component' | 'props' | 'disableBack' | 'masterId' | 'speaker'>,
  eventEmitter: EventBus,
  onShown?: (handle: string) => void,
): Promise<void> {
  store.dispatch(lock(DND_CONTEXT));
  try {
    await new Promise<void>((resolve, reject) => {
      ModalManager.showBottomSheet({
        ...sheet,
        hideHandle: true,
        contentScroll: true,
        enablePanDownToClose: false,
        enableOverDrag: false,
        backdropPressBehavior: 'none',
        onClose: resolve,
      }).then(onShown, reject);
    });
  } finally {
    store.dispatch(release(DND_CONTEXT));
    eventEmitter.emit(Events.DND_RELEASED, { dndContext: DND_CONTEXT }, 'PaymentSheet');
  }
}
