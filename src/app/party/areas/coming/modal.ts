import { translate } from '@/core/i18n/translate';
import { NOT_SHOWN } from '@/shared/ui/modals/modalTypes';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

/** In place of a modal that is not built yet: the person hears that it was no fault of theirs. */
export async function showComing(request: { readonly onResult?: (answer: typeof NOT_SHOWN) => void }): Promise<void> {
  await showSystemDialog({ title: translate('actions.notYet.title'), message: translate('actions.notYet.message') });
  request.onResult?.(NOT_SHOWN);
}
