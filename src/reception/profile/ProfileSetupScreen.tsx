/** The last step of onboarding for somebody new: who they are, and the card that a brand may have sent them. */
import { useCallback, useEffect, useState } from 'react';
import type { JoinStage } from '@/cards/registration/flow/useJoinStages';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getPartyServices, getReceptionServices, hasPartyServices } from '@/core/services';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { BrandTheme } from '@/shared/ui/theme/ThemeProvider';
import { useOnboardingHost } from '../host';
import { ReceptionStep } from '../state/steps';
import { DiscoveryProfile } from './DiscoveryProfile';
import { StartupProfile } from './StartupProfile';

const isAtInvitation = (): boolean =>
  getReceptionServices().receptionService.getState().currentStep === ReceptionStep.CARD_REVEAL;

function beginForm(): void {
  if (isAtInvitation()) getReceptionServices().receptionService.transitionToStep(ReceptionStep.PROFILE_SETUP);
}

/** Brings the card's program as it is today, and its stores, while the person fills in the form. */
function completeCard(cardId: string): void {
  emitSystemEvent(Events.SYNC_MODEL_REQUESTED, { models: 'CardMaster' }, undefined, 'ProfileSetupScreen');
  if (hasPartyServices()) void getPartyServices().cardMasterService.fetchPlacesForNewCard(cardId);
}

export function ProfileSetupScreen() {
  const { startParty } = useOnboardingHost();
  const [{ cardId, cardmasterId }] = useState(() => getReceptionServices().receptionService.getState());
  const [initialStage] = useState<JoinStage>(() => (isAtInvitation() ? 'zarbo' : 'form'));
  const [isDeclined, setDeclined] = useState(false);
  const master = useCardMaster(cardmasterId);
  const decline = useCallback(() => {
    // Otherwise a restart would take the card for accepted, and the form would go to its brand. The card
    // itself stays known: its brand may not have heard yet that the person saw it.
    getReceptionServices().receptionService.updateState({ cardmasterId: undefined });
    setDeclined(true);
  }, []);
  // Nothing is behind this screen: the phone's back button would close the app in the middle of the form.
  useScreenBackHandler();
  const [hasParty, setHasParty] = useState(false);
  // Also after a restart, when nothing has begun to start the signed-in mode yet.
  useEffect(() => {
    void startParty().then(() => {
      setHasParty(true);
      if (cardId) completeCard(cardId);
    });
  }, [startParty, cardId]);

  if (!cardId || !master || isDeclined) return <PlainProfile />;
  return (
    <BrandTheme masterId={master.id}>
      <StartupProfile
        cardId={cardId}
        master={master}
        initialStage={initialStage}
        hasParty={hasParty}
        onForm={beginForm}
        onDecline={decline}
      />
    </BrandTheme>
  );
}

function PlainProfile() {
  useEffect(beginForm, []);
  return <DiscoveryProfile />;
}
