/**
 * Carries out what the person answers to an engagement: a card that a brand offers, an offer or a
 * stamp that has arrived.
 */
import { type EventBus, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';

export interface Engagement {
  /** Of the card, or of the engagement itself. */
  engageId: string;
  object: string;
  data?: { ids?: readonly string[]; notifyId?: string };
}

interface CloseOptions {
  skipRediscovery?: boolean;
  /** Not to be shown again before the next start. */
  sessionDismiss?: boolean;
}

type Answered = Pick<PartyServices, 'cardService' | 'offerService' | 'rewardService'>;

const EMITTER = 'lazyServices';
const log = logger(EMITTER);

/** Offers and stamps come in numbers: after one of them the next is not looked for at once. */
const COMES_IN_NUMBERS: readonly string[] = ['offer', 'reward'];

/** The services are asked for at each answer: the engagement service is built before some of them are needed. */
export function engagementCallbacks(services: Answered, eventEmitter: EventBus = globalEventEmitter) {
  const notifyStamps = async ({ object, data }: Engagement, isAccepted: boolean): Promise<void> => {
    const [id] = data?.ids ?? [];
    if (object === 'reward' && id && data?.notifyId) {
      await services.rewardService.notifyStamps(id, data.notifyId, isAccepted);
    }
  };

  return {
    onAccept: async (engagement: Engagement): Promise<void> => {
      const { engageId, object, data } = engagement;
      log.debug('Engagement accepted', { engageId, object });
      const skipRediscovery = COMES_IN_NUMBERS.includes(object);
      eventEmitter.emit(Events.ENGAGEMENT_ACCEPTED, { engageId, skipRediscovery }, EMITTER);
      if (object === 'card') {
        services.cardService
          .acceptCard(engageId)
          .catch((cause: unknown) => log.error('Accept trigger failed', { engageId }, cause));
      }
      const [id] = data?.ids ?? [];
      if (object === 'offer' && id) await services.offerService.markOfferAsViewed(id);
      await notifyStamps(engagement, true);
    },

    onDecline: async (engagement: Engagement): Promise<void> => {
      const { engageId, object } = engagement;
      log.debug('Engagement declined', { engageId, object });
      if (object === 'card') {
        services.cardService
          .declineCard(engageId)
          .catch((cause: unknown) => log.error('Decline trigger failed', { engageId }, cause));
      }
      await notifyStamps(engagement, false);
      eventEmitter.emit(Events.ENGAGEMENT_DECLINED, { engageId }, EMITTER);
    },

    onClose: ({ engageId }: Engagement, { skipRediscovery, sessionDismiss }: CloseOptions = {}): void => {
      eventEmitter.emit(Events.ENGAGEMENT_CLOSED, { engageId, skipRediscovery, sessionDismiss }, EMITTER);
    },
  };
}
