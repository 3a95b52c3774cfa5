import { useEffect } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { WelcomeOffer } from '../invitation/welcomeOffer';
import type { JoinStage } from './useJoinStages';

/** So many members are worth a mention. */
const MANY_MEMBERS = 10_000;

interface Viewed {
  readonly cardId: string;
  readonly masterId: string;
  readonly trigger: string;
  readonly welcomeOffer?: WelcomeOffer;
  readonly memberCount?: number;
}

/** Tells the statistics what an invitation had to offer. */
export function useInvitationView(
  { cardId, masterId, trigger, welcomeOffer, memberCount = 0 }: Viewed,
  stage: JoinStage,
): void {
  useEffect(() => {
    if (stage !== 'zarbo') return;
    const hasSocialProof = memberCount >= MANY_MEMBERS;
    const view = {
      cardId,
      masterId,
      trigger,
      memberCount,
      hasSocialProof,
      hasWelcomeOffer: welcomeOffer !== undefined,
      hasOfferImage: Boolean(welcomeOffer?.imageUrl),
      socialProofType: hasSocialProof ? 'member_count' : null,
    };
    globalEventEmitter.emit(Events.CARD_ZARBO_VIEW, view, 'CardRegistrationFlow');
  }, [cardId, masterId, trigger, welcomeOffer, memberCount, stage]);
}
