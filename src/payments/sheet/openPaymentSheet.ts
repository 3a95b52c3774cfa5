import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { PaymentContent } from './PaymentContent';
import type { Payment } from './payment';

const DND_CONTEXT = 'payment';

/** Resolves once the sheet has closed, in whatever way. Nothing pops up over it meanwhile. */
export async function openPaymentSheet(
  payment: Payment,
  onTopUp: (() => void) | undefined,
  eventEmitter: EventBus,
): Promise<void> {
  store.dispatch(lock(DND_CONTEXT));
  try {
    await new Promise<void>((resolve, reject) => {
      ModalManager.showBottomSheet({
        component: PaymentContent,
        props: { payment, onTopUp },
        hideHandle: true,
        contentScroll: true,
        enablePanDownToClose: false,
        enableOverDrag: false,
        backdropPressBehavior: 'none',
        onClose: resolve,
      }).catch(reject);
    });
  } finally {
    payment.request.config.onDismiss?.();
    store.dispatch(release(DND_CONTEXT));
    eventEmitter.emit(Events.DND_RELEASED, { dndContext: DND_CONTEXT }, 'PaymentSheet');
  }
}
