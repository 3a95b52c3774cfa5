import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import type { BagPolicy } from './policy/bagPolicy';
import { convertBagPolicyToRules } from './policy/rules';
import { applyPolicyModifications, evaluateCondition, type PolicyContext, validateRules } from './policy/validation';
import { createPolicyEngine, PolicyEngine } from './policyEngine';

const line = (quantity: number, more: PlainObject = {}) => ({ quantity, ...more });
const FOUR = { items: [line(4), line(3), line(2), line(1)], totalPrice: 15, totalDiscounts: 5 };
const broken = (policy: BagPolicy, bag: object = FOUR, context?: PolicyContext) =>
  validateRules(convertBagPolicyToRules(policy), bag, context).violations.map(({ message }) => message);
const on = (day: string) => ({ timestamp: new Date(`2026-03-${day}T12:00:00Z`) });

it.each<[string, BagPolicy, PolicyContext | undefined, readonly string[]]>([
  ['nothing without rules', {}, undefined, []],
  ['too many pieces', { limit: { quantity: { max: 9 } } }, undefined, ['Maximum 9 items allowed']],
  ['anything at all', { limit: { quantity: { max: 0 } } }, undefined, ['Maximum 0 items allowed']],
  ['no bound itself', { limit: { quantity: { min: 10, max: 10 } } }, undefined, []],
  ['no price before its discounts', { limit: { totalPrice: { min: 20 } } }, undefined, []],
  ['too low a price', { limit: { totalPrice: { min: 21 } } }, undefined, ['Minimum $21 required']],
  [
    'an order after the last day',
    { checkout: { endTime: '2026-03-05' } },
    on('06'),
    ['Checkout not available. Available: any time to 2026-03-05'],
  ],
  ['none in time', { checkout: { startTime: '2026-03-01', endTime: '2026-03-09' } }, on('06'), []],
  ['no payment that nobody makes', { payments: { enabled: false } }, undefined, []],
  [
    'what is about to be done',
    { modify: { items: false, payment: false } },
    { attempts: ['itemRemovalAttempted'] },
    ['Items cannot be removed from this bag'],
  ],
])('refuses %s', (_case, policy, context, messages) => {
  expect(broken(policy, FOUR, context)).toEqual(messages);
});

it.each<[string, PlainObject, object, boolean]>([
  ['two of the bakery', { $count: { query: { tags: 'bakery' }, compare: { $gte: 2 } } }, {}, true],
  ['ten pieces', { $sum: { property: 'quantity', compare: { $gte: 5 } } }, {}, true],
  ['words where a number should be', { $sum: { property: 'title', compare: { $gt: 0 } } }, {}, false],
  ['a bag without a list', { $count: { query: {}, compare: { $gte: 0 } } }, { items: undefined }, false],
  ['a condition that is none', { itemCount: { $regex: '[' } }, {}, false],
])('asks for %s', (_case, condition, more, isMet) => {
  const items = ['bun', 'tart'].map((title) => line(3, { title, tags: ['bakery'] }));
  expect(evaluateCondition(condition, { items, ...more })).toBe(isMet);
});

it('changes a copy of the bag, and makes what is missing on the way', () => {
  const bag = { items: [{ quantity: 1 }], name: 'default' };
  const modifications = { 'fulfillment.note': 'Ring', 'items.0.quantity': 2 };
  expect(applyPolicyModifications(bag, { modifications })).toEqual({
    ...{ name: 'default', items: [{ quantity: 2 }], fulfillment: { note: 'Ring' } },
  });
  expect(bag).toEqual({ items: [{ quantity: 1 }], name: 'default' });
  expect(applyPolicyModifications(bag, { modifications: {} })).toBe(bag);
});

it.each([
  ['the program’s ways', { limit: { quantity: { max: 3 } }, fulfillments: { deliver: null } }, { dinein: {} }],
  ['its own', { fulfillments: { pickup: [{ type: 'store' }] } }, { pickup: [{ type: 'store' }] }],
])('lays a widget’s rules over those of the program, with %s to hand the goods over', (_case, runtime, ways) => {
  const master = { bagPolicy: { channel: 'orvik', limit: { noRewards: true } }, fulfillments: { dinein: {} } };
  const policy = PolicyEngine.policy(runtime as BagPolicy, master as never);
  expect(policy).toMatchObject({ channel: 'orvik', limit: { noRewards: true } });
  expect(policy.fulfillments).toEqual(ways);
});

it('answers for each program by its own rules, also when two are asked at once', async () => {
  const bus = new OrvikEventEmitter();
  const told: unknown[] = [];
  bus.on<string>(Events.BAG_POLICY_VALIDATED, (news) => told.push(news));
  const policies: Readonly<Record<string, object>> = { strict: { limit: { quantity: { max: 1 } } }, free: {} };
  const findById = async (id: string) => (policies[id] ? { id, bagPolicy: policies[id] } : null) as never;
  const engine = createPolicyEngine({ findById }, bus);
  const ask = (cardMasterId: string) => engine.validateBagPolicies('card', 'default', FOUR, { cardMasterId });
  const answers = await Promise.all(['strict', 'free', 'nobody'].map(ask));
  expect(answers.map(({ valid }) => valid)).toEqual([false, true, true]);
  expect(told).toMatchObject([{ cardMasterId: 'strict' }, { cardMasterId: 'free' }, { cardMasterId: 'nobody' }]);
  // Nobody is allowed what no rule allows.
  expect(await engine.isActionAllowedWithEvents('card', 'default', 'checkout', FOUR, {})).toBe(false);
});
