/**
 * For commands that are about a brand's card: finds the person's card, or sees to it that the person
 * gets one, and says the same in a result.
 */
import { messageOr } from '@/core/errors/caught';
import { ACTION, Service } from '@/core/errors/codes';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CommandResult, UIAction } from '../types';
import { leadToCard, tell } from '../uiActions';
import { chooseCard, isHidden, isVisible, needsRegistration, restoreCard } from './heldCards';
import { inviteToJoin, inviteToRegister } from './invitation';
import { type Refusal, requestMembership } from './membership';
import { findNeededMasterIds } from './neededCards';
import { done, failed, keepKind } from './results';
import type { CommandServices } from './services';

type CardResolution =
  | { readonly kind: 'restored'; readonly card: Card }
  /** The person was invited to join; there is no card yet. */
  | { readonly kind: 'addition' }
  /** The person was invited to finish joining. */
  | { readonly kind: 'completion'; readonly card: Card }
  | { readonly kind: 'held'; readonly card: Card }
  | { readonly kind: 'refused'; readonly refusal: Refusal }
  | { readonly kind: 'failed'; readonly code: string; readonly message: string; readonly cause?: unknown };

interface RequiredCard {
  cardMasterIds?: readonly string[];
  merchantId?: string;
  /** The command's verb. */
  source: string;
  through?: PlainObject;
  preferredCardId?: string;
}

const failure = (message: string, code: string = ACTION.ACTION_EXECUTION_FAILED, cause?: unknown): CardResolution => ({
  kind: 'failed',
  code,
  message,
  cause,
});

/** Looks at the first of the programs only. Nothing when none is named. */
export async function resolveRequiredCard(
  { cardMasterIds, merchantId, source, through, preferredCardId }: RequiredCard,
  services: CommandServices,
): Promise<CardResolution | undefined> {
  const { cardRepository, cardMasterService, eventEmitter, personService } = services;
  const [masterId] = await findNeededMasterIds({ cardMasterIds, merchantId }, services);
  if (!masterId) return undefined;
  const personId = personService.getPerson()?.id;
  if (!personId) return failure('Person context required for card resolution', ACTION.ACTION_CONTEXT_REQUIRED);

  const cards = await cardRepository.findByMasterIds([masterId], true);
  const hidden = cards.find(isHidden);
  if (hidden) return { kind: 'restored', card: await restoreCard(hidden, services) };

  const visible = cards.filter(isVisible);
  if (visible.length === 0) {
    try {
      const refusal = await requestMembership(masterId, personId, services);
      if (refusal) return { kind: 'refused', refusal };
    } catch (cause) {
      return failure(messageOr(cause, 'Failed to check qualification'), undefined, cause);
    }
  }
  const cardMaster = await cardMasterService.findById(masterId);
  if (!cardMaster) return failure('Card master not found');
  // The person may have signed out while the server thought about it.
  if (personService.getPerson()?.id !== personId) return failure('Person has signed out');

  const invitation = { personId, trigger: source, through };
  const card = chooseCard(visible, cardMaster, preferredCardId);
  if (!card) {
    inviteToJoin(cardMaster, invitation, eventEmitter);
    return { kind: 'addition' };
  }
  if (!needsRegistration(card, cardMaster)) return { kind: 'held', card };
  inviteToRegister(card, cardMaster, invitation, eventEmitter);
  return { kind: 'completion', card };
}

/** Says why there is no card, and shows the one that stands in the way. */
export function explainRefusal({ code, cardId }: Refusal): readonly UIAction[] {
  const explain = (reason: TranslationKey): UIAction => tell(translate('actions.cardRefused'), translate(reason));
  // A program that is full refuses by the code of a card that is held.
  if (!cardId) return [explain('err.card_not_qualify')];
  const isOther = code === Service.CARD.CARD_NOT_QUALIFY;
  return [leadToCard(cardId, 'high'), explain(isOther ? 'card.refusals.excluded' : 'err.card_maximum_limit')];
}

export function cardResolutionToActionResult(
  resolution: CardResolution | undefined,
  action: string,
  masterId: string,
): CommandResult {
  if (!resolution) return failed(ACTION.ACTION_EXECUTION_FAILED, 'Card resolution failed', { action, masterId });
  switch (resolution.kind) {
    case 'restored': {
      const { id: cardId } = resolution.card;
      const found = tell(translate('actions.cardFound.title'), translate('actions.cardFound.message'), 'high');
      return { ...done({ action, cardId, masterId, restored: true }), uiActions: [found, leadToCard(cardId)] };
    }
    case 'addition':
      return done({ action, masterId, requiresAddition: true, cardAdditionTriggered: true, redirected: true });
    case 'completion': {
      const { id: cardId } = resolution.card;
      const state = { requiresCompletion: true, registrationTriggered: true, redirected: true };
      return done({ action, masterId, cardId, ...state });
    }
    case 'held': {
      const { id: cardId } = resolution.card;
      const held = tell(translate('actions.cardHeld.title'), translate('actions.cardHeld.message'));
      const result = failed(ACTION.ACTION_BUSINESS_RULE_VIOLATION, 'You already have this card', {
        action,
        cardId,
        masterId,
      });
      return { ...result, uiActions: [leadToCard(cardId, 'high'), held] };
    }
    case 'refused': {
      const { refusal } = resolution;
      const { cardId, code: qualificationError } = refusal;
      // One of another program is nobody's business but the person's, who is led there.
      const isOther = qualificationError === Service.CARD.CARD_NOT_QUALIFY;
      const data = { action, ...(cardId && !isOther && { cardId }), masterId, qualificationError };
      const result = failed(ACTION.ACTION_BUSINESS_RULE_VIOLATION, refusal.message, data);
      return { ...result, uiActions: explainRefusal(refusal) };
    }
    case 'failed':
      return keepKind(failed(resolution.code, resolution.message, { action, masterId }), resolution.cause);
  }
}
