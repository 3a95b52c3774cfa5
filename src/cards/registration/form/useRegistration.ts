/** Sends the form to the brand: one attempt at a time, from the press until the person may press again. */
import { type RefObject, useRef, useState } from 'react';
import type { CardService } from '@/cards/services/cardService';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import type { PlainObject } from '@/core/util/objects';
import { useIsGone } from '@/core/util/useIsGone';
import type { CardMasterImage } from '@/data/records/cards/cardMasterParts';
import type { FormHandle } from '@/forms/form/BaseForm';
import { cleanValues } from '@/forms/values/formValues';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { NetworkRequiredDialog } from '@/shared/ui/dialogs/NetworkRequiredDialog';
import { tellRegistrationFailure, tellUnseenFaults } from './registrationFailure';
import type { RegistrationForm, RegistrationTarget } from './useRegistrationForm';

const EMITTER = 'FormStage';
const log = logger(EMITTER);

/** The wallet stays as it is until the new card has flown to its place. */
const AFTER_THE_FLIGHT = { deferSync: true, deferUntilEvent: Events.UI_MORPH_COMPLETED } as const;

export interface RegistrationRequest extends RegistrationTarget {
  readonly personId?: string;
  /** For the brand, as the opener gave it. */
  readonly options?: PlainObject;
  /** Where the person asked, for the statistics. */
  readonly trigger: string;
}

export interface ChosenImage {
  readonly index: number;
  readonly image: CardMasterImage;
}

interface Registration {
  readonly request: RegistrationRequest;
  readonly form: RefObject<FormHandle | null>;
  readonly content: RegistrationForm | undefined;
  /** Puts fields before the person that the brand did not take from their profile. */
  readonly ask: (fields: readonly string[]) => void;
  readonly chosenImage?: ChosenImage;
  readonly isLeaving: () => boolean;
  /** The form stays busy from here on: its card is about to fly. */
  readonly onSuccess: (cardId: string) => void;
}

async function register(
  cardService: CardService,
  { cardId, masterId, personId, mode, options = {} }: RegistrationRequest,
  values: PlainObject,
): Promise<string> {
  if (mode !== 'add') return (await cardService.registerIssuedCard(cardId, values, options, AFTER_THE_FLIGHT)).id;
  if (!personId) throw new Error('personId is required for add mode');
  return (await cardService.registerCard(masterId, personId, values, options, AFTER_THE_FLIGHT)).id;
}

/** Goes up with the synchronisation that follows the flight, which shows the card as chosen. */
async function keepImage(cardService: CardService, cardId: string, { index, image }: ChosenImage): Promise<void> {
  try {
    const changes = { imageIndex: index, cardImage: image };
    await cardService.updateCard(cardId, changes, { skipSync: true });
  } catch (cause) {
    log.warn('The chosen picture was not kept', { cardId }, cause);
  }
}

export function useRegistration({ request, form, content, ask, chosenImage, isLeaving, onSuccess }: Registration) {
  const [isBusy, setBusy] = useState(false);
  const isInFlight = useRef(false);
  const isGone = useIsGone();
  /** Signed out, or tired of waiting: what follows is nobody's business here any more. */
  const isOver = () => isGone() || isLeaving();
  const shownAt = useRef(Date.now());

  const readValues = async (): Promise<PlainObject | null> => {
    if (!form.current) return content?.initialValues ?? {};
    const result = await form.current.submit();
    if (result.success) return result.data;
    if (!result.cancelledAgreement) {
      await tellUnseenFaults(Object.keys(form.current.formState.errors), form.current, ask);
    }
    return null;
  };

  /** False when the person is still in front of the form. */
  const attempt = async (): Promise<boolean> => {
    if (!NetworkMonitor.isNetworkAvailable()) {
      await NetworkRequiredDialog.show();
      return false;
    }
    const values = await readValues();
    if (!values) return false;
    const { cardService } = getPartyServices();
    const cardId = await register(cardService, request, cleanValues(values, { keepEmptyStrings: true }));
    if (chosenImage) void keepImage(cardService, cardId, chosenImage);
    if (isOver()) return true;
    onSuccess(cardId);
    const { masterId, trigger } = request;
    const durationMs = Date.now() - shownAt.current;
    globalEventEmitter.emit(Events.CARD_REGISTRATION_COMPLETE, { cardId, masterId, durationMs, trigger }, EMITTER);
    return true;
  };

  const submit = async (): Promise<void> => {
    if (isInFlight.current || isLeaving()) return;
    isInFlight.current = true;
    setBusy(true);
    try {
      if (await attempt()) return;
    } catch (cause) {
      if (isOver()) return;
      log.warn('Registration failed', { masterId: request.masterId }, cause);
      await tellRegistrationFailure(cause, form.current, ask);
    }
    isInFlight.current = false;
    setBusy(false);
  };

  return { isBusy, submit };
}
