/** Everything that the add screen shows and does. */
import { useRef, useState } from 'react';
import { DEFAULT_BARCODE_TYPE, resolveBarcodeType } from '@/core/barcodes/barcodeTypes';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { useIsGone } from '@/core/util/useIsGone';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCurrentPerson } from '@/data/hooks/persons';
import { isCustomCard } from '@/data/records/cards/cardMaster';
import type { FormHandle } from '@/forms/form/BaseForm';
import { MorphPhase, morphContext } from '@/shared/ui/morph/context';
import { type CardFormDefinition, resolveCardFormDefinition } from '../cardForm';
import { composeRegisterFormState } from '../cardFormState';
import { cardNumberIn, withOptionalNumber } from '../formScreen/cardNumberField';
import { showSaveFailure } from '../formScreen/questions';
import { useLeaveGuard } from '../formScreen/useLeaveGuard';
import { useCardEditImage } from '../images/useCardEditImage';
import type { LibraryRoutes } from '../library/routes';
import { addTypedCard, type StoredCard } from './addTypedCard';

const log = logger('CardAddScreen');

interface AddForm {
  readonly definition: CardFormDefinition | null;
  readonly initialValues: Record<string, unknown>;
}

/** Made once: nobody wants a form to change under their fingers. */
function useAddForm(masterId: string): AddForm | undefined {
  const master = useCardMaster(masterId);
  const person = useCurrentPerson();
  const { currentLanguage: language } = useTranslation();
  const kept = useRef<AddForm>(undefined);
  if (!kept.current && master) {
    const resolved = resolveCardFormDefinition({ master, mode: 'add', needsRegistration: false, language });
    const definition = resolved && withOptionalNumber(resolved);
    // A card without a brand need not be in the person's name.
    const profileSnapshot = isCustomCard(masterId) ? null : person;
    const state = definition && composeRegisterFormState({ definition, profileSnapshot, existingFormData: null });
    const barcodeType = resolveBarcodeType(undefined, master.barcodeTypes) ?? DEFAULT_BARCODE_TYPE;
    // Not empty for the form: whoever leaves the number out is asked about it when they save.
    kept.current = { definition, initialValues: { ...state?.initialValues, cardNumber: { barcodeType } } };
  }
  return kept.current;
}

export function useCardAdd({ masterId }: Pick<LibraryRoutes['CardAddScreen'], 'masterId'>) {
  const master = useCardMaster(masterId);
  const person = useCurrentPerson();
  const form = useAddForm(masterId);
  const formRef = useRef<FormHandle>(null);
  const cardNumber = cardNumberIn(formRef);
  const faces = useCardEditImage({ master, cardNumber });
  const { masterIndex, photoChange } = faces;
  const guard = useLeaveGuard(
    () => masterIndex !== 0 || photoChange !== undefined || formRef.current?.formState.isDirty === true,
  );

  const [progress, setProgress] = useState<'open' | 'saving' | 'saved'>('open');
  /** Stays so once the card is stored: a second save would make a second card. */
  const isBusy = useRef(false);
  const isGone = useIsGone();
  /** Null when nothing was stored. */
  const save = async (): Promise<StoredCard | null> => {
    if (isBusy.current || !master || !person || morphContext.value.phase !== MorphPhase.IDLE) return null;
    isBusy.current = true;
    setProgress('saving');
    let stored: StoredCard | null = null;
    try {
      const answer = await formRef.current?.submit();
      const face = { photo: photoChange, ...(masterIndex !== 0 && { imageIndex: masterIndex }) };
      const typed = { master, personId: person.id, values: answer?.data ?? {}, face };
      stored = answer?.success ? await addTypedCard(typed, cardNumber.fillIn) : null;
    } catch (cause) {
      log.warn('Failed to save card', { masterId }, cause);
      // A question that is answered after a sign-out saves nothing, which is nobody's business any more.
      if (isGone()) return null;
      await showSaveFailure(cause);
    }
    isBusy.current = stored !== null;
    setProgress(stored ? 'saved' : 'open');
    if (stored) guard.leaveUnasked();
    return stored;
  };
  return { master, form, formRef, faces, progress, save, mayLeave: guard.mayLeave };
}
