/** Misbehaviour on demand, so that tests and developers meet the faults of real networks. */
import type { ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { isObject, type PlainObject } from '@/core/util/objects';
import { ApiFailure } from './failure';

export type Fault =
  /** The work waits, or only its answer, which is old news when it arrives. `over` ends the waiting early. */
  | { kind: 'delay'; ms: number; when?: 'before' | 'after'; over?: AbortSignal }
  | { kind: 'status'; status: number; code?: string; details?: PlainObject | PlainObject[]; retryAfterSeconds?: number }
  /** The connection breaks before the work is done, or after it, when only the answer is lost. */
  | { kind: 'drop'; when: 'before' | 'after' }
  /** The request arrives, and nothing follows. */
  | { kind: 'silence' }
  | { kind: 'brokenJson' }
  /** A stream of rows ends after some of them, as if those were all. */
  | { kind: 'fewRows' }
  /** A Wi-Fi answers with its own sign-in page, and the work is never done. */
  | { kind: 'portal' };

interface FaultRule {
  /**
   * Calls whose name begins with this, such as "Sync.sync" or "Cards.order", or files, such as
   * "File/images"; everything without it.
   */
  call?: string;
  /** How many calls it hits before it is used up; every one without it. */
  times?: number;
  fault: Fault;
}

const isMoment = (when: unknown): boolean => when === 'before' || when === 'after';

const IS_COMPLETE: Record<Fault['kind'], (fault: PlainObject) => boolean> = {
  delay: ({ ms, when }) => typeof ms === 'number' && (when === undefined || isMoment(when)),
  status: ({ status, details }) =>
    typeof status === 'number' && (details === undefined || isObject(details) || Array.isArray(details)),
  drop: ({ when }) => isMoment(when),
  silence: () => true,
  brokenJson: () => true,
  fewRows: () => true,
  portal: () => true,
};

export const isFault = (value: PlainObject): value is Fault & PlainObject =>
  Object.entries(IS_COMPLETE).some(([kind, isComplete]) => value.kind === kind && isComplete(value));

/** Ends the connection without an answer, as a dead network does. */
export class Dropped extends Error {}

/** Answers with a page of somebody else's. */
export class Diverted extends Error {}

export class Faults {
  private rules: { rule: FaultRule; left: number }[] = [];

  add(rule: FaultRule): void {
    this.rules.push({ rule, left: rule.times ?? Number.POSITIVE_INFINITY });
  }

  clear(): void {
    this.rules = [];
  }

  /** The faults that this call or file meets, each counted as used. */
  take(call: string): Fault[] {
    const hit = this.rules.filter(({ rule, left }) => left > 0 && call.startsWith(rule.call ?? ''));
    for (const entry of hit) entry.left -= 1;
    return hit.map(({ rule }) => rule.fault);
  }
}

const delayBy = ({ ms, over }: Extract<Fault, { kind: 'delay' }>): Promise<void> =>
  wait(ms, undefined, { signal: over }).catch(() => undefined);

/** Lets happen what happens before any work is done. */
export async function meet(faults: readonly Fault[], response: ServerResponse): Promise<void> {
  for (const fault of faults) {
    if (fault.kind === 'delay' && fault.when !== 'after') await delayBy(fault);
    if (fault.kind === 'drop' && fault.when === 'before') throw new Dropped();
    if (fault.kind === 'silence') await new Promise(() => undefined);
    if (fault.kind === 'portal') throw new Diverted();
    if (fault.kind !== 'status') continue;
    if (fault.retryAfterSeconds !== undefined) response.setHeader('Retry-After', fault.retryAfterSeconds);
    const code = fault.code ?? 'request_server_error';
    throw new ApiFailure(fault.status, code, code, fault.details);
  }
}

/** Lets happen what keeps a finished answer from its caller. */
export async function depart(faults: readonly Fault[]): Promise<void> {
  for (const fault of faults) {
    if (fault.kind === 'delay' && fault.when === 'after') await delayBy(fault);
    if (fault.kind === 'drop') throw new Dropped();
  }
}

/** What arrives of an answer's text. */
export function damaged(text: string, faults: readonly Fault[]): string {
  const has = (kind: Fault['kind']) => faults.some((fault) => fault.kind === kind);
  if (has('brokenJson')) return text.slice(0, -2);
  const lines = text.trimEnd().split('\n');
  return has('fewRows') && lines.length > 1 ? `${lines.slice(0, lines.length / 2).join('\n')}\n` : text;
}
