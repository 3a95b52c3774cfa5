/** Where an accepted code leads: a newcomer's next step, by whether a brand has sent a card already. */
import { getText } from '@/core/util/objects';
import { ReceptionStep, UserJourney } from '../state/steps';
import type { ReceptionService, SignIn } from './receptionService';

export type NewcomerRoute = 'ProfileSetup' | 'ValueProposition';

/** The card that a brand has sent before the person came. */
export function findStartupCard({ sync }: SignIn): { cardId: string; cardmasterId: string } | undefined {
  const idOf = (model: string) => sync.filter((row) => row._model === model).map((row) => getText(row, 'id'))[0];
  const [cardId, cardmasterId] = [idOf('card'), idOf('cardmaster')];
  return cardId && cardmasterId ? { cardId, cardmasterId } : undefined;
}

export function admitNewcomer(reception: ReceptionService, signIn: SignIn): NewcomerRoute {
  const card = findStartupCard(signIn);
  // The journey first: it decides which steps may follow.
  if (card) {
    const userJourney = UserJourney.NEW_USER_STARTUP_CARD;
    reception.updateState({ ...card, userJourney, hasStartupCard: true, isNewUser: true });
    reception.transitionToStep(ReceptionStep.CARD_REVEAL);
    return 'ProfileSetup';
  }
  reception.updateState({
    hasStartupCard: false,
    isNewUser: true,
    userJourney: UserJourney.NEW_USER_WALLET_DISCOVERY,
  });
  reception.transitionToStep(ReceptionStep.VALUE_PROPOSITION);
  return 'ValueProposition';
}
