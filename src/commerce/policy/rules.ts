/** What a brand's policy says about its bags, as rules: a condition on facts of the bag, and what follows from it. */
import { parseValueToDate } from '@/core/time/dateValues';
import { isFilled, type PlainObject } from '@/core/util/objects';
import { RuleActionType } from '../vocabulary';
import type { BagPolicy, Range } from './bagPolicy';

export interface PolicyRule {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly condition?: PlainObject | null;
  readonly action: { readonly type: RuleActionType; readonly parameters: PlainObject };
  /** Only told: rules are asked in their order. */
  readonly priority: number;
  readonly enabled: boolean;
}

/** What somebody is about to do, for rules that keep them from it. */
export type Attempt =
  'paymentRequired' | 'rewardApplied' | 'itemRemovalAttempted' | 'quantityChangeAttempted' | 'paymentChangeAttempted';

/** Name, description, and what is said where it is broken. */
const WORDS = {
  'payments-disabled': [
    'Payments Disabled',
    'Payment processing disabled by policy',
    'Payment processing is disabled for this bag',
  ],
  'max-quantity-limit': ['Maximum Quantity Limit', 'Maximum # items per bag', 'Maximum # items allowed'],
  'min-quantity-limit': ['Minimum Quantity Limit', 'Minimum # items required', 'Minimum # items required'],
  'max-price-limit': ['Maximum Price Limit', 'Maximum $# per bag', 'Maximum $# allowed'],
  'min-price-limit': ['Minimum Price Limit', 'Minimum $# required', 'Minimum $# required'],
  'no-rewards': ['Rewards Disabled', 'Reward system disabled for this bag', 'Rewards cannot be applied to this bag'],
  'checkout-time-restriction': [
    'Checkout Time Restriction',
    'Checkout allowed between #',
    'Checkout not available. Available: #',
  ],
  'no-item-modification': [
    'Item Modification Disabled',
    'Items cannot be removed from bag',
    'Items cannot be removed from this bag',
  ],
  'no-quantity-modification': [
    'Quantity Modification Disabled',
    'Item quantities cannot be changed',
    'Item quantities cannot be changed',
  ],
  'no-payment-modification': [
    'Payment Modification Disabled',
    'Payment method cannot be changed',
    'Payment method cannot be changed',
  ],
} as const;
type DenialId = keyof typeof WORDS;

function deny(id: DenialId, condition: PlainObject, priority: number, told: readonly unknown[] = ['', '']): PolicyRule {
  const [name, ...texts] = WORDS[id];
  const [description = '', message] = texts.map((text, at) => text.replace('#', () => String(told[at] ?? told[0])));
  return {
    id,
    name,
    description,
    condition,
    action: { type: RuleActionType.DENY, parameters: { message } },
    priority,
    enabled: true,
  };
}

const denyAttempt = (isDenied: boolean, id: DenialId, attempt: Attempt, priority = 2): PolicyRule[] =>
  isDenied ? [deny(id, { [attempt]: { $eq: true } }, priority)] : [];

/** The bounds themselves are allowed. */
const denyBeyond = ({ min, max }: Range, kind: 'quantity' | 'price', fact: string): PolicyRule[] => [
  ...(isFilled(max) ? [deny(`max-${kind}-limit`, { [fact]: { $gt: max } }, 1, [max])] : []),
  ...(isFilled(min) ? [deny(`min-${kind}-limit`, { [fact]: { $lt: min } }, 1, [min])] : []),
];

const timeOf = (value: unknown): string | undefined => parseValueToDate(value)?.toISOString();

function denyOutside({ startTime, endTime }: PlainObject): PolicyRule[] {
  const [start, end] = [timeOf(startTime), timeOf(endTime)];
  const conditions = [
    ...(start ? [{ currentTime: { $lt: start } }] : []),
    ...(end ? [{ currentTime: { $gt: end } }] : []),
  ];
  const [first] = conditions;
  if (!first) return [];
  const [from, to] = [startTime || 'any time', endTime || 'any time'];
  const condition = conditions.length > 1 ? { $or: conditions } : first;
  return [deny('checkout-time-restriction', condition, 2, [`${from} and ${to}`, `${from} to ${to}`])];
}

const rulesOf = new WeakMap<BagPolicy, readonly PolicyRule[]>();

/** A bag is asked at each change, and its policy stays. */
export function convertBagPolicyToRules(policy: BagPolicy): readonly PolicyRule[] {
  const known = rulesOf.get(policy) ?? makeRules(policy);
  rulesOf.set(policy, known);
  return known;
}

function makeRules({ channel, payments, limit, checkout, modify }: BagPolicy): PolicyRule[] {
  const sellBy: PolicyRule = {
    id: 'channel-validation',
    name: 'Commerce Channel Validation',
    description: `Validate commerce channel: ${channel}`,
    condition: { channel: { $ne: channel } },
    action: { type: RuleActionType.MODIFY, parameters: { channel } },
    priority: 0,
    enabled: true,
  };
  return [
    ...(channel ? [sellBy] : []),
    ...denyAttempt(payments?.enabled === false, 'payments-disabled', 'paymentRequired', 1),
    // Pieces, not lines, and the price before discounts: who has one need not buy more for it.
    ...denyBeyond(limit?.quantity ?? {}, 'quantity', 'totalQuantity'),
    ...denyBeyond(limit?.totalPrice ?? {}, 'price', 'totalValue'),
    ...denyAttempt(limit?.noRewards === true, 'no-rewards', 'rewardApplied'),
    ...denyOutside(checkout ?? {}),
    ...denyAttempt(modify?.items === false, 'no-item-modification', 'itemRemovalAttempted'),
    ...denyAttempt(modify?.quantities === false, 'no-quantity-modification', 'quantityChangeAttempted'),
    ...denyAttempt(modify?.payment === false, 'no-payment-modification', 'paymentChangeAttempted'),
  ];
}
