/**
 * Before a command runs that needs a brand's card: the person has one, gets a hidden one back, or is
 * invited to join, and the command waits for that.
 */
import { throwActionError } from '@/core/errors/actionErrors';
import { ACTION } from '@/core/errors/codes';
import type { PlainObject } from '@/core/util/objects';
import { type Card, isCardInForce } from '@/data/records/cards/card';
import { flagIn } from '../command/data';
import { findMeantCard, isHidden, needsRegistration, pickByProgram, restoreCard } from '../command/heldCards';
import { inviteToJoin, inviteToRegister } from '../command/invitation';
import { type Refusal, requestMembership } from '../command/membership';
import { findNeededMasterIds } from '../command/neededCards';
import type { CommandServices } from '../command/services';
import type { ActionCommand } from '../types';
import { ActionObject, CardAction } from '../vocabulary';

export type PreflightOutcome =
  /** The command needs no card. */
  | { readonly kind: 'skip' }
  | { readonly kind: 'ready'; readonly card: Card }
  | { readonly kind: 'deferred'; readonly masterId: string }
  | { readonly kind: 'refused'; readonly masterId: string; readonly refusal: Refusal }
  | { readonly kind: 'unrouteable'; readonly details: PlainObject };

/** Keeps the command until there is a card of the program. */
export type Hold = (masterId: string) => void;

/** These get cards themselves. */
const GETTERS: readonly string[] = [CardAction.ADD, CardAction.DISCOVER, CardAction.REQUEST];

/** Without `hold` nobody is there to be invited, and a missing card is only reported. */
export async function prepCardRequired(
  command: ActionCommand,
  hold: Hold | null,
  services: CommandServices,
): Promise<PreflightOutcome> {
  const { object, action, data, context = {} } = command;
  if (object === ActionObject.CARD && GETTERS.includes(action)) return { kind: 'skip' };
  const masterIds = await findNeededMasterIds(data, services);
  const isRequired = flagIn(data, 'cardRequired') ?? masterIds.length > 0;
  if (!isRequired) return { kind: 'skip' };
  const [firstMasterId] = masterIds;
  const refuse = (reason: string, details: PlainObject): PreflightOutcome => ({
    kind: 'unrouteable',
    details: { reason, ...details },
  });
  if (!firstMasterId) return refuse('no_card_master_ids', { object, action });

  const { cardRepository, cardMasterService, eventEmitter, personService } = services;
  const card = await findMeantCard(masterIds, [context.cardId], services);
  if (!card) {
    const cards = await cardRepository.findByMasterIds(masterIds, true);
    const usable = cards.filter((one) => isHidden(one) && isCardInForce(one));
    const hidden = pickByProgram(usable, masterIds);
    if (hidden) return { kind: 'ready', card: await restoreCard(hidden, services) };
  }

  const masterId = card?.masterId ?? firstMasterId;
  const personId = personService.getPerson()?.id;
  if (card) {
    const cardMaster = await cardMasterService.findById(masterId);
    if (!cardMaster || !needsRegistration(card, cardMaster)) return { kind: 'ready', card };
  }
  if (!personId) return refuse('no_person', { masterId });
  if (!hold) return refuse('no_card', { masterId });

  const refusal = card ? null : await requestMembership(masterId, personId, services);
  if (refusal) {
    // Joined at the till or on another phone: by now this one knows of the card, too.
    const known = await cardRepository.findByMasterIds(masterIds, true);
    if (known.some((found) => !found.deletedAt && isCardInForce(found)))
      return prepCardRequired(command, hold, services);
    return { kind: 'refused', masterId, refusal };
  }
  const cardMaster = await cardMasterService.findById(masterId);
  if (!cardMaster) return refuse('card_master_not_found', { masterId });
  // The person may have signed out while the server thought about it.
  if (personService.getPerson()?.id !== personId) throwActionError(ACTION.ACTION_CANCELLED);

  // Held first: whoever accepts the invitation finds what waits for it.
  hold(masterId);
  const invitation = { personId, trigger: `${object}.${action}`, through: context.through };
  if (card) inviteToRegister(card, cardMaster, invitation, eventEmitter);
  else inviteToJoin(cardMaster, invitation, eventEmitter);
  return { kind: 'deferred', masterId };
}
