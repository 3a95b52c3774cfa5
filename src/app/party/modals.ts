/** The modals that areas bring for requests over the event bus. */
import { handleBottomModal } from '@/applets/sheet/showAppletSheet';
import { translate } from '@/core/i18n/translate';
import { PickerModalContent } from '@/forms/inputs/pickers/PickerModalContent';
import { type ModalHandlers, NOT_SHOWN } from '@/shared/ui/modals/modalTypes';
import { pickerModal } from '@/shared/ui/modals/pickerModal';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

/** For areas that are not built yet: the person hears that it was no fault of theirs. */
async function showComing({ onResult }: { readonly onResult?: (answer: typeof NOT_SHOWN) => void }): Promise<void> {
  await showSystemDialog({ title: translate('actions.notYet.title'), message: translate('actions.notYet.message') });
  onResult?.(NOT_SHOWN);
}

export const modals: ModalHandlers = {
  bottom: handleBottomModal,
  picker: pickerModal(PickerModalContent),
  share: showComing,
  sharingHistory: showComing,
  storeSelector: showComing,
};
