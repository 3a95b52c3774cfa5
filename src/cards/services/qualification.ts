/**
 * Whether a person may join a card program, renew a card that ends, or trade another card in, by the
 * rules that the brand publishes. The server has the last word; this saves the person the way there.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, PolicyQualifierType } from '@/data/records/cards/cardMaster';
import type { CardMasterRepositoryService, RelatedCard } from '../records/cardMasterRepository';
import type { CardRepositoryService } from '../records/cardRepository';
import { Refusal } from './refusals';

interface Qualified {
  join: { key: typeof PolicyQualifierType.JOIN /** Absent without a limit. */; quantity?: number };
  renew: { key: typeof PolicyQualifierType.RENEW; cardIds: string[] };
  upgrade: { key: typeof PolicyQualifierType.UPGRADE; cardIds: string[] };
}

export interface Qualification extends Partial<Qualified> {
  /** For at least one of the three. */
  qualified: boolean;
  /** Why not for the others. */
  reasons: Refusal[];
  /** What the person could do about it; no brand says so yet. */
  requirements: string[];
  /** The person's cards of the program. */
  existing: { cardIds: string[] };
  /** Cards that rule out joining. */
  excluded?: { cardIds: string[] };
  /** Cards of programs that belong together with this one. */
  related?: { cards: RelatedCard[] };
}

const { JOIN, RENEW, UPGRADE } = PolicyQualifierType;

/** One of the rules of a program; each kind has its own members. */
interface Qualifier {
  readonly before?: string | null;
  readonly after?: string | null;
  readonly fromMasters?: readonly string[];
  readonly relatedMasters?: readonly string[];
}

interface QualifierContext {
  readonly personId: string;
  /** Their cards of the program that can be used. */
  readonly ownedCards: readonly Card[];
  readonly excludeCardMasterIds: readonly string[];
  readonly currentTime: Date;
}

/** Cards for each person and order, of which 0 is no limit, and those that the person has. */
interface CardLimits {
  readonly perUser: number;
  readonly perOrder: number;
  readonly owned: number;
}

interface QualifierOutcome {
  readonly key: PolicyQualifierType;
  readonly qualified: boolean;
  /** How many more cards the person may get; absent without a limit. */
  readonly quantity?: number;
  readonly cardIds: string[];
  readonly excludedCardIds: string[];
  readonly reason?: Refusal;
}

const idsOf = (cards: readonly Pick<Card, 'id'>[]): string[] => cards.map(({ id }) => id);

/** Durations are whole days, such as "P-30D"; any other text moves nothing. */
export function addDuration(date: Date, duration: string): Date {
  const days = Number(/^P(-?\d+)D$/.exec(duration)?.[1] ?? 0);
  const moved = new Date(date);
  moved.setDate(moved.getDate() + days);
  return moved;
}

function isRenewable({ endTime }: Card, { before, after }: Qualifier, now: Date): boolean {
  if (!endTime) return false;
  return (!before || addDuration(endTime, before) < now) && (!after || addDuration(endTime, after) > now);
}

export class QualificationEngine {
  constructor(
    private readonly cardMasterRepository: CardMasterRepositoryService,
    private readonly cardRepository: CardRepositoryService,
    private readonly eventEmitter: EventBus,
  ) {}

  /** `ownedCards`: the person's cards of the program that can be used. */
  async evaluateQualification(
    master: CardMaster,
    personId: string,
    ownedCards: readonly Card[],
  ): Promise<Qualification> {
    const { perUser, perOrder, qualifiers } = master.policies ?? {};
    const { excludeCardMasterIds } = master;
    const context = { personId, ownedCards, excludeCardMasterIds, currentTime: new Date() };
    const limits = { perUser: perUser ?? 0, perOrder: perOrder ?? 0, owned: ownedCards.length };
    const join = await this.evaluateQualifier(JOIN, qualifiers?.join, context, limits);
    const renew = qualifiers?.renew && (await this.evaluateQualifier(RENEW, qualifiers.renew, context, limits));
    const upgrade = qualifiers?.upgrade && (await this.evaluateQualifier(UPGRADE, qualifiers.upgrade, context, limits));
    const outcomes = [join, renew, upgrade].flatMap((outcome) => outcome ?? []);
    const relatedMasters = qualifiers?.join?.relatedMasters ?? [];
    const related = await this.cardMasterRepository.findRelatedCards(relatedMasters, this.cardRepository, personId);

    const { quantity, excludedCardIds } = join;
    const result: Qualification = {
      qualified: outcomes.some(({ qualified }) => qualified),
      reasons: outcomes.flatMap(({ reason }) => reason ?? []),
      requirements: [],
      existing: { cardIds: idsOf(ownedCards) },
      ...(join.qualified && { join: { key: JOIN, ...(quantity !== undefined && { quantity }) } }),
      ...(renew?.qualified && { renew: { key: RENEW, cardIds: renew.cardIds } }),
      ...(upgrade?.qualified && { upgrade: { key: UPGRADE, cardIds: upgrade.cardIds } }),
      ...(excludedCardIds.length > 0 && { excluded: { cardIds: excludedCardIds } }),
      ...(related.length > 0 && { related: { cards: related } }),
    };
    const timestamp = context.currentTime.toISOString();
    const announcement = { cardMasterId: master.id, personId, result, timestamp };
    this.eventEmitter.emit(Events.CARDMASTER_QUALIFIED, announcement, 'QualificationEngine');
    return result;
  }

  async evaluateQualifier(
    key: PolicyQualifierType,
    qualifier: Qualifier | null | undefined,
    context: QualifierContext,
    limits: CardLimits,
  ): Promise<QualifierOutcome> {
    const { personId, ownedCards, excludeCardMasterIds, currentTime } = context;
    if (key === JOIN) {
      const excluded = idsOf(await this.checkExcludedCards(excludeCardMasterIds, personId));
      return judgeJoining(excluded, limits);
    }
    const { fromMasters = [] } = qualifier ?? {};
    const cards =
      key === RENEW
        ? ownedCards.filter((card) => isRenewable(card, qualifier ?? {}, currentTime))
        : (await this.findEffective(fromMasters, personId)).filter(({ when }) => when?.registered);
    const outcome = { key, qualified: cards.length > 0, cardIds: idsOf(cards), excludedCardIds: [] };
    if (outcome.qualified) return outcome;
    return { ...outcome, reason: key === RENEW ? Refusal.NOTHING_TO_RENEW : Refusal.NOTHING_TO_UPGRADE };
  }

  /** The person's cards that rule out another one. */
  checkExcludedCards(excludeCardMasterIds: readonly string[], personId: string): Promise<readonly Card[]> {
    return this.findEffective(excludeCardMasterIds, personId);
  }

  private findEffective(masterIds: readonly string[], personId: string): Promise<readonly Card[]> {
    return this.cardMasterRepository.findEffectiveCardsForMasters(masterIds, this.cardRepository, personId);
  }
}

function judgeJoining(excludedCardIds: string[], { perUser, perOrder, owned }: CardLimits): QualifierOutcome {
  const left = Math.min(perUser ? perUser - owned : Number.POSITIVE_INFINITY, perOrder || Number.POSITIVE_INFINITY);
  const outcome = { key: JOIN, cardIds: [], excludedCardIds };
  if (excludedCardIds.length > 0) return { ...outcome, qualified: false, reason: Refusal.EXCLUDED };
  if (left <= 0) return { ...outcome, qualified: false, reason: Refusal.LIMIT_REACHED };
  return { ...outcome, qualified: true, ...(Number.isFinite(left) && { quantity: left }) };
}

export const createQualificationEngine = (
  ...collaborators: ConstructorParameters<typeof QualificationEngine>
): QualificationEngine => new QualificationEngine(...collaborators);
