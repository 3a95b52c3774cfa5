/** Where an accepted code leads: a newcomer's next step, by whether a brand has sent a card already. */
import { getText } from '@/core/util/objects';
import { ReceptionStep, UserJourney } from '../state/steps';
import type { ReceptionService, SignIn } from './receptionService';

export type NewcomerRoute = 'ProfileSetup' | 'ValueProposition';

export function admitNewcomer(reception: ReceptionService, { sync }: SignIn): NewcomerRoute {
  const idOf = (model: string) => sync.filter((row) => row._model === model).map((row) => getText(row, 'id'))[0];
  const [cardId, cardmasterId] = [idOf('card'), idOf('cardmaster')];
  // The journey first: it decides which steps may follow.
  if (cardId && cardmasterId) {
    const card = { hasStartupCard: true, isNewUser: true, cardId, cardmasterId };
    reception.updateState({ ...card, userJourney: UserJourney.NEW_USER_STARTUP_CARD });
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
