/** Misbehaviour on demand, so that tests and developers meet the faults of real networks. */

export type Fault =
  | { kind: 'delay'; ms: number }
  | { kind: 'status'; status: number; code?: string; retryAfterSeconds?: number }
  /** The connection breaks before the work is done, or after it, when only the answer is lost. */
  | { kind: 'drop'; when: 'before' | 'after' }
  | { kind: 'brokenJson' };

export interface FaultRule {
  /** Calls whose name begins with this, such as "Sync.sync" or "Cards.order"; every call without it. */
  call?: string;
  /** How many calls it hits before it is used up; every one without it. */
  times?: number;
  fault: Fault;
}

export class Faults {
  private rules: { rule: FaultRule; left: number }[] = [];

  add(rule: FaultRule): void {
    this.rules.push({ rule, left: rule.times ?? Number.POSITIVE_INFINITY });
  }

  clear(): void {
    this.rules = [];
  }

  /** The faults that this call meets, a delay among them, each counted as used. */
  take(call: string): Fault[] {
    const hit = this.rules.filter(({ rule, left }) => left > 0 && call.startsWith(rule.call ?? ''));
    for (const entry of hit) entry.left -= 1;
    return hit.map(({ rule }) => rule.fault);
  }
}
