/** What onboarding gets from the app around it: the signed-in mode's early start, and its own later screens. */
import { logger } from '@/core/log/logger';
import { getReceptionServices, hasPartyServices } from '@/core/services';
import { DatabaseManager } from '@/data/database/manager';
import type { OnboardingHost } from '@/reception/host';
import { loadScreens, ProfileSetup, ValueProposition } from './lateScreens';

const log = logger('onboardingHost');

async function begin(): Promise<void> {
  try {
    const { bootstrapParty, preloadCardImages } = await import('../later');
    const { cardId, cardmasterId } = getReceptionServices().receptionService.getState();
    // The invitation to it comes next.
    if (cardId && cardmasterId) preloadCardImages(cardId, cardmasterId);
    const { cardService } = await bootstrapParty();
    // A card that a brand has sent stays in the wallet only once the brand knows that the person saw it.
    if (cardId) await cardService.markNotified([cardId]);
  } catch (cause) {
    log.warn('Party bootstrap error', {}, cause);
  }
}

async function prepareScreens(): Promise<void> {
  try {
    const { prefetchWelcomeCards } = await loadScreens();
    prefetchWelcomeCards(DatabaseManager.getInstance());
  } catch (cause) {
    log.warn('Late screens not loaded yet', {}, cause);
  }
}

/** One for each stay in the mode before sign-in. */
export function createOnboardingHost(): OnboardingHost {
  let start: Promise<void> | null = null;
  return {
    startParty() {
      start ??= begin();
      return start;
    },
    async endEarlierParty() {
      if (!hasPartyServices()) return;
      const { disposePartyServices, bootstrapParty } = await import('../later');
      await disposePartyServices();
      // The remote service went with the others, and is needed for what follows.
      await bootstrapParty();
    },
    loadScreens: () => void prepareScreens(),
    ValueProposition,
    ProfileSetup,
  };
}
