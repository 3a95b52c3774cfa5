/** What the buttons of a card's steps do. */
import { StackActions, useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { acceptSharedCard } from '@/cards/flow/acceptSharedCard';
import { progressCard } from '@/cards/flow/progressCard';
import { confirmDecline } from '@/cards/formScreen/questions';
import { payForCard } from '@/cards/purchase/cardStepPayment';
import { buildCardRegistrationRequest, buildWelcomeOfferPayload } from '@/cards/registrationRequest';
import { emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { type Card, stepAt } from '@/data/records/cards/card';
import { type CardMaster, StepType } from '@/data/records/cards/cardMaster';
import { ShareMode } from '@/data/records/person/sharing';
import { knownModes } from '@/sharing/rules';
import { showProgram } from '../showProgram';

const EMITTER = 'CardStepRenderer';
const log = logger(EMITTER);

/** The server moves a card on; what it decided comes with the card. */
const fetchCards = (): void => globalEventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'Card' }, EMITTER);

interface StepOptions {
  /** The face that the person has just chosen. */
  readonly imageIndex?: number;
  readonly onStepComplete?: () => void;
}

export function useStepActions(card: Card, cardMaster: CardMaster, { imageIndex, onStepComplete }: StepOptions) {
  const navigation = useNavigation();
  return useMemo(() => {
    const { id: cardId } = card;
    const { cardService, personService } = getPartyServices();
    /** Without one the card is ready with the yes itself. */
    const hasForm = (stepAt(card.flow ?? {}) ?? StepType.REGISTER) === StepType.REGISTER;
    const hasNewFace = () => imageIndex !== undefined && imageIndex !== (card.imageIndex ?? 0);

    const register = (trigger: 'card_detail_register' | 'card_detail_accept'): void => {
      const request = buildCardRegistrationRequest({
        cardId,
        masterId: cardMaster.id,
        personId: personService.getPerson()?.id ?? card.personId,
        mode: 'issued',
        cardMaster,
        trigger,
        welcomeOffer: buildWelcomeOfferPayload(card),
      });
      globalEventEmitter.emit(Events.CARD_REGISTRATION_REQUESTED, request, EMITTER);
    };

    const complete = (): void => {
      fetchCards();
      onStepComplete?.();
    };

    return {
      onRegister: () => register('card_detail_register'),
      hasForm,
      /** Only a friend can take a card back; the answer to a brand is kept until the network is there. */
      onAccept: async () => {
        if (hasForm && !card.sharer) cardService.acceptCard(cardId).catch(() => undefined);
        else if ((await acceptSharedCard(cardId)) !== 'accepted') return;
        if (hasForm) register('card_detail_accept');
      },
      onDecline: async () => {
        if (!(await confirmDecline(card, cardMaster))) return;
        cardService.declineCard(cardId).catch(() => undefined);
        navigation.goBack();
      },
      onJoin: () => showProgram(cardMaster.id),
      onPayment: () => payForCard(cardId, cardMaster, personService.getPerson(), complete),
      onShare: async () => {
        if (hasNewFace()) await cardService.updateCard(cardId, { imageIndex });
        // The brand has said how this step gives the card away.
        const [shareMode = ShareMode.CLONE] = knownModes([...card.shareModes]);
        globalEventEmitter.emit(Events.UI_MODAL_SHOW, { modalType: 'share', cardId, shareMode }, EMITTER);
      },
      onUse: async () => {
        try {
          await progressCard(cardId);
          if (hasNewFace()) await cardService.updateCard(cardId, { imageIndex }, { skipSync: true });
          complete();
        } catch (cause) {
          log.error('Failed to activate card', { cardId }, cause);
          emitSystemEvent(Events.UI_TOAST_SHOW, { message: translate('card.activationFailed'), type: 'error' });
        }
      },
      /** The wallet lets the card go where it is seen. */
      onDismiss: () => {
        const performDelete = () => cardService.deleteCard(cardId);
        globalEventEmitter.emit(Events.CARD_DELETE_REQUESTED, { cardId, performDelete }, EMITTER);
        navigation.dispatch(StackActions.popToTop());
      },
      onEnableNotifications: () => {
        const permission = 'notifications';
        const primer = { engageId: `primer_${permission}`, action: 'primer', permission, force: true };
        globalEventEmitter.emit(Events.ENGAGEMENT_READY, primer, EMITTER);
      },
    };
  }, [card, cardMaster, imageIndex, onStepComplete, navigation]);
}
