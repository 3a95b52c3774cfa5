/** What follows a payment for cards: they are announced, accepted, and registered or opened. */
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { getField, getText, getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import { StepType } from '@/data/records/cards/cardMaster';
import type { BalanceStyle } from '../face/types';
import { buildGiftCardHintParams } from '../giftCards/giftCardSale';
import type { CardHints } from '../list/routes';
import { openCard } from '../openCard';
import type { CardRegistrationRequest } from '../registrationRequest';
import { syncNow } from '../services/syncNow';

const log = logger('CardPurchase');

export interface Purchase {
  /** For a new card that has to be registered. Made before the payment, which may take long: records change. */
  readonly registration: CardRegistrationRequest;
  /** The card that was renewed or upgraded. */
  readonly targetCardId?: string;
  /** How its program prints what is on a card. */
  readonly balanceStyle?: BalanceStyle;
  /** A new member tells the brand about themselves, whatever step the card stands at. */
  readonly needsRegistration?: boolean;
}

/** What became of it: the person is with the card, fills in a form over this screen, or is left here. */
export type PurchaseEnd = 'opened' | 'registering' | 'missing';

/** The reply also brings cards that only paid, and its steps are no part of what is stored. */
function boughtRows(result: unknown, masterId: string): { id: string; row: PlainObject }[] {
  return objectsIn(getValue(result, 'syncData')).flatMap((row) => {
    const id = getText(row, 'id');
    return id && row.masterId === masterId ? [{ id, row }] : [];
  });
}

function stepOf(row: PlainObject): unknown {
  const steps = getField(row, 'flow.steps', 'list') ?? [];
  return row.step ?? steps[Math.max(0, getField(row, 'flow.at', 'number') ?? 0)];
}

function announce(cardIds: readonly string[], { registration: { masterId, personId } }: Purchase): void {
  for (const cardId of cardIds) {
    emitSystemEvent(Events.CARD_CREATED, { cardId, masterId, personId, skipEngage: true });
  }
}

/** Who has paid for a card has said yes to it, also to one that has still to be registered. */
async function accept(cardId: string): Promise<void> {
  try {
    await getPartyServices().cardService.acceptCard(cardId);
  } catch (cause) {
    log.warn('Bought card not accepted', { cardId }, cause);
  }
}

/** The money has gone, but the reply doesn't say for what: the card comes with a synchronisation. */
function recover({ registration, targetCardId }: Purchase): PurchaseEnd {
  log.error('Payment succeeded without a card in its reply', { masterId: registration.masterId });
  void syncNow('Card');
  if (!targetCardId) return 'missing';
  openCard(targetCardId);
  return 'opened';
}

function hintsOf(row: PlainObject, { registration, balanceStyle }: Purchase): CardHints {
  const { brand, images = [] } = registration;
  // There may be fewer faces than amounts; the wallet shows the first one then, too.
  const wanted = getField(row, 'imageIndex', 'number') ?? 0;
  const imageIndex = images[wanted] ? wanted : 0;
  const balance = getField(row, 'storedValue.balance', 'number');
  const hints = buildGiftCardHintParams({ name: brand.name, images }, imageIndex, balance, balanceStyle);
  return { ...hints, balanceCurrency: getText(row, 'storedValue.currency.code') };
}

export function welcomeBoughtCards(result: unknown, purchase: Purchase): PurchaseEnd {
  const { registration, needsRegistration, targetCardId } = purchase;
  const [first, ...others] = boughtRows(result, registration.masterId);
  if (!first) return recover(purchase);
  const otherIds = others.map(({ id }) => id);
  if (!targetCardId) for (const id of [first.id, ...otherIds]) void accept(id);
  if (needsRegistration || stepOf(first.row) === StepType.REGISTER) {
    emitSystemEvent(Events.CARD_REGISTRATION_REQUESTED, { ...registration, cardId: first.id });
    announce(otherIds, purchase);
    return 'registering';
  }
  announce([first.id, ...otherIds], purchase);
  openCard(first.id, hintsOf(first.row, purchase));
  return 'opened';
}
