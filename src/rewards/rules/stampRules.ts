/** By which purchases a brand gives stamps. */
import { getField, getValue, isObject, parseJson } from '@/core/util/objects';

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

export function readStampRules(qualifiers: unknown): StampRules | undefined {
  const rules = opened(getValue(opened(qualifiers), 'issuestamps'));
  if (!isObject(rules)) return undefined;
  const perStamp = getField(rules, 'totalPrice.$gte', 'number') ?? getField(rules, 'totalPrice.$gt', 'number') ?? 0;
  return {
    perStamp: Math.max(0, perStamp),
    filter: rules.filter,
    isLimited: (getField(rules, 'options.dailyStampLimit', 'number') ?? 0) > 0,
  };
}
