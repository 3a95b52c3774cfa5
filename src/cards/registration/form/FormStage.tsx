/** The brand's registration form, below the card that the person is about to get. */
import { type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import type { SharedValue } from 'react-native-reanimated';
import { CardEditToolbar } from '@/cards/formScreen/CardEditToolbar';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useLongWait } from '@/core/util/useLongWait';
import { Form } from '@/forms/Form';
import type { FormHandle } from '@/forms/form/BaseForm';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import type { JoinLayout } from '../flow/useJoinLayout';
import type { WelcomeOffer } from '../invitation/welcomeOffer';
import { FormFrame } from './FormFrame';
import { GiftBlock } from './GiftBlock';
import { ProfileBlock } from './ProfileBlock';
import { type ChosenImage, type RegistrationRequest, useRegistration } from './useRegistration';
import { useRegistrationForm } from './useRegistrationForm';

/** Whoever waits for longer may leave. */
const PATIENCE_MS = 10_000;

export interface FormStageHandle {
  /** What the person typed would be lost. */
  readonly isDirty: () => boolean;
  /** While the brand is "asked" nobody can leave, unless it is "silent". */
  readonly getProgress: () => 'open' | 'asked' | 'silent';
}

interface FormStageProps {
  readonly ref: Ref<FormStageHandle>;
  readonly request: RegistrationRequest;
  readonly layout: JoinLayout;
  readonly brandName: string;
  readonly welcomeOffer?: WelcomeOffer;
  /** The person was asked to join, and not to register a card that they have. */
  readonly isJoining: boolean;
  /** Another face than the first. */
  readonly chosenImage?: ChosenImage;
  readonly onClose: () => void;
  /** Nothing is sent any more: the person has closed the form, which takes taps until it is gone. */
  readonly isLeaving: () => boolean;
  readonly onSuccess: (cardId: string) => void;
  readonly isPrimarySuccess: boolean;
  readonly reattachTick: SharedValue<number>;
}

export function FormStage({
  ref,
  request,
  layout,
  brandName,
  welcomeOffer,
  chosenImage,
  onClose,
  isLeaving,
  isJoining,
  onSuccess,
  isPrimarySuccess,
  reattachTick,
}: FormStageProps) {
  const { t } = useTranslation();
  const form = useRef<FormHandle>(null);
  const { content, ask } = useRegistrationForm(request);
  const { isBusy, submit } = useRegistration({ request, form, content, ask, chosenImage, isLeaving, onSuccess });
  const isSilent = useLongWait(isBusy && !isPrimarySuccess, PATIENCE_MS);
  const { offsetStyle } = useKeyboard();
  const progress = isSilent ? 'silent' : isBusy ? 'asked' : 'open';
  useImperativeHandle(
    ref,
    () => ({ isDirty: () => form.current?.formState.isDirty ?? false, getProgress: () => progress }),
    [progress],
  );

  const { cardId, masterId, trigger } = request;
  useEffect(() => {
    globalEventEmitter.emit(Events.CARD_REGISTRATION_FORM_VIEW, { cardId, masterId, trigger }, 'FormStage');
  }, [cardId, masterId, trigger]);

  const toolbar = (
    <CardEditToolbar
      primaryButtonLabel={t(isJoining ? 'card.registration.joinAsMember' : 'card.registration.register')}
      onPrimaryPress={submit}
      onBackPress={onClose}
      isPrimaryLoading={isBusy}
      isPrimarySuccess={isPrimarySuccess}
      longWaitNote={isSilent ? t('card.registration.silent') : undefined}
      // Nobody joins without having seen what the brand asks and its terms.
      isPrimaryDisabled={!content}
      style={offsetStyle}
    />
  );
  return (
    <FormFrame layout={layout} brandName={brandName} footer={toolbar}>
      {welcomeOffer ? <GiftBlock offer={welcomeOffer} /> : null}
      {content ? <ProfileBlock {...content} /> : null}
      {content?.definition ? (
        <Form
          definition={content.definition}
          defaultValues={content.initialValues}
          formRef={form}
          validationPlacement="inline"
          reattachTick={reattachTick}
        />
      ) : null}
    </FormFrame>
  );
}
