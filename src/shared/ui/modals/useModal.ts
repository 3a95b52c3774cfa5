/** Modals for components: the operations of the nearest provider above, else those of the app. */
import { createContext, useContext, useEffect, useMemo, useSyncExternalStore } from 'react';
import { ModalManager } from './ModalManager';
import type { ModalStack } from './modalStack';
import type { BottomSheetConfig, ModalConfig, ModalContext } from './types';

export const ModalStackContext = createContext<ModalStack | null>(null);

const neverChanges = () => () => undefined;

export function useModal() {
  const stack = useContext(ModalStackContext);
  const countModals = () => stack?.modals.length ?? ModalManager.getModalCount();
  const modalCount = useSyncExternalStore(stack?.subscribe ?? neverChanges, countModals, countModals);

  const operations = useMemo(() => {
    const target = stack ?? ModalManager;
    return {
      showModal: async <Props extends object>(config: ModalConfig<Props>) => target.showModal(config),
      showBottomSheet: async <Props extends object>(config: BottomSheetConfig<Props>) => target.showBottomSheet(config),
      hideModal: (id: string) => target.hideModal(id),
      hideAllModals: () => target.hideAllModals(),
      hideModalAndThen(id: string, then: () => void) {
        if (stack) return stack.hideModalAndThen(id, then);
        ModalManager.hideModal(id);
        then();
      },
      hideBottomSheet: (id: string) => target.hideBottomSheet(id),
      hideAllBottomSheets: () => target.hideAllBottomSheets(),
    };
  }, [stack]);
  const isAvailable = stack !== null || ModalManager.isAvailable();
  return useMemo(() => ({ ...operations, modalCount, isAvailable }), [operations, modalCount, isAvailable]);
}

/** Whether a sheet or a dialog lies over the screen that asks, until it leaves. */
export function useIsCovered(): boolean {
  const stack = useContext(ModalStackContext);
  const isCovered = stack?.isCovered ?? (() => false);
  return useSyncExternalStore(stack?.subscribe ?? neverChanges, isCovered, isCovered);
}

/** Gives the nearest layer above another name for screen readers. */
export const RenameContext = createContext<(title: string | undefined) => void>(() => undefined);

/** For content that becomes something else while it is shown. Without a title it has its first one. */
export function useNewTitle(title: string | undefined): void {
  const rename = useContext(RenameContext);
  useEffect(() => rename(title), [rename, title]);
}

export function useModalContext(): ModalContext {
  const stack = useContext(ModalStackContext);
  if (!stack) throw new Error('useModalContext must be used within a ModalProvider');
  return stack;
}
