/** How long somebody has been with us, and what of it their picture shows. */
export interface Tenure {
  /** Full years. */
  readonly years: number;
  readonly sinceYear: number;
  /** With it goes the badge that tells the years. */
  readonly hasRing: boolean;
  readonly isDecade: boolean;
  readonly isPioneer: boolean;
}

const YEAR_MS = 31_557_600_000;
const RING_FROM = 3;
const DECADE = 10;
const PIONEERS_UNTIL = Date.parse('2015-01-01');

export function tenureOf(memberSince: Date | null | undefined, now = new Date()): Tenure {
  const isKnown = memberSince && memberSince <= now;
  const since = isKnown ? memberSince : now;
  const years = Math.floor((now.getTime() - since.getTime()) / YEAR_MS);
  const isPioneer = since.getTime() < PIONEERS_UNTIL;
  return {
    years,
    sinceYear: since.getFullYear(),
    hasRing: years >= RING_FROM || isPioneer,
    isDecade: years >= DECADE,
    isPioneer,
  };
}
