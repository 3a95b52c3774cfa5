/** Says in a sheet what a permission is good for: the system's own question can be asked only once. */
import { translate } from '@/core/i18n/translate';
import type { PermissionFeature } from '@/core/permissions/vocabulary';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { explanationOf } from './primers/explanations';
import { askQuestion } from './primers/SheetQuestion';

interface PermissionPrimer {
  readonly permission: PermissionFeature;
  /** "settings" where only those can change it; whoever asks opens them. */
  readonly ctaMode?: 'grant' | 'settings';
  /** The sheet has gone, and the system may ask. */
  readonly onGrant: () => void;
  /** Closed in any other way. */
  readonly onDismiss: () => void;
}

export const PermissionPrimerModal = {
  /** Resolves with the sheet's id as soon as it is there. */
  show({ permission, ctaMode = 'grant', onGrant, onDismiss }: PermissionPrimer): Promise<string> {
    const explanation = explanationOf(permission);
    const button = ctaMode === 'settings' ? translate('permissions.openSettings') : explanation.button;
    return new Promise((onShown, reject) => {
      askQuestion({ ...explanation, button }, onShown).then((isWanted) => (isWanted ? onGrant() : onDismiss()), reject);
    });
  },
  hide: (id: string): void => ModalManager.hideBottomSheet(id),
};
