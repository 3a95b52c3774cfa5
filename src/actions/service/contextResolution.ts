/** Finds what a command's data and its caller point to: card, card master, place, person and spot. */
import { logger } from '@/core/log/logger';
import { DEFAULT_TENANT } from '@/core/settings/baseSettings';
import { getText } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { Place } from '@/data/records/places/place';
import { asWritten, type CommandData, recordIn, sealed, textIn } from '../command/data';
import { findMeantCard } from '../command/heldCards';
import { findNeededMasterIds } from '../command/neededCards';
import type { CommandServices } from '../command/services';
import { detachCard, detachCardMaster, detachPerson, detachPlace } from '../detach';
import type { ActionContext, KnownContext, ResolvedActionContext } from '../types';

export interface ContextRequest {
  data?: object;
  partial?: KnownContext;
  /** The card that the command itself is placed on. */
  cardId?: string;
}

export interface ContextResolution {
  context: ResolvedActionContext;
  /** The ids for the command's own context. */
  projected: Pick<ActionContext, 'cardId' | 'cardMasterId' | 'tenantCode'>;
}

const log = logger('ActionService');

/** An id that is no placeholder any more. */
const idOf = (value: unknown): string | undefined =>
  typeof value === 'string' && value && !value.includes('{{') ? value : undefined;

/** The card that the data name, else one of the programs that the action needs. */
async function findCard(
  data: CommandData,
  { partial = {}, cardId }: ContextRequest,
  services: CommandServices,
): Promise<Card | null | undefined> {
  const named = idOf(textIn(data, 'cardId'));
  if (named) return services.cardRepository.findById(named);
  const masterIds = await findNeededMasterIds(data, services);
  return findMeantCard(masterIds, [idOf(cardId), partial.card?.id], services);
}

async function findPlace(
  data: CommandData,
  { partial = {} }: ContextRequest,
  spot: unknown,
  { placeRepository }: CommandServices,
): Promise<Place | null | undefined> {
  const known = partial.place && (await placeRepository.findById(partial.place.id));
  if (known) return known;
  const machineId = idOf(textIn(data, 'machineId'));
  const placeId = idOf(getText(spot, 'placeId'));
  const place =
    (machineId && (await placeRepository.findByMachineId(machineId))) ||
    (placeId && (await placeRepository.findById(placeId)));
  if (!place && (machineId || placeId)) log.warn('place.notFound', { machineId, placeId });
  return place || null;
}

export async function resolveActionContext(
  request: ContextRequest,
  services: CommandServices,
): Promise<ContextResolution> {
  const { partial = {} } = request;
  const data = sealed(request.data ?? {});
  const named = recordIn(data, 'spot');
  const spot = named ? asWritten(named) : partial.spot;
  const card = await findCard(data, request, services);
  const place = await findPlace(data, request, spot, services);
  const cardMaster = detachCardMaster(
    card?.masterId ? await services.cardMasterService.findById(card.masterId) : undefined,
  );
  const tenantCode = textIn(data, 'tenant.code') ?? cardMaster?.tenant?.code ?? DEFAULT_TENANT;
  const context = {
    card: detachCard(card),
    cardMaster,
    place: detachPlace(place),
    person: detachPerson(services.personService.getPerson()),
    spot,
    context: spot || partial.context ? { ...partial.context, ...(spot && { spot }) } : undefined,
    tenantCode,
  };
  return {
    context,
    projected: { ...(card && { cardId: card.id }), ...(cardMaster && { cardMasterId: cardMaster.id }), tenantCode },
  };
}
