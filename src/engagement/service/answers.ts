/** Carries out what the person answers to an engagement, and tells it to whoever waits for the next one. */
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { getField, getText } from '@/core/util/objects';
import type { Engage, EngagementAnswer } from './engagement';

export type AnsweringServices = Pick<
  PartyServices,
  'eventEmitter' | 'cardService' | 'offerService' | 'rewardService' | 'personService'
>;
/** "closed" says neither yes nor no. */
export type Answer = 'accepted' | 'declined' | 'closed';

const EMITTER = 'EngagementPresenter';
const log = logger(EMITTER);

export const firstIdOf = ({ data }: Pick<Engage, 'data'>): string | undefined => getText(data, 'ids.0');

/** The wallet shows a card that was sent from now on; whoever sent it hears of it when there is a network. */
async function noteCard({ cardService }: AnsweringServices, cardId: string, answer: Answer): Promise<void> {
  if (answer === 'accepted') {
    const accepted = await cardService.acceptCard(cardId).catch((cause: unknown) => {
      log.warn('The card was not accepted yet', { cardId }, cause);
    });
    if (accepted && accepted.outcome !== 'accepted') return;
  }
  await cardService.markNotified([cardId]);
}

/** Ends with what the phone has to remember, lest the same pop-up comes again. */
async function note(services: AnsweringServices, engage: Engage, answer: Answer): Promise<void> {
  const id = firstIdOf(engage);
  if (!id) return;
  if (engage.object === 'card') {
    noteCard(services, id, answer).catch((cause: unknown) => log.warn('The card waits', { cardId: id }, cause));
  }
  if (engage.object === 'offer' && answer === 'accepted') await services.offerService.markOfferAsViewed(id);
  if (engage.object !== 'reward') return;
  for (const stamps of getField(engage.data, 'notifyIds', 'list') ?? []) {
    await services.rewardService.notifyStamps(id, String(stamps), answer === 'accepted');
  }
}

export async function giveAnswer(
  services: AnsweringServices,
  engage: Engage,
  answer: Answer,
  more: EngagementAnswer = {},
): Promise<void> {
  const { engageId } = engage;
  await note(services, engage, answer).catch((cause: unknown) => log.warn('Answer not noted', { engageId }, cause));
  const told = { ...more, engageId };
  const { ENGAGEMENT_ACCEPTED, ENGAGEMENT_CLOSED, ENGAGEMENT_DECLINED } = Events;
  if (answer !== 'closed') {
    services.eventEmitter.emit(answer === 'accepted' ? ENGAGEMENT_ACCEPTED : ENGAGEMENT_DECLINED, told, EMITTER);
  }
  services.eventEmitter.emit(ENGAGEMENT_CLOSED, told, EMITTER);
}
