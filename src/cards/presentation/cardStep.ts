import { appMeetsMinVersion } from '@/core/version/compareVersions';
import { type Card, CardState, isBeingGiven, isCardTaken, stepOf } from '@/data/records/cards/card';
import { type CardMaster, StepType } from '@/data/records/cards/cardMaster';

const ENDED: ReadonlySet<string> = new Set([CardState.TERMINATED, CardState.REVOKED, CardState.CANCELLED]);

export const STEP_FIELDS = ['state', 'flow', 'sharer', 'when', 'minAppVersion'] as const;
type CardFacts = Partial<Pick<Card, (typeof STEP_FIELDS)[number]>>;
type MasterFacts = Partial<Pick<CardMaster, 'minAppVersion'>>;

/** Taken back by its brand, or given up. */
export const hasEnded = ({ state }: Pick<Card, 'state'>): boolean => ENDED.has(state);

/** What the person has to do next with a card; "done" when it can simply be used. */
export function getCardStep(card: CardFacts | null | undefined, master: MasterFacts | null | undefined): StepType {
  if (card?.state && hasEnded({ state: card.state })) return StepType.DONE;
  // Whoever is to get it may use it from now on; here it can only be taken back.
  if (card?.state && isBeingGiven({ state: card.state })) return StepType.SHARE;
  const leastVersion = card?.minAppVersion || master?.minAppVersion;
  if (leastVersion && !appMeetsMinVersion(leastVersion)) return StepType.UPDATE;
  return stepOf(card ?? {});
}

/** What the card still needs of the person before it is of use. */
export type Awaited = 'yes' | 'form' | 'payment';

export function findAwaited(card: Card): Awaited | undefined {
  const step = getCardStep(card, null);
  if (step === StepType.PAYMENT) return 'payment';
  if (step !== StepType.REGISTER) return undefined;
  return isCardTaken(card) ? 'form' : 'yes';
}
