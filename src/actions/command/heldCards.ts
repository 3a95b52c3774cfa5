/** Cards that the person has, as actions see them. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import { type Card, isBeingGiven, isCardActive, isCardHeld, isCardOffered, stepAt } from '@/data/records/cards/card';
import { type CardMaster, isManagedCard, StepType } from '@/data/records/cards/cardMaster';

export const isVisible = (card: Card): boolean => isCardHeld(card);
export const isHidden = ({ deletedAt, hiddenAt }: Card): boolean => !deletedAt && Boolean(hiddenAt);

export const needsRegistration = (card: Card, cardMaster: CardMaster): boolean =>
  isManagedCard(cardMaster) &&
  Boolean(card.flow?.steps?.includes(StepType.REGISTER)) &&
  !isBeingGiven(card) &&
  !card.when?.registered;

/** It can be used: nothing of its way to the person is left to do. */
export const isActive = (card: Card, cardMaster: CardMaster): boolean =>
  isCardActive(card) &&
  !isCardOffered(card) &&
  (stepAt(card.flow ?? {}) === StepType.DONE || !needsRegistration(card, cardMaster));

/** The one of several that an action of this program is about. */
export const chooseCard = (
  cards: readonly Card[],
  cardMaster: CardMaster,
  preferredCardId?: string,
): Card | undefined =>
  cards.find(({ id }) => id === preferredCardId) ??
  cards.find((card) => isActive(card, cardMaster)) ??
  cards.find((card) => needsRegistration(card, cardMaster)) ??
  cards[0];

/** The first card of the first program that has one. */
export const pickByProgram = (cards: readonly Card[], masterIds: readonly string[]): Card | undefined =>
  masterIds.map((masterId) => cards.find((card) => card.masterId === masterId)).find(Boolean);

/**
 * Which card is meant where one of these programs is needed, or a code is for them: the one on which the person stands
 * if it is of them, before any other that can be used. Without programs it is that one.
 */
export async function findMeantCard(
  masterIds: readonly string[],
  here: ReadonlyArray<string | undefined>,
  { cardRepository }: HoldingServices,
): Promise<Card | undefined> {
  const ids = here.filter((id) => id !== undefined);
  const [first] = ids;
  if (masterIds.length === 0) return (first && (await cardRepository.findById(first))) || undefined;
  for (const id of ids) {
    const card = await cardRepository.findById(id);
    if (card && masterIds.includes(card.masterId) && isCardActive(card)) return card;
  }
  const held = await cardRepository.findByMasterIds(masterIds);
  return pickByProgram(
    held.filter((card) => isCardActive(card)),
    masterIds,
  );
}

interface HoldingServices {
  readonly cardRepository: {
    findById(id: string): Promise<Card | null | undefined>;
    findByMasterIds(masterIds: readonly string[]): Promise<readonly Card[]>;
  };
}

interface RestoringServices {
  readonly cardRepository: { update(id: string, changes: PlainObject): Promise<Card> };
  readonly eventEmitter: EventBus;
}

/** Brings a hidden card back into the wallet. */
export async function restoreCard(
  { id, masterId, personId }: Card,
  { cardRepository, eventEmitter }: RestoringServices,
): Promise<Card> {
  const card = await cardRepository.update(id, { hiddenAt: null, visible: true });
  const news = { cardId: id, masterId, personId, timestamp: new Date().toISOString() };
  eventEmitter.emit(Events.CARD_RESTORED, news, 'Actions');
  return card;
}
