/**
 * Some offers do something when they are used: open a machine, show a page, book a table. One thing that fails
 * keeps nobody from the others, and the offer is used up all the same, but not while something still waits or
 * has found no network.
 */
import { askedBy } from '@/actions/asker';
import { inNameOfBrand } from '@/actions/brandActions';
import { isDeferred } from '@/actions/command/results';
import { detachCard } from '@/actions/detach';
import { PENDING_ACTION_TTL_MS } from '@/actions/service/pendingActions';
import { showUIActions } from '@/actions/uiActions';
import { passingTraitsOf } from '@/core/errors/actionErrors';
import { AppError } from '@/core/errors/appError';
import { ACTION } from '@/core/errors/codes';
import type { PartyServices } from '@/core/services';
import { getText, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { Offer } from '@/data/records/offers/offer';

interface Services extends Pick<PartyServices, 'eventEmitter'> {
  readonly actionService: Pick<PartyServices['actionService'], 'addPendingAction' | 'execute'>;
  readonly cardRepository: { findById(id: string): Promise<Card | null | undefined> };
}

/** What the brand has put into the offer. One that lies on no card is no brand's. */
export async function inNameOfShop(
  { cardId }: Pick<Offer, 'cardId'>,
  actions: readonly PlainObject[],
  { cardRepository, personService }: Pick<PartyServices, 'cardRepository' | 'personService'>,
): Promise<PlainObject[]> {
  const card = cardId ? await cardRepository.findById(cardId) : null;
  return inNameOfBrand(card?.masterId ?? '', actions, personService.getPerson());
}

const kept = (actions: readonly PlainObject[]) => actions.map((action) => askedBy({ isKept: true }, action));

/** Where a try has ended before the offer was used: the next one goes on from there, and opens no machine twice. */
const reached = new Map<string, number>();

export async function runOwnActions(
  { id, cardId }: Pick<Offer, 'id' | 'cardId'>,
  actions: readonly PlainObject[],
  use: () => Promise<unknown>,
  services: Services,
): Promise<void> {
  const { actionService, cardRepository, eventEmitter } = services;
  const card = cardId ? await cardRepository.findById(cardId) : null;
  const attempt = JSON.stringify([id, actions]);
  const first = reached.get(attempt) ?? 0;
  for (const [index, { object, action, data = {}, context }] of actions.entries()) {
    if (index < first) continue;
    reached.set(attempt, index);
    // Its context says how far it may be trusted.
    const result = await actionService.execute({ object, action, data, context }, { card: detachCard(card) });
    showUIActions(result.uiActions, eventEmitter, 'offers');
    const masterId = getText(result.data, 'masterId');
    if (isDeferred(result) && masterId) {
      // It lacks a brand's card. What follows waits for that, too, behind the action itself.
      const rest = () => runOwnActions({ id, cardId }, kept(actions.slice(index + 1)), use, services);
      const expiresAt = Date.now() + PENDING_ACTION_TTL_MS;
      actionService.addPendingAction(masterId, { id: `offer:${id}`, expiresAt, replay: rest });
      reached.delete(attempt);
      return;
    }
    const { error } = result;
    // The person has to check in first.
    if (error?.code === ACTION.ACTION_CONTEXT_REQUIRED) return;
    if (error && passingTraitsOf(error)) {
      throw new AppError({ code: error.code, message: error.message, cause: error });
    }
  }
  reached.set(attempt, actions.length);
  await use();
  reached.delete(attempt);
}
