/** Saves the profile and ends onboarding: one run at a time, from the press to its end. */
import { type RefObject, useRef, useState } from 'react';
import { RECEPTION } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getReceptionServices } from '@/core/services';
import { isFilled, type PlainObject } from '@/core/util/objects';
import { isDoneWithin } from '@/core/util/timing';
import type { FormHandle } from '@/forms/form/BaseForm';
import { showDialog } from '@/shared/ui/overlays/showDialog';
import { profileDraft } from './profileDraft';
import { describeMember, saveProfile } from './profileRecord';

const SOURCE = 'ProfileSetupScreen';
/** A brand that takes longer finds the newcomer in their wallet. */
const BRAND_PATIENCE_MS = 10_000;
const log = logger(SOURCE);

const tell = (code: string) =>
  showDialog({
    title: translate('err.title'),
    message: errMessage(code),
    buttons: [{ title: translate('buttons.ok') }],
  });

/** A card that a brand has sent to the newcomer, who has said yes to it. */
export interface StartupCard {
  readonly id: string;
  readonly name: string;
  /** Who passed it on. */
  readonly sharerId?: string;
  /** The brand has made them a member when it sent the card. */
  readonly isRegistered: boolean;
}

type Register = (card: StartupCard, values: PlainObject, mobile: string) => Promise<void>;

/** Without the brand's answer the card itself offers to register later. */
function useRegistration(): Register {
  /** Also while it is under way: whoever has to save once more is no second member. */
  const registration = useRef<Promise<void>>(undefined);
  return ({ id, sharerId }, values, mobile) => {
    const { receptionService } = getReceptionServices();
    registration.current ??= receptionService
      .registerCard(id, describeMember(values, mobile), sharerId ? { sharer: sharerId } : {})
      .catch((cause: unknown) => {
        registration.current = undefined;
        log.warn('Card registration failed (non-blocking):', { cardId: id }, cause);
      });
    return registration.current;
  };
}

async function saveAndComplete(values: PlainObject, card: StartupCard | undefined, register: Register): Promise<void> {
  const { personService, receptionService } = getReceptionServices();
  const { userId, phoneNumber, ...facts } = receptionService.getState();
  if (!userId || !phoneNumber) {
    log.error('Critical - No validated userId at submit');
    await tell(RECEPTION.SESSION_INVALID);
    return;
  }
  feel('selection', 'profile_submit_initiated');
  await saveProfile(personService, userId, { phoneNumber, ...facts }, values);
  feel('notificationSuccess', 'profile_updated_success');
  if (card && !card.isRegistered) await isDoneWithin(BRAND_PATIENCE_MS, register(card, values, phoneNumber));
  const completed = {
    ...(card && { cardId: card.id, cardName: card.name }),
    hasCard: card !== undefined,
    fieldsCompleted: Object.keys(values).filter((name) => isFilled(values[name])),
    journey: card ? 'startup_card' : 'wallet_discovery',
  };
  emitSystemEvent(Events.RECEPTION_PROFILE_COMPLETED, completed, undefined, SOURCE);
  profileDraft.forget();
  await receptionService.completeReceptionFlow();
}

export function useProfileSave(form: RefObject<FormHandle | null>, card?: StartupCard) {
  const [isBusy, setBusy] = useState(false);
  const isInFlight = useRef(false);
  const register = useRegistration();

  const save = async (): Promise<void> => {
    if (isInFlight.current || !form.current) return;
    isInFlight.current = true;
    try {
      const result = await form.current.submit();
      if (result.success) {
        setBusy(true);
        await saveAndComplete(result.data, card, register);
      } else if (!result.cancelledAgreement) {
        feel('notificationError', 'profile_validation_error');
      }
    } catch (cause) {
      log.error('Submission failed:', cause);
      void tell(RECEPTION.PROFILE_SAVE_FAILED);
    }
    isInFlight.current = false;
    setBusy(false);
  };

  return { isBusy, save };
}
