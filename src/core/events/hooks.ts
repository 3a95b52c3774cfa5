/**
 * The event bus for components: a subscription lives as long as the component is shown. A
 * handler stays the one given when the subscription was made; name what it reads as
 * dependencies to have it made anew.
 */
import { type DependencyList, useEffect } from 'react';
import { useBuilt } from '@/core/util/useBuilt';
import { type EventHandler, EventSource, globalEventEmitter } from './bus';
import { createAnalyticsEventData, createEventData, createSystemEventData } from './payloads';

export interface EventSubscription {
  readonly event: string;
  readonly handler: (data: never) => unknown;
}

export function useEventSubscriptions(given: readonly EventSubscription[], dependencies: DependencyList = []): void {
  const subscriptions = useBuilt(dependencies, () => given);
  useEffect(() => {
    const releases = subscriptions.map(({ event, handler }) => globalEventEmitter.on(event, handler));
    return () => {
      for (const release of releases) release();
    };
  }, [subscriptions]);
}

export function useConditionalEventSubscription<Event extends string>(
  event: Event,
  handler: EventHandler<Event>,
  enabled: boolean,
  dependencies: DependencyList = [],
): void {
  useEventSubscriptions(enabled ? [{ event, handler }] : [], [event, enabled, ...dependencies]);
}

export function useEventSubscription<Event extends string>(
  event: Event,
  handler: EventHandler<Event>,
  dependencies: DependencyList = [],
): void {
  useConditionalEventSubscription(event, handler, true, dependencies);
}

/** Follows "prefix.suffix" for each suffix. */
export function useEventPattern<Suffix extends string>(
  prefix: string,
  suffixes: readonly Suffix[],
  handler: (suffix: Suffix, data: unknown) => void,
  dependencies: DependencyList = [],
): void {
  const subscriptions = suffixes.map((suffix) => ({
    event: `${prefix}.${suffix}`,
    handler: (data: unknown) => handler(suffix, data),
  }));
  useEventSubscriptions(subscriptions, dependencies);
}

const emitters = {
  emit(event: string, data: object, source: string): void {
    globalEventEmitter.emit(event, createEventData(data, EventSource.SYSTEM), source);
  },
  emitAnalytics(event: string, data: object, source: string): void {
    globalEventEmitter.emit(event, createAnalyticsEventData(data), source);
  },
  /** Asks for the action that the prefix names. */
  emitAction(prefix: string, data: object, source: string): void {
    globalEventEmitter.emit(`${prefix}.requested`, createSystemEventData(data), source);
  },
};

export const useEventEmitter = (): typeof emitters => emitters;
