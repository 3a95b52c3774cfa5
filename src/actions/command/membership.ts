/** Asks the server whether the person may have a brand's card. */
import { AppError, Source } from '@/core/errors/appError';
import { NETWORK, Service } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { getText, type PlainObject } from '@/core/util/objects';
import { requireNetwork } from '@/remote/network/requireNetwork';
import type { CommandServices } from './services';

export interface Refusal {
  readonly code: string;
  readonly message: string;
  readonly details: PlainObject;
  /** The card that stands in the way. */
  readonly cardId?: string;
}

type Services = Pick<CommandServices, 'cardService' | 'eventEmitter'>;

const EMITTER = 'Actions';
/** In the refusals of this phone, and in the server's. */
const NAMES_OF_THE_CARD = ['cardId', 'cardIds.0', 'responseData.error.details.cardIds.0'] as const;
const REFUSALS: readonly string[] = [Service.CARD.CARD_NOT_QUALIFY, Service.CARD.CARD_MAXIMUM_LIMIT];

const pending = new Map<string, Promise<Refusal | null>>();

function refusalOf(cause: unknown): Refusal | null {
  if (!(cause instanceof AppError && REFUSALS.includes(cause.code))) return null;
  const { code, message, details } = cause;
  const cardId = NAMES_OF_THE_CARD.map((path) => getText(details, path)).find(Boolean);
  return { code, message, details, cardId };
}

async function ask(masterId: string, personId: string, services: Services): Promise<Refusal | null> {
  const { cardService, eventEmitter } = services;
  // The call would try each host for seconds before it says so.
  if (!requireNetwork(eventEmitter)) {
    throw new AppError({ code: NETWORK.NETWORK_REQUIRED, message: 'Network required', source: Source.DEVICE });
  }
  eventEmitter.emit(Events.UI_LOADING_SHOW, {}, EMITTER);
  try {
    await cardService.requestCard(masterId, personId);
    return null;
  } catch (cause) {
    const refusal = refusalOf(cause);
    if (refusal) return refusal;
    throw cause;
  } finally {
    eventEmitter.emit(Events.UI_LOADING_HIDE, {}, EMITTER);
  }
}

/** Null when the person may have it. A second tap waits for the answer to the first. */
export function requestMembership(masterId: string, personId: string, services: Services): Promise<Refusal | null> {
  const key = `${personId}:${masterId}`;
  const answer = pending.get(key) ?? ask(masterId, personId, services).finally(() => pending.delete(key));
  pending.set(key, answer);
  return answer;
}
