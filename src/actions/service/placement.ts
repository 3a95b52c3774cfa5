/**
 * Puts a command in its place: finds, once, the card and all else that it is about, and fills its texts
 * from that. A placeholder that nothing fills stays, since an inner command may have an answer for it
 * later; what is shown to people leaves it out.
 */
import { throwActionError } from '@/core/errors/actionErrors';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { isObject, type PlainObject } from '@/core/util/objects';
import { mayTouch } from '../command/cardsForPages';
import { type GivenCommand, resolveCardOnly, resolvePlaceOnly } from '../command/commandContext';
import { asWritten, sealed } from '../command/data';
import { type Filling, fillingFor } from '../command/filling';
import type { CommandServices } from '../command/services';
import { detachCard, detachCardMaster, detachPlace } from '../detach';
import type { ActionCommand, Answers, KnownContext, ResolvedActionContext } from '../types';
import { resolveActionContext } from './contextResolution';

export interface PlacedCommand {
  readonly command: ActionCommand;
  /** What the command runs against. */
  readonly context: ResolvedActionContext;
  readonly filling?: Filling;
}

/** What a chain knows at a step: the ids of the records that it is about, and apart from them what its steps have answered. */
export type Scope = { -readonly [Name in keyof KnownContext]: KnownContext[Name] };

/** Where the person is checked in with the card. */
async function findSpot(
  { card, place, context }: ResolvedActionContext,
  services: CommandServices,
): Promise<Pick<ResolvedActionContext, 'spot' | 'place' | 'context'>> {
  const spot = card && (await services.spotSessionManager.getActiveSession(card.id))?.spot;
  if (!spot) return {};
  const here = place ?? detachPlace(await resolvePlaceOnly(spot.placeId, services));
  return { spot, place: here, context: { ...context, spot } };
}

/** Numbered answers are for the steps of their own chain: commands that are run from here count anew. */
const withoutNumbers = (answers: Answers = {}): Answers =>
  Object.fromEntries(Object.entries(answers).filter(([name]) => !/^\d+$/.test(name)));

/** For the steps that follow. */
function remember({ card, place, spot, context }: ResolvedActionContext, scope: Scope): void {
  if (card) scope.card = { id: card.id };
  if (place) scope.place = { id: place.id };
  if (spot) scope.spot = spot;
  if (context) scope.context = context;
}

export async function placeCommand(
  given: ActionCommand,
  scope: Scope,
  services: CommandServices,
): Promise<PlacedCommand> {
  const { data, context: ids } = given;
  const asker = ids?.asker;
  const request = { data, partial: scope, cardId: ids?.cardId };
  const { context: found, projected } = await resolveActionContext(request, services);
  const place = { ...ids, ...projected };
  // Without the card that it asks for, a command may still be of use where it stands.
  const card = found.card ?? detachCard(await resolveCardOnly(place.cardId, services));
  const cardMaster =
    found.cardMaster ??
    detachCardMaster(place.cardMasterId ? await services.cardMasterService.findById(place.cardMasterId) : null);

  const isStranger = found.card !== undefined && !(await mayTouch(found.card, asker, services));
  const here = found.spot || isStranger ? {} : await findSpot(found, services);
  if (!isStranger) remember(found, scope);
  const named = isStranger ? undefined : found.card;
  const filling = fillingFor(asker, {
    ...{ ...found, ...here, answers: scope.answers },
    card: named ?? (place.cardId ? { id: place.cardId } : undefined),
    cardMaster: isStranger ? undefined : found.cardMaster,
  });
  const filled = filling.fill(data);
  const command = {
    ...given,
    data: sealed(isObject(filled) ? filled : {}),
    context: { ...place, ...(asker && { asker }) },
  };
  const answers = withoutNumbers(scope.answers);
  return { command, context: { ...found, ...here, card, cardMaster, answers }, filling };
}

/** A look at how a run would fill the command's texts. */
export async function resolveContextWithRendering(
  { data = {}, context }: GivenCommand,
  services: CommandServices,
): Promise<{ context: ResolvedActionContext; renderedData: PlainObject }> {
  try {
    const given = { object: '', action: '', data: sealed(data), context };
    const placed = await placeCommand(given, {}, services);
    return { context: placed.context, renderedData: asWritten(placed.command.data) };
  } catch (cause) {
    return throwActionError(ACTION.ACTION_FAILED, `Context resolution failed: ${messageOr(cause)}`, undefined, cause);
  }
}
