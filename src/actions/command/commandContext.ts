/**
 * What a command is about, found step by step: for a look before it runs, and for command classes that need one
 * record more. The run itself places a command in `../service/placement`, with some of these steps.
 */
import { messageOr } from '@/core/errors/caught';
import { logger } from '@/core/log/logger';
import { describeMoment } from '@/core/time/describeMoment';
import { isObject, type PlainObject, textsIn } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import type { Place } from '@/data/records/places/place';
import { localeFacts } from '@/platform/localeFacts';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import type { Asker } from '../asker';
import { detachCard, detachCardMaster, detachPerson, detachPlace } from '../detach';
import type { ActionCommand, ResolvedActionContext } from '../types';
import { asWritten, memberIn, namesIn, sealed, textIn } from './data';
import { fillingFor } from './filling';
import { isHidden } from './heldCards';
import type { CommandServices } from './services';

type Requirements = ReturnType<typeof extractContextRequirements>;
export type GivenCommand = { readonly data?: object } & Partial<Pick<ActionCommand, 'context'>>;
interface Failure {
  readonly success: false;
  readonly contextData: Record<string, never>;
  readonly error: string;
}
interface Success<Context> {
  readonly success: true;
  readonly contextData: Context;
  readonly warnings: readonly string[];
}

const log = logger('BaseActionCommand');

const failure = (what: string, cause: unknown): Failure => ({
  success: false,
  contextData: {},
  error: `${what} resolution failed: ${messageOr(cause)}`,
});

/** What the data say of the records and the phone that the command needs. Null stays null: somebody has said so. */
export function extractContextRequirements(given: object) {
  const data = sealed(given);
  const cardMasterIds = namesIn(data, memberIn(data, 'cardMasterIds') ? 'cardMasterIds' : 'requires.cardMasterIds');
  const {
    cardRequired = cardMasterIds.length > 0,
    contextRequired = false,
    locationRequired = false,
    permissionsRequired = [],
    deviceCapabilitiesRequired = [],
    machineId,
    merchantId,
    requires,
  } = asWritten(data);
  return {
    ...{ cardMasterIds, machineId, merchantId, requires },
    ...{ cardRequired, contextRequired, locationRequired, permissionsRequired, deviceCapabilitiesRequired },
  };
}

export async function merchantToCardMasterIds(
  merchantId: unknown,
  { merchantRepository }: Pick<CommandServices, 'merchantRepository'>,
): Promise<readonly string[]> {
  if (typeof merchantId !== 'string' || !merchantId) return [];
  return textsIn((await merchantRepository.findById(merchantId))?.cardMasterIds);
}

// --- single records, as they are stored; one that can't be read is as good as none

async function readOnly<T>(id: string | undefined, kind: 'card' | 'place', find: (id: string) => Promise<T>) {
  if (!id) return undefined;
  try {
    return (await find(id)) ?? undefined;
  } catch (cause) {
    log.warn(`${kind}.context.resolution.failed`, { [`${kind}Id`]: id }, cause);
    return undefined;
  }
}

export const resolveCardOnly = (
  cardId: string | undefined,
  { cardRepository }: Pick<CommandServices, 'cardRepository'>,
): Promise<Card | undefined> => readOnly(cardId, 'card', (id) => cardRepository.findById(id));

export const resolvePlaceOnly = (
  placeId: string | undefined,
  { placeRepository }: Pick<CommandServices, 'placeRepository'>,
): Promise<Place | undefined> => readOnly(placeId, 'place', (id) => placeRepository.findById(id));

export async function resolveMinimalContext(
  { context, data }: GivenCommand,
  services: CommandServices,
): Promise<{ card?: Card; person?: Person }> {
  const card = await resolveCardOnly(context?.cardId || textIn(data && sealed(data), 'cardId'), services);
  return { card, person: services.personService.getPerson() ?? undefined };
}

/** The first that is known: a person, another one, the holder of a card. */
export const resolvePersonId = async (
  personId: string | undefined,
  fallbackPersonId: string | undefined,
  cardId: string | undefined,
  services: CommandServices,
): Promise<string> => personId || fallbackPersonId || (await resolveCardOnly(cardId, services))?.personId || '';

// --- the steps of `resolveContext`

/** A hidden card is looked at and stays hidden: it comes back when something happens with it. */
export async function resolveCards(
  { cardMasterIds }: Requirements,
  { cardRepository }: CommandServices,
  cardRef?: { readonly id?: string },
): Promise<Success<{ card?: Card }> | Failure> {
  const found = (card?: Card | null, ...warnings: string[]) =>
    ({ success: true, contextData: { card: card ?? undefined }, warnings }) as const;
  try {
    if (cardRef?.id) return found(await cardRepository.findById(cardRef.id));
    if (cardMasterIds.length === 0) return found();
    const [newest] = await cardRepository.findByMasterIds(cardMasterIds);
    if (newest) return found(newest);
    const hidden = (await cardRepository.findByMasterIds(cardMasterIds, true)).find(isHidden);
    if (!hidden) return found();
    return found(hidden, `Card ${hidden.id} for master ${hidden.masterId} is hidden and would be restored`);
  } catch (cause) {
    return failure('Card', cause);
  }
}

export async function resolveMaster(
  known: CardMaster | undefined,
  card: Card | undefined,
  { cardMasterIds, merchantId }: Requirements,
  services: CommandServices,
): Promise<CardMaster | undefined> {
  if (known) return known;
  const masterId = card?.masterId || cardMasterIds[0] || (await merchantToCardMasterIds(merchantId, services))[0];
  return (masterId && (await services.cardMasterService.findById(masterId))) || undefined;
}

/** The place of a machine. */
export async function resolvePlace(
  { machineId }: Requirements,
  { placeRepository }: CommandServices,
): Promise<Place | undefined> {
  if (typeof machineId !== 'string' || !machineId) return undefined;
  return (await placeRepository.findByMachineId(machineId).catch(() => null)) ?? undefined;
}

/** Where the person works with the card, else where they are checked in with it. */
export async function resolveSpot(
  card: Pick<Card, 'id'> | undefined,
  { spotSessionManager }: CommandServices,
): Promise<ResolvedActionContext['spot']> {
  if (!card) return undefined;
  try {
    return (spotSessionManager.getShiftSession(card.id) ?? (await spotSessionManager.getActiveSession(card.id)))?.spot;
  } catch {
    return undefined;
  }
}

/** The day is named in UTC beside the fields of the phone's own calendar, as commands have always had it. */
export function getAppContext(now = new Date()) {
  const { time, date } = describeMoment(now);
  const { hour, minute, currentTime: current } = time;
  const { timestamp } = date;
  return {
    time: { current, timestamp, hour, minute, timezone: localeFacts.timeZone() },
    date: { current: now.toISOString().slice(0, 10), ...date },
  };
}

/** A look at what a command would run against. It changes nothing. */
export async function resolveContext(
  { data = {} }: GivenCommand,
  services: CommandServices,
  { cardMaster: known, card: cardRef }: { readonly cardMaster?: CardMaster; readonly card?: { id?: string } } = {},
): Promise<Success<ResolvedActionContext> | Failure> {
  try {
    const requirements = extractContextRequirements(data);
    const cards = await resolveCards(requirements, services, cardRef);
    if (!cards.success) return cards;
    const { card } = cards.contextData;
    const [cardMaster, place, spot] = await Promise.all([
      resolveMaster(known, card, requirements, services),
      resolvePlace(requirements, services),
      resolveSpot(card, services),
    ]);
    const contextData = {
      card: detachCard(card),
      cardMaster: detachCardMaster(cardMaster),
      place: detachPlace(place),
      person: detachPerson(services.personService.getPerson()),
      spot,
      context: getAppContext(),
    };
    return { success: true, contextData, warnings: cards.warnings };
  } catch (cause) {
    return failure('Context', cause);
  }
}

// --- texts

/** For whoever has written them, as when the command runs. */
export function renderActionData(data: object, values: ResolvedActionContext, asker?: Asker): PlainObject {
  const value = fillingFor(asker, values).fill(data);
  return isObject(value) ? value : {};
}

// --- check-ins and balances

/** Whether the person is checked in, with the card or with any of these programs. A shift is no check-in. */
export async function validateSpotContext(
  cardMasterIds: readonly string[],
  card: Pick<Card, 'id'> | undefined,
  { cardRepository, spotSessionManager }: CommandServices,
): Promise<boolean> {
  if (card) return Boolean(await spotSessionManager.getActiveSession(card.id));
  if (cardMasterIds.length === 0) return false;
  try {
    const cards = await cardRepository.findByMasterIds(cardMasterIds);
    const sessions = await Promise.all(cards.map(({ id }) => spotSessionManager.getActiveSession(id)));
    return sessions.some(Boolean);
  } catch {
    return false;
  }
}

interface Method {
  readonly type: string;
  readonly cardId?: string;
}

/**
 * The balances of these programs first, in the programs' order and the fullest before the others, then all that is
 * no balance. Balances of other programs come apart.
 */
export async function scopeMethodsToCardMasters<M extends Method>(
  methods: readonly M[],
  cardMasterIds: readonly string[],
  { cardRepository }: Pick<CommandServices, 'cardRepository'>,
): Promise<{ scoped: readonly M[]; aggregated: readonly M[] }> {
  if (cardMasterIds.length === 0) return { scoped: methods, aggregated: [] };
  const isBalance = ({ type, cardId }: M): boolean => type === PaymentMethodType.STOREDVALUE && Boolean(cardId);
  const balances = await Promise.all(
    methods.filter(isBalance).map(async (method) => {
      const card = await cardRepository.findById(method.cardId ?? '');
      return {
        method,
        place: cardMasterIds.lastIndexOf(card?.masterId ?? ''),
        amount: card?.storedValue?.balance ?? 0,
      };
    }),
  );
  const own = balances.filter(({ place }) => place >= 0);
  own.sort((one, other) => one.place - other.place || other.amount - one.amount);
  return {
    scoped: [...own.map(({ method }) => method), ...methods.filter((method) => !isBalance(method))],
    aggregated: balances.filter(({ place }) => place < 0).map(({ method }) => method),
  };
}
