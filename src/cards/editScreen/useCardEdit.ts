/** Everything that the edit screen shows and does. Its form is made once: nobody wants it to change under their fingers. */
import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useRef, useState } from 'react';
import { cardNumberIn } from '@/cards/formScreen/cardNumberField';
import { showSaveFailure } from '@/cards/formScreen/questions';
import { useLeaveGuard } from '@/cards/formScreen/useLeaveGuard';
import { useCardEditImage } from '@/cards/images/useCardEditImage';
import type { WalletRoutes } from '@/cards/list/routes';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { useIsGone } from '@/core/util/useIsGone';
import { useLongWait } from '@/core/util/useLongWait';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { useCurrentPerson } from '@/data/hooks/persons';
import type { FormHandle } from '@/forms/form/BaseForm';
import { useCloseScreen } from '@/shared/ui/navigation/useCloseScreen';
import { cardEditFlipIntent } from '../detail/flipIntent';
import type { BaseCardStrategy, CardEditLook, SavedCard } from './BaseCardStrategy';
import { createCardEditStrategy } from './createCardEditStrategy';

const log = logger('CardEditScreen');
/** A brand that takes longer to register a card is not waited for. */
const PATIENCE_MS = 10_000;
/** What the back of a card shows. */
const BACK_FIELDS = ['number', 'barcode', 'barcodeType', 'startTime', 'endTime'];

function useCardEditData() {
  const { cardId, initialImageIndex } = useRoute<RouteProp<WalletRoutes, 'CardEdit'>>().params;
  const card = useCard(cardId);
  const master = useCardMaster(card?.masterId);
  // Another phone of the person may delete it meanwhile: there is nothing to save into any more.
  const isGone = !card || card.deletedAt !== null;
  const problem = !cardId ? 'cardIdRequired' : isGone ? 'cardNotFound' : !master ? 'masterNotFound' : undefined;
  return { cardId, card, master, initialImageIndex, problem } as const;
}

interface CardForm {
  readonly strategy: BaseCardStrategy;
  readonly look: CardEditLook;
  readonly definition: ReturnType<BaseCardStrategy['getFormDefinition']>;
  readonly initialValues: ReturnType<BaseCardStrategy['getInitialFormData']>;
}

function useCardForm({ card, master }: ReturnType<typeof useCardEditData>): CardForm | undefined {
  const person = useCurrentPerson();
  const { currentLanguage: language } = useTranslation();
  const kept = useRef<CardForm>(undefined);
  if (!kept.current && card && master) {
    const strategy = createCardEditStrategy({ card, master, person, language });
    kept.current = {
      strategy,
      look: strategy.getUIConfig(),
      definition: strategy.getFormDefinition(),
      initialValues: strategy.getInitialFormData(),
    };
  }
  return kept.current;
}

export function useCardEdit() {
  const navigation = useNavigation<NativeStackNavigationProp<WalletRoutes, 'CardEdit'>>();
  const { key } = useRoute();
  const data = useCardEditData();
  const form = useCardForm(data);
  const formRef = useRef<FormHandle>(null);
  const faces = useCardEditImage({ ...data, cardNumber: cardNumberIn(formRef) });
  const { masterIndex, photoChange } = faces;
  const storedIndex = data.card?.imageIndex ?? 0;
  const face = { photo: photoChange, ...(masterIndex !== storedIndex && { imageIndex: masterIndex }) };
  const hasNewFace = photoChange !== undefined || masterIndex !== storedIndex;

  const { leaveUnasked } = useLeaveGuard(
    () => !data.problem && (hasNewFace || formRef.current?.formState.isDirty === true),
  );
  const close = useCloseScreen();
  const [progress, setProgress] = useState<'open' | 'saving' | 'saved'>('open');
  const isSaving = useRef(false);
  const isSilent = useLongWait(progress === 'saving' && form?.strategy.needsRegistration() === true, PATIENCE_MS);
  const isGone = useIsGone();

  const leave = ({ isRegistered, changes }: SavedCard) => {
    const { cardId } = data;
    cardEditFlipIntent.cardId = cardId;
    cardEditFlipIntent.didChangeBackFields = BACK_FIELDS.some((name) => name in changes);
    leaveUnasked();
    // The card's screen keeps what it knows of its way back.
    const { index, routes } = navigation.getState();
    const isCovered = routes[index]?.key !== key;
    if (!isCovered && (isRegistered || index === 0)) navigation.popTo('CardDetail', { cardId }, { merge: true });
    else close();
  };
  const onSave = async () => {
    if (isSaving.current || !form) return;
    isSaving.current = true;
    setProgress('saving');
    let saved: SavedCard | null = null;
    try {
      const answer = formRef.current ? await formRef.current.submit() : { success: true, data: {} };
      saved = answer.success ? await form.strategy.onSave({ values: answer.data ?? {}, ...face }) : null;
    } catch (cause) {
      log.warn('Failed to save card', { cardId: data.cardId }, cause);
      // After a sign-out, which breaks the call off, the failure is nobody's business any more.
      if (isGone()) return;
      await showSaveFailure(cause);
    }
    if (isGone()) return;
    isSaving.current = saved !== null;
    setProgress(saved ? 'saved' : 'open');
    if (saved) leave(saved);
  };
  const onDelete = async () => {
    if (isSaving.current || !(await form?.strategy.onDelete())) return;
    leaveUnasked();
    navigation.popToTop();
  };
  const onBack = () => {
    // A save that succeeds leaves by itself: together they would close the card's screen, too.
    if (isSaving.current && !isSilent) return;
    if (isSilent) leaveUnasked();
    if (navigation.canGoBack()) navigation.goBack();
  };
  return { ...data, form, formRef, faces, progress, isSilent, onSave, onDelete, onBack };
}
