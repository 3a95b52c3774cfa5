/**
 * Whether a person may join a card program, renew a card that ends, or trade another card in, by the
 * rules that the brand publishes. The server has the last word; this saves the person the way there.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, PolicyQualifierType } from '@/data/records/cards/cardMaster';
import type { PolicyQualifiersRenew, PolicyQualifiersUpgrade } from '@/data/records/cards/cardMasterParts';
import type { CardMasterRepositoryService } from '../records/cardMasterRepository';
import type { CardRepositoryService } from '../records/cardRepository';
import { Refusal } from './refusals';

export interface RelatedCard {
  id: string;
  masterId: string;
  cardName: string;
}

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
  /** The person's cards of the program. */
  existing: { cardIds: string[] };
  /** Cards that rule out joining. */
  excluded?: { cardIds: string[] };
  /** Cards of programs that belong together with this one. */
  related?: { cards: RelatedCard[] };
}

const idsOf = (cards: readonly Pick<Card, 'id'>[]): string[] => cards.map(({ id }) => id);

/** Durations are whole days, such as "P-30D"; any other text moves nothing. */
function addDuration(date: Date, duration: string): Date {
  const days = Number(/^P(-?\d+)D$/.exec(duration)?.[1] ?? 0);
  const moved = new Date(date);
  moved.setDate(moved.getDate() + days);
  return moved;
}

/** How many more cards the person may get; 0 in either policy is no limit. */
function remainingQuantity({ policies }: CardMaster, owned: number): number {
  const { perUser, perOrder } = policies ?? {};
  return Math.min(perUser ? perUser - owned : Number.POSITIVE_INFINITY, perOrder || Number.POSITIVE_INFINITY);
}

function isRenewable({ endTime }: Card, { before, after }: PolicyQualifiersRenew, now: Date): boolean {
  if (!endTime) return false;
  return (!before || addDuration(endTime, before) < now) && (!after || addDuration(endTime, after) > now);
}

export class QualificationEngine {
  constructor(
    private readonly cardMasterRepository: CardMasterRepositoryService,
    private readonly cardRepository: CardRepositoryService,
    private readonly eventEmitter: EventBus,
  ) {}

  /** `owned`: the person's cards of the program that can be used. */
  async evaluateQualification(master: CardMaster, personId: string, owned: readonly Card[]): Promise<Qualification> {
    const { join, renew, upgrade } = master.policies?.qualifiers ?? {};
    const excluded = await this.cardRepository.findEffectiveCards(master.excludeCardMasterIds, personId);
    const quantity = remainingQuantity(master, owned.length);
    const now = new Date();
    const renewable = renew ? owned.filter((card) => isRenewable(card, renew, now)) : [];
    const upgradable = upgrade ? await this.findUpgradable(upgrade, personId) : [];
    const related = join ? await this.findRelated(join.relatedMasters, personId) : [];

    const mayJoin = quantity > 0 && excluded.length === 0;
    const result: Qualification = {
      qualified: mayJoin || renewable.length > 0 || upgradable.length > 0,
      reasons: [
        ...(mayJoin ? [] : [excluded.length > 0 ? Refusal.EXCLUDED : Refusal.LIMIT_REACHED]),
        ...(renew && renewable.length === 0 ? [Refusal.NOTHING_TO_RENEW] : []),
        ...(upgrade && upgradable.length === 0 ? [Refusal.NOTHING_TO_UPGRADE] : []),
      ],
      existing: { cardIds: idsOf(owned) },
      ...(mayJoin && { join: { key: PolicyQualifierType.JOIN, ...(Number.isFinite(quantity) && { quantity }) } }),
      ...(renewable.length > 0 && { renew: { key: PolicyQualifierType.RENEW, cardIds: idsOf(renewable) } }),
      ...(upgradable.length > 0 && { upgrade: { key: PolicyQualifierType.UPGRADE, cardIds: idsOf(upgradable) } }),
      ...(excluded.length > 0 && { excluded: { cardIds: idsOf(excluded) } }),
      ...(related.length > 0 && { related: { cards: related } }),
    };
    const announcement = { cardMasterId: master.id, personId, result, timestamp: now.toISOString() };
    this.eventEmitter.emit(Events.CARDMASTER_QUALIFIED, announcement, 'QualificationEngine');
    return result;
  }

  private async findUpgradable({ fromMasters }: PolicyQualifiersUpgrade, personId: string): Promise<Card[]> {
    const cards = await this.cardRepository.findEffectiveCards(fromMasters, personId);
    return cards.filter(({ when }) => when?.registered);
  }

  private async findRelated(masterIds: readonly string[], personId: string): Promise<RelatedCard[]> {
    const cards = await this.cardRepository.findEffectiveCards(masterIds, personId);
    const masters = await this.cardMasterRepository.findByIds([...new Set(cards.map(({ masterId }) => masterId))]);
    const names = new Map(masters.map(({ id, name }) => [id, name]));
    return cards.flatMap(({ id, masterId }) =>
      names.has(masterId) ? { id, masterId, cardName: names.get(masterId) || 'Unknown Card' } : [],
    );
  }
}
