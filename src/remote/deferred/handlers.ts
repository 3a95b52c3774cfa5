/**
 * Carries out work that was put off, by the names of an object and an action: the queue of
 * deferred operations and stored actions both know their work only by these.
 *
 * The services are asked for at each call. They exist only while somebody is signed in, and each
 * sign-in brings new ones.
 */
import { logger } from '@/core/log/logger';
import { getValue, type PlainObject } from '@/core/util/objects';

interface FailureOptions {
  deferOnFailure: boolean;
}

/** Services of higher floors, as far as they are used here. */
export interface DeferredActionServices {
  offerService: {
    redeemOffer(id: unknown, personId: unknown, options: unknown): Promise<unknown>;
    deliverReport(report: unknown, personId: unknown): Promise<unknown>;
    markOffersAsNotified(ids: unknown, at: Date | undefined, view: unknown, context: unknown): Promise<unknown>;
  };
  cardService: {
    acceptCard(id: unknown, at: Date | undefined, options: FailureOptions): Promise<unknown>;
    declineCard(id: unknown, at: Date | undefined, options: FailureOptions): Promise<unknown>;
    markNotified(ids: unknown, at: Date | undefined, options: FailureOptions): Promise<unknown>;
    uploadAndUpdateCardImage(cardId: unknown, image: unknown): Promise<unknown>;
  };
  personService: {
    uploadProfileImage(image: unknown): Promise<unknown>;
    deleteProfileImage(imageId: unknown): Promise<unknown>;
  };
  rewardService: {
    notifyStamps(
      rewardId: unknown,
      transactionId: unknown,
      view: unknown,
      at: Date | undefined,
      options: FailureOptions,
    ): Promise<unknown>;
  };
  messageService: { updateRemote(id: unknown, changes: PlainObject): Promise<unknown> };
  cardMasterService: object;
}

type ServiceResolver = () => Partial<DeferredActionServices>;
type Handler = (data: PlainObject) => Promise<unknown>;

const log = logger('DeferredActions');

let resolver: ServiceResolver | null = null;

/** Called at each sign-in; null ends it with the mode. */
export function initDeferredActions(next: ServiceResolver | null): void {
  resolver = next;
}

function service<Name extends keyof DeferredActionServices>(name: Name): DeferredActionServices[Name] {
  if (!resolver) throw new Error('Service resolver not initialized');
  const found = resolver()[name];
  if (!found) throw new Error(`${name.charAt(0).toUpperCase()}${name.slice(1)} not available`);
  return found;
}

/** The data has been JSON, so times arrive as texts or numbers. */
const timeOf = (value: unknown): Date | undefined =>
  typeof value === 'string' || typeof value === 'number' || value instanceof Date ? new Date(value) : undefined;

/** A failure comes back to whoever deferred the work, instead of deferring it once more. */
const DEFERRED_ALREADY: FailureOptions = { deferOnFailure: false };

const message: Readonly<Record<string, Handler>> = {
  update: async ({ id, localStates, deletedAt }) =>
    service('messageService').updateRemote(id, {
      ...(localStates !== undefined && { localStates }),
      ...(deletedAt !== undefined && { deletedAt: timeOf(deletedAt) }),
    }),
};

const HANDLERS: Readonly<Record<string, Readonly<Record<string, Handler>>>> = {
  offers: {
    // The queue has marked the use already, and only tells the server of it.
    redeem: async ({ id, personId, options }) => {
      const report = getValue(options, 'report');
      const offers = service('offerService');
      return report ? offers.deliverReport(report, personId) : offers.redeemOffer(id, personId, options);
    },
    notified: async ({ idList, at, view, context }) =>
      service('offerService').markOffersAsNotified(idList, timeOf(at), view, context),
  },
  cards: {
    accept: async ({ id, at }) => service('cardService').acceptCard(id, timeOf(at), DEFERRED_ALREADY),
    decline: async ({ id, at }) => service('cardService').declineCard(id, timeOf(at), DEFERRED_ALREADY),
    notified: async ({ idList, at }) => service('cardService').markNotified(idList, timeOf(at), DEFERRED_ALREADY),
    uploadimage: async ({ cardId, image }) => service('cardService').uploadAndUpdateCardImage(cardId, image),
  },
  person: {
    uploadimage: async ({ image }) => service('personService').uploadProfileImage(image),
    deleteimage: async ({ imageId }) => service('personService').deleteProfileImage(imageId),
  },
  rewards: {
    notifyStamps: async ({ rewardId, transactionId, view, at }) =>
      service('rewardService').notifyStamps(rewardId, transactionId, view, timeOf(at), DEFERRED_ALREADY),
  },
  message,
  messages: message,
  cardmaster: {
    notified: async (data) => {
      service('cardMasterService');
      log.debug('CardMaster notified deferred action', data);
    },
  },
};

export async function executeDeferredAction(object: string, action: string, data: PlainObject): Promise<void> {
  const actions = Object.hasOwn(HANDLERS, object) ? HANDLERS[object] : undefined;
  if (!actions) throw new Error(`No handlers registered for object: ${object}`);
  const handler = Object.hasOwn(actions, action) ? actions[action] : undefined;
  if (!handler) throw new Error(`No handler registered for ${object}.${action}`);
  await handler(data);
}
