/** What an object tells of itself: its listeners end with it, and each is held once for an event. */
import { logger } from '@/core/log/logger';

const log = logger('PhoneInputEventEmitter');

type Listener<Payload> = (payload: Payload) => void;

export class EventEmitter<Payloads extends object> {
  private readonly listeners = new Map<keyof Payloads, ReadonlySet<Listener<never>>>();

  /** Returns the function that ends it. */
  on<Event extends keyof Payloads>(event: Event, listener: Listener<Payloads[Event]>): () => void {
    this.listeners.set(event, new Set(this.listeners.get(event)).add(listener));
    return () => this.off(event, listener);
  }

  off<Event extends keyof Payloads>(event: Event, listener: Listener<Payloads[Event]>): void {
    const others = new Set(this.listeners.get(event));
    others.delete(listener);
    this.listeners.set(event, others);
  }

  once<Event extends keyof Payloads>(event: Event, listener: Listener<Payloads[Event]>): () => void {
    const end = this.on(event, (payload) => {
      end();
      listener(payload);
    });
    return end;
  }

  /** A failing listener keeps nothing from the others. */
  emit<Event extends keyof Payloads>(event: Event, payload: Payloads[Event]): void {
    for (const listener of this.listeners.get(event) ?? []) {
      try {
        (listener as Listener<Payloads[Event]>)(payload);
      } catch (cause) {
        log.warn(`Error in event listener for '${String(event)}'`, {}, cause);
      }
    }
  }

  removeAllListeners(event?: keyof Payloads): void {
    if (event === undefined) this.listeners.clear();
    else this.listeners.delete(event);
  }

  listenerCount = (event: keyof Payloads): number => this.listeners.get(event)?.size ?? 0;
  hasListeners = (event: keyof Payloads): boolean => this.listenerCount(event) > 0;

  destroy(): void {
    this.removeAllListeners();
  }
}
