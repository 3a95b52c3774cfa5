/** The ways out of the flow that lead to no card. Each ends it once, and what waited for the card is dropped. */
import { type RefObject, useRef } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { FormStageHandle } from '../form/FormStage';
import type { ExpansionAnimation } from '../motion/useExpansionAnimation';
import { askToFinishLater, canCloseRegistrationForm } from './discard';

const EMITTER = 'CardRegistrationFlow';

interface Leaving {
  readonly cardId: string;
  readonly masterId: string;
  readonly motion: ExpansionAnimation;
  readonly form: RefObject<FormStageHandle | null>;
  readonly hasImageChange: boolean;
  readonly onDismiss: () => void;
}

export function useLeaving({ cardId, masterId, motion, form, hasImageChange, onDismiss }: Leaving) {
  /** Also while the person is asked whether they mean it. */
  const isLeaving = useRef(false);
  const shownAt = useRef(Date.now());
  const tellDecline = () => globalEventEmitter.emit(Events.CARD_ZARBO_DECLINE, { masterId }, EMITTER);

  const decline = (): void => {
    if (isLeaving.current) return;
    isLeaving.current = true;
    tellDecline();
    motion.triggerExit(onDismiss);
  };

  const closeForm = async (): Promise<void> => {
    const progress = form.current?.getProgress();
    if (isLeaving.current || progress === 'asked') return;
    isLeaving.current = true;
    const isDirty = form.current?.isDirty() ?? false;
    // What a silent brand was sent is not lost.
    isLeaving.current =
      progress === 'silent' ||
      (await canCloseRegistrationForm({ isDirty, hasImageChange, confirmDiscard: askToFinishLater }));
    if (!isLeaving.current) return;
    const durationMs = Date.now() - shownAt.current;
    globalEventEmitter.emit(Events.CARD_REGISTRATION_ABANDON, { cardId, masterId, durationMs, stage: 'form' }, EMITTER);
    tellDecline();
    motion.triggerFullscreenExit(onDismiss);
  };

  return { decline, closeForm, isLeaving: () => isLeaving.current };
}
