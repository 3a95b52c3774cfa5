/** Some bags only members of certain programs may order. */
import { AppError } from '@/core/errors/appError';
import { SYSTEM } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { getText, getValue, textsIn } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { BagRecord } from '../bagRecord';
import { THROUGH_ORVIK } from '../vocabulary';

const EMITTER = 'CheckoutOrchestrator';
const REASON = 'membership_required';

export interface MembershipSources {
  readonly eventEmitter: EventBus;
  readonly cardRepository: { findByMasterIds(masterIds: readonly string[]): Promise<readonly unknown[]> };
  readonly cardMasterRepository: { findById(id: string): Promise<CardMaster | null> };
}

export async function requireMembership({ policy }: Pick<BagRecord, 'policy'>, sources: MembershipSources) {
  const cardMasterIds = textsIn(getValue(policy, 'checkout.requires.cardMasterIds')) ?? [];
  if (cardMasterIds.length === 0 || (await sources.cardRepository.findByMasterIds(cardMasterIds)).length > 0) return;
  const masters = await Promise.all(cardMasterIds.map((id) => sources.cardMasterRepository.findById(id)));
  const master = masters.find((found) => found?.name);
  const now = new Date().toISOString();
  const news = {
    cardMasterIds,
    cardMaster: master && { id: master.id, name: master.name, logo: master.images[0]?.front },
    title: translate('bag.membersOnly.title'),
    message: translate('bag.membersOnly.message'),
    through: { type: THROUGH_ORVIK, format: 'checkout', touchedAt: now },
    timestamp: now,
  };
  sources.eventEmitter.emit<string>(Events.MEMBERSHIP_REQUIRED, news, EMITTER);
  const details = { reason: REASON, cardMasterIds };
  throw new AppError({ code: SYSTEM.SYSTEM_ORDER_ERROR, message: 'Membership required for checkout', details });
}

/** The programs of which the person has to join one, if that is why they can't order. */
export const membershipsAskedFor = (cause: unknown): readonly string[] =>
  getText(cause, 'details.reason') === REASON ? (textsIn(getValue(cause, 'details.cardMasterIds')) ?? []) : [];
