/** "card": gets cards for the person, says which one an action should use, and clocks staff in and out. */

import { isOutsider } from '@/actions/asker';
import { BaseActionCommand, type CommandRun } from '@/actions/command/baseCommand';
import { resolvePlaceOnly } from '@/actions/command/commandContext';
import { brandNameOf, type Question, quote } from '@/actions/command/consent';
import {
  asWritten,
  type CommandData,
  flagIn,
  namesIn,
  numberIn,
  recordIn,
  recordsIn,
  textIn,
} from '@/actions/command/data';
import { chooseCard, isHidden, isVisible } from '@/actions/command/heldCards';
import { previewScreenOf } from '@/actions/command/invitation';
import { cardResolutionToActionResult, resolveRequiredCard } from '@/actions/command/requiredCard';
import { done, failed } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { type CommandHandler, cardOf, programOf, type Subject, verbOn, verbToward } from '@/actions/command/verb';
import { detachCard, detachCardMaster } from '@/actions/detach';
import { toLibrary } from '@/actions/routes';
import type { CommandResult } from '@/actions/types';
import { ActionObject, CardAction } from '@/actions/vocabulary';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { SpotData, SpotSession } from '@/location/spots/types';

interface Services extends CommandServices {
  cardMasterService: CommandServices['cardMasterService'] & {
    getQualified(masterId: string, personId: string): Promise<object>;
  };
  cardService: CommandServices['cardService'] & {
    clockIn(spot: SpotData, card: { cardId: string; cardMasterId: string }): Promise<SpotSession>;
    clockOut(card: { cardId: string }): Promise<SpotSession>;
    updateCard(cardId: string, changes: PlainObject): Promise<unknown>;
  };
}

const SHIFT_MINUTES = 720;

const FAILURES: Readonly<Record<string, string>> = {
  [CardAction.QUALIFIED]: 'Failed to check qualification',
  [CardAction.CLOCKIN]: 'Failed to clock in',
  [CardAction.CLOCKOUT]: 'Failed to clock out',
  [CardAction.UPDATEFORMDATA]: 'Failed to update form data',
};

const log = logger('CardActionCommand');

const missing = (message: string, action: string): CommandResult =>
  failed(ACTION.ACTION_MISSING_PARAM, message, { action });

/** Where the person works. A place without an id gets one of the shift. */
function readSpot(data: CommandData): SpotData {
  const resourceId = textIn(data, 'resourceId');
  return {
    placeId: textIn(data, 'placeId') ?? '',
    name: textIn(data, 'name') ?? '',
    type: textIn(data, 'type') ?? 'store',
    position: recordsIn(data, 'position').map((part) => ({
      key: textIn(part, 'key') ?? '',
      label: textIn(part, 'label'),
      value: textIn(part, 'value') ?? numberIn(part, 'value') ?? '',
    })),
    ttl: numberIn(data, 'ttl') ?? SHIFT_MINUTES,
    radius: numberIn(data, 'radius') ?? 0,
    ...(resourceId && { resourceId }),
  };
}

/** Stored records are joined member by member: what the new one no longer has must go by name. */
function inPlaceOf(before: unknown, after: unknown): unknown {
  if (!isObject(before) || !isObject(after)) return after;
  const names = [...new Set([...Object.keys(before), ...Object.keys(after)])];
  return Object.fromEntries(names.map((name) => [name, name in after ? inPlaceOf(before[name], after[name]) : null]));
}

/** A page says it in its data; a link brings it along. */
const throughOf = (data: CommandData, { command }: CommandRun): PlainObject | undefined =>
  asWritten(recordIn(data, 'through')) ?? command.context?.through;

const masterIdToAdd = (data: CommandData): string | undefined =>
  textIn(data, 'masterId') || namesIn(data, 'cardMasterIds')[0];
const programToAdd = (data: CommandData): Subject | undefined => {
  const masterId = masterIdToAdd(data);
  return masterId ? { masterId } : undefined;
};

/** One is enough for a page to hear nothing. */
async function firstOfOthers(data: CommandData, { admit }: CommandRun): Promise<Subject | undefined> {
  for (const masterId of namesIn(data, 'cardMasterIds')) {
    if (!(await admit('ownBrand', { masterId }))) return { masterId };
  }
  return undefined;
}

export class CardActionCommand extends BaseActionCommand<Services> {
  readonly object = ActionObject.CARD;
  protected override readonly verbTable = () => import('./cardVerbs');

  private readonly request: CommandHandler = async (data, run) => {
    const action = CardAction.REQUEST;
    const masterId = textIn(data, 'masterId');
    if (!masterId) return missing('masterId is required for card.request', action);
    const wanted = { cardMasterIds: [masterId], source: action, through: throughOf(data, run) };
    const resolution = await resolveRequiredCard(wanted, this.services);
    return cardResolutionToActionResult(resolution, action, masterId);
  };

  private readonly add: CommandHandler = async (data, run) => {
    const action = CardAction.ADD;
    const masterId = masterIdToAdd(data);
    if (!masterId) return missing('masterId or cardMasterIds required for card.add', action);
    const cardMaster = await this.services.cardMasterService.findById(masterId);
    const screen = cardMaster && previewScreenOf(cardMaster);
    if (screen) {
      this.publish(Events.NAVIGATION_REQUESTED, {
        sourceWidgetId: 'card-action-add',
        sourceWidgetKind: 'action',
        ...toLibrary(screen, masterId),
      });
      return done({ action, masterId, route: screen });
    }
    const through = throughOf(data, run);
    const wanted = { cardMasterIds: [masterId], source: action, through };
    const resolution = await resolveRequiredCard(wanted, this.services);
    const result = cardResolutionToActionResult(resolution, action, masterId);
    const options = { ...recordIn(data, 'options'), ...(through && { through }) };
    return { ...result, data: { ...(isObject(result.data) && result.data), options } };
  };

  private readonly tellQualification: CommandHandler = async (data) => {
    const action = CardAction.QUALIFIED;
    const masterId = textIn(data, 'masterId');
    if (!masterId) return missing('masterId is required for card.qualified', action);
    const personId = this.services.personService.getPerson()?.id;
    if (!personId) {
      return failed(ACTION.ACTION_CONTEXT_REQUIRED, 'Person context required for card.qualified', { action });
    }
    const qualified = await this.services.cardMasterService.getQualified(masterId, personId);
    return done({ action, masterId, qualified });
  };

  private readonly clockIn = async (data: CommandData, _run: CommandRun, card?: Card) => {
    const action = CardAction.CLOCKIN;
    const wanted = textIn(data, 'cardId');
    if (!card && !wanted) return missing('cardId is required for card.clockin (from data or context)', action);
    if (!card) return failed(ACTION.ACTION_CONTEXT_RESOLUTION_FAILED, `Card not found: ${wanted}`, { action });
    const spot = readSpot(data);
    if (!spot.placeId && !spot.name) return missing('Spot data required for card.clockin (placeId or name)', action);
    const { id: cardId, masterId: cardMasterId } = card;
    const shift = await this.services.cardService.clockIn(spot, { cardId, cardMasterId });
    return done({ action, spot: shift, cardId });
  };

  private readonly clockOut = async (_data: CommandData, _run: CommandRun, card?: Card) => {
    const action = CardAction.CLOCKOUT;
    if (!card) return missing('cardId is required for card.clockout (from data or context)', action);
    return done({ ...(await this.services.cardService.clockOut({ cardId: card.id })), action });
  };

  /** As it is stored: the copy for commands lacks what may be a key. */
  private readonly findStored = async (data: CommandData, { context }: CommandRun) => {
    const cardId = textIn(data, 'id') || context.card?.id;
    return cardId ? this.services.cardRepository.findById(cardId) : null;
  };

  private readonly updateFormData = async (data: CommandData, { command }: CommandRun, card?: Card | null) => {
    const action = CardAction.UPDATEFORMDATA;
    const named = textIn(data, 'id');
    if (!card && !named) return missing('Card ID is required', action);
    if (!card) return failed(ACTION.ACTION_CONTEXT_REQUIRED, 'Card not found', { action, cardId: named });
    const { id: cardId } = card;
    const before = isObject(card.formData) ? card.formData : {};
    const { cardName, ...given } = asWritten(recordIn(data, 'formData')) ?? {};
    // What the person calls their card is theirs to say.
    const isNamed = cardName !== undefined && !isOutsider(command.context?.asker);
    const formData = { ...before, ...given, ...(isNamed && { cardName }) };
    await this.services.cardService.updateCard(cardId, { formData: inPlaceOf(before, formData) });
    return done({ action, cardId, formData });
  };

  /** The card and program that a payment should use. */
  private readonly discover: CommandHandler = async (data) => {
    const action = CardAction.DISCOVER;
    const masterIds = namesIn(data, 'cardMasterIds');
    const [masterId] = masterIds;
    const { cardMasterService, cardRepository } = this.services;
    const cardMaster = masterId && (await cardMasterService.findById(masterId));
    if (masterId && !cardMaster) log.warn('getMasterAndCard: CardMaster not found', { masterId });
    if (!masterId || !cardMaster) return done({ action, master: null, card: null });

    const master = detachCardMaster(cardMaster);
    const cards = await cardRepository.findByMasterIds(masterIds, true);
    const card = chooseCard(cards.filter(isVisible), cardMaster, textIn(data, 'preferredCardId'));
    if (card) return done({ action, master, card: detachCard(card) });
    const hidden = cards.find(isHidden);
    if (hidden) {
      this.publish(Events.ACTION_CARD_RESTORE_REQUIRED, { action, cardId: hidden.id, masterId: hidden.masterId });
      return done({ action, master, card: null, hiddenCard: detachCard(hidden), requiresRestore: true });
    }
    if (!flagIn(data, 'cardRequired')) return done({ action, master, card: null });
    const resolution = await resolveRequiredCard({ cardMasterIds: [masterId], source: action }, this.services);
    return cardResolutionToActionResult(resolution, action, masterId);
  };

  private async askForShift(side: 'begin' | 'end', placeId?: string, card?: Card, name?: string): Promise<Question> {
    const place = await resolvePlaceOnly(placeId, this.services);
    const brand = brandNameOf((card && (await this.services.cardMasterService.findById(card.masterId))) ?? undefined);
    const there = place?.name || (name ? quote(name) : brand);
    return {
      title: translate(`actions.questions.shift.${side}`, { place: there }),
      message: translate('actions.questions.shift.message', { brand }),
    };
  }

  readonly handlers = {
    [CardAction.REQUEST]: verbToward(programOf, this.request),
    [CardAction.ADD]: verbToward(programToAdd, this.add),
    [CardAction.QUALIFIED]: verbOn(programOf, this.tellQualification),
    [CardAction.CLOCKIN]: verbOn(cardOf, this.clockIn, (data, _run, card) =>
      this.askForShift('begin', textIn(data, 'placeId'), card, textIn(data, 'name')),
    ),
    [CardAction.CLOCKOUT]: verbOn(cardOf, this.clockOut, (_data, _run, card) =>
      this.askForShift('end', card && this.services.spotSessionManager.getShiftSession(card.id)?.placeId, card),
    ),
    [CardAction.UPDATEFORMDATA]: verbOn(this.findStored, this.updateFormData),
    [CardAction.DISCOVER]: verbOn(firstOfOthers, this.discover),
  };

  protected override refuse(action: string): CommandResult {
    return failed(ACTION.ACTION_INVALID_ACTION, `Unsupported card action: ${action}`, { action });
  }

  protected override fail(action: string, cause: unknown): CommandResult {
    const message = messageOr(cause, FAILURES[action]);
    this.publish(Events.ACTION_CARD_ERROR, { action, error: message });
    return failed(ACTION.ACTION_EXECUTION_FAILED, message, { action });
  }
}
