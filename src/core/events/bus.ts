/**
 * The one event bus of the process. It outlives both modes, so whoever subscribes also
 * unsubscribes. Nothing is kept: an event that nobody follows is gone.
 */

import { logger } from '@/core/log/logger';
import { isThenable } from '@/core/util/objects';
import type { EventName, Events } from './catalogue';

const log = logger('EventBus');

/** Where an event came from. */
export const EventSource = {
  API: 'api',
  BRIDGE: 'bridge',
  EXTERNAL: 'external',
  FOCUS: 'focus',
  GESTURE: 'gesture',
  REALM: 'realm',
  SCROLL: 'scroll',
  SYSTEM: 'system',
  USER: 'user',
} as const;
export type EventSource = (typeof EventSource)[keyof typeof EventSource];

/**
 * What each event carries. Whoever publishes an event whose data is read adds its line here by
 * declaration merging, in the file that publishes it or, for a family of events, in a file of its
 * own beside that (`events.ts`):
 *
 *     declare module '@/core/events/bus' {
 *       interface EventPayloads {
 *         [Events.OFFER_REDEEMED]: { offerId: string };
 *       }
 *     }
 *
 * So nobody edits a common list, and the type may name what only the publisher's floor knows;
 * followers on any floor see it without an import. Requests belong to the one that carries them
 * out, who decides what it needs. Of an event without a line, followers learn that it happened.
 */
export interface EventPayloads {
  [Events.APP_ERROR]: { feature: string; reason: string };
}

/** Every event may say where it came from. */
export type Published<Event extends string> = Event extends keyof EventPayloads
  ? EventPayloads[Event] & { readonly source?: unknown }
  : unknown;
/** A name made at run time may be any event's: its data is the follower's claim. */
type Received<Event extends string> = Event extends keyof EventPayloads
  ? EventPayloads[Event]
  : Event extends EventName
    ? unknown
    : never;
export type EventHandler<Event extends string = string> = (data: Received<Event>) => unknown;

export interface EventBus {
  /** The emitter's name only tells where a handler's failure began. */
  emit<Event extends string>(event: Event, data?: Published<Event>, emitter?: string): void;
  /** Returns the function that ends this one subscription. */
  on<Event extends string>(event: Event, handler: EventHandler<Event>, owner?: string): () => void;
  once<Event extends string>(event: Event, handler: EventHandler<Event>): () => void;
  off<Event extends string>(event: Event, handler: EventHandler<Event>, owner?: string): void;
  removeListener<Event extends string>(event: Event, handler: EventHandler<Event>): void;
}

interface Subscription {
  readonly handler: (data: never) => unknown;
  readonly owner?: string;
  readonly once: boolean;
  live: boolean;
}

export class OrvikEventEmitter implements EventBus {
  /** Each list is replaced, never changed, so that a delivery walks the list it began with. */
  private readonly subscriptions = new Map<string, readonly Subscription[]>();

  /** Runs the handlers at once, in the order of their subscription. A failing one harms nobody else. */
  emit<Event extends string>(event: Event, data?: Published<Event>, emitter?: string): void {
    for (const subscription of this.subscriptions.get(event) ?? []) {
      if (!subscription.live) continue;
      if (subscription.once) this.remove(event, subscription);
      const fail = (cause: unknown): void =>
        log.error('Event handler failed', { event, emitter, owner: subscription.owner }, cause);
      try {
        const result = subscription.handler(data as never);
        if (isThenable(result)) result.then(undefined, fail);
      } catch (cause) {
        fail(cause);
      }
    }
  }

  on<Event extends string>(event: Event, handler: EventHandler<Event>, owner?: string): () => void {
    return this.add(event, { handler, owner, once: false, live: true });
  }

  once<Event extends string>(event: Event, handler: EventHandler<Event>): () => void {
    return this.add(event, { handler, once: true, live: true });
  }

  off<Event extends string>(event: Event, handler: EventHandler<Event>): void {
    const subscription = this.subscriptions.get(event)?.find((candidate) => candidate.handler === handler);
    if (subscription) this.remove(event, subscription);
  }

  removeListener<Event extends string>(event: Event, handler: EventHandler<Event>): void {
    this.off(event, handler);
  }

  private add(event: string, subscription: Subscription): () => void {
    this.subscriptions.set(event, [...(this.subscriptions.get(event) ?? []), subscription]);
    return () => this.remove(event, subscription);
  }

  private remove(event: string, subscription: Subscription): void {
    subscription.live = false;
    const rest = (this.subscriptions.get(event) ?? []).filter((candidate) => candidate !== subscription);
    if (rest.length > 0) this.subscriptions.set(event, rest);
    else this.subscriptions.delete(event);
  }
}

export const globalEventEmitter: EventBus = new OrvikEventEmitter();

const namedSubscriptions = new Map<string, () => void>();
let nextSubscription = 1;

export function emitSystemEvent<Event extends string>(
  event: Event,
  data?: Published<Event>,
  source?: EventSource,
  emitter?: string,
): void {
  globalEventEmitter.emit(event, data, emitter ?? source);
}

/** Returns the id to unsubscribe with: the given one, which replaces a live subscription of that id. */
export function onSystemEvent<Event extends string>(
  event: Event,
  handler: EventHandler<Event>,
  options: { id?: string } = {},
): string {
  const id = options.id ?? `subscription-${nextSubscription++}`;
  offSystemEvent(id);
  namedSubscriptions.set(id, globalEventEmitter.on(event, handler));
  return id;
}

export function offSystemEvent(id: string): void {
  namedSubscriptions.get(id)?.();
  namedSubscriptions.delete(id);
}

declare module '@/core/services' {
  interface PartyServices {
    eventEmitter: EventBus;
  }
  interface ReceptionServices {
    eventEmitter: EventBus;
  }
}
