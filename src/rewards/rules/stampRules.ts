/** By which purchases a brand gives stamps. */
import { getField, isObject, type PlainObject, parseJson } from '@/core/util/objects';

export interface StampRules {
  /** What has to be spent for one; 0 where stamps are not given for money. */
  readonly perStamp: number;
  /** The items of a bag that count; all without it. */
  readonly filter?: unknown;
  /** So many a day: what a bag brings can't be told. */
  readonly isLimited: boolean;
}

/** Both the rules and a part of them may come as text. */
const opened = (value: unknown): unknown => (typeof value === 'string' ? parseJson(value) : value);

/** With the rules opened; null for what can't be read. */
export function parseQualifiers(qualifiers: unknown): PlainObject | null {
  const found = opened(qualifiers);
  if (!isObject(found)) return null;
  const issuestamps = opened(found.issuestamps);
  return issuestamps === undefined && found.issuestamps ? null : { ...found, issuestamps };
}

export function readStampRules(qualifiers: unknown): StampRules | undefined {
  const rules = parseQualifiers(qualifiers)?.issuestamps;
  if (!isObject(rules)) return undefined;
  const perStamp = getField(rules, 'totalPrice.$gte', 'number') ?? getField(rules, 'totalPrice.$gt', 'number') ?? 0;
  return {
    perStamp: Math.max(0, perStamp),
    filter: rules.filter,
    isLimited: (getField(rules, 'options.dailyStampLimit', 'number') ?? 0) > 0,
  };
}

export const calculateSpendPerStamp = ({ qualifiers }: { readonly qualifiers?: unknown }): number =>
  readStampRules(qualifiers)?.perStamp ?? 0;
