/**
 * Puts a command in its place: finds, once, the card and all else that it is about, and fills its texts
 * from that. A placeholder that nothing fills stays, since an inner command may have an answer for it
 * later; what is shown to people leaves it out.
 */
import { isObject } from '@/core/util/objects';
import { resolveCardOnly, resolvePlaceOnly, withSpot } from '../command/commandContext';
import { sealed } from '../command/data';
import { fillTexts } from '../command/filling';
import { mayTouch } from '../command/reach';
import type { CommandServices } from '../command/services';
import { detachCard, detachCardMaster, detachPlace } from '../detach';
import type { ActionCommand, ResolvedActionContext } from '../types';
import { resolveActionContext } from './contextResolution';

export interface PlacedCommand {
  readonly command: ActionCommand;
  /** What the command runs against. */
  readonly context: ResolvedActionContext;
}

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
const withoutNumbers = (scope: ResolvedActionContext): ResolvedActionContext =>
  Object.fromEntries(Object.entries(scope).filter(([name]) => !/^\d+$/.test(name)));

/** What is found is added to the scope, for the steps that follow. */
export async function placeCommand(
  given: ActionCommand,
  scope: ResolvedActionContext,
  services: CommandServices,
): Promise<PlacedCommand> {
  const { data, context: ids } = given;
  const request = { data, partial: scope, cardId: ids?.cardId };
  const { context: found, projected } = await resolveActionContext(request, services);
  const place = { ...ids, ...projected };
  // Without the card that it asks for, a command may still be of use where it stands.
  const card = found.card ?? detachCard(await resolveCardOnly(place.cardId, services));
  const cardMaster =
    found.cardMaster ??
    detachCardMaster(place.cardMasterId ? await services.cardMasterService.findById(place.cardMasterId) : null);

  const isStranger = found.card !== undefined && !(await mayTouch(found.card, ids?.asker, services));
  const here = found.spot || isStranger ? {} : await findSpot(found, services);
  if (!isStranger) {
    Object.assign(scope, Object.fromEntries(Object.entries(found).filter(([, value]) => value !== undefined)));
  }
  const named = found.card ?? (place.cardId && { id: place.cardId });
  const values = isStranger
    ? { ...scope, person: found.person, card: { id: found.card?.id }, cardMaster: undefined }
    : { ...scope, ...found, ...here, card: named };
  const { value: filled, asker } = fillTexts(data, withSpot(values), ids?.asker);
  const command = {
    ...given,
    data: sealed(isObject(filled) ? filled : {}),
    context: { ...place, ...(asker && { asker }) },
  };
  return { command, context: { ...withoutNumbers(scope), ...found, ...here, card, cardMaster } };
}
