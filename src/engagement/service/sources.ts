/** Where engagements come from, the most important first. */
import type { PartyServices } from '@/core/services';
import type { PlainObject } from '@/core/util/objects';
import type { Engage } from './engagement';

interface Found {
  readonly action: string;
  readonly engageId: string;
  readonly issuedAt?: Date;
  readonly data: object;
}

export interface EngagementSource {
  readonly name: 'card' | 'reward' | 'offer' | 'action';
  /**
   * The next one of the card, or of any for "*", that is not among those to pass over. `interrupted` are records that
   * count as untold, since nobody has answered to them.
   */
  find(cardId: string, passOver: readonly string[], interrupted: readonly string[]): Promise<Engage | undefined>;
}

export type SourceServices = Pick<
  PartyServices,
  'actionRepository' | 'cardRepository' | 'cardService' | 'offerRepository' | 'offerService' | 'rewardService'
>;

function source<Candidate extends Found>(
  name: EngagementSource['name'],
  next: (cardId: string, passOver: readonly string[], interrupted: readonly string[]) => Promise<Candidate | undefined>,
  /** Adds what the person sees of it. Fails when it is gone. */
  prepare: (candidate: Candidate) => Promise<object> | object,
): EngagementSource {
  return {
    name,
    async find(cardId, passOver, interrupted) {
      const found = await next(cardId, passOver, interrupted);
      if (!found) return undefined;
      const data: PlainObject = { ...(await prepare(found)) };
      const { engageId, action, issuedAt } = found;
      const card = typeof data.cardId === 'string' ? data.cardId : undefined;
      const isStored = name === 'action';
      return { engageId, action, issuedAt, isStored, object: String(data.object), cardId: card, data };
    },
  };
}

/** Each service is asked for when it is needed: this is made before some of them are. */
export const engagementSources = (services: SourceServices): readonly EngagementSource[] => [
  source(
    'card',
    (cardId, passOver) => services.cardRepository.nextEngage(cardId, passOver),
    (candidate) => services.cardService.prepareEngage(candidate),
  ),
  source(
    'reward',
    (cardId, passOver) => services.rewardService.nextEngage(cardId, passOver),
    (candidate) => services.rewardService.prepareEngage(candidate),
  ),
  source(
    'offer',
    (cardId, passOver, interrupted) => services.offerRepository.nextEngage(cardId, passOver, interrupted),
    // Tickets present themselves.
    (candidate) => (candidate.action === 'ticket' ? candidate.data : services.offerService.prepareEngage(candidate)),
  ),
  source(
    'action',
    (cardId, passOver) => services.actionRepository.nextEngage(cardId, passOver),
    ({ data }) => data,
  ),
];
