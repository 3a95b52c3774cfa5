/** Says in a sheet what a permission is good for: the system's own question can be asked only once. */
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { type ExplainedPermission, explanationOf } from './primers/explanations';
import { PrimerContent } from './primers/PrimerContent';
import { askQuestion } from './primers/SheetQuestion';

interface PermissionPrimer extends ExplainedPermission {
  /** The sheet has gone, and the system may ask. */
  readonly onGrant: () => void;
  /** Closed in any other way. */
  readonly onDismiss: () => void;
}

export const PermissionPrimerModal = {
  /** Resolves with the sheet's id as soon as it is there. */
  show({ onGrant, onDismiss, ...explained }: PermissionPrimer): Promise<string> {
    return new Promise((onShown, reject) => {
      askQuestion(explanationOf(explained), onShown).then((isWanted) => (isWanted ? onGrant() : onDismiss()), reject);
    });
  },
  hide: (id: string): void => ModalManager.hideBottomSheet(id),
  Component: PrimerContent,
};
