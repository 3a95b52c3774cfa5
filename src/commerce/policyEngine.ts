/** Says what a bag allows: by the rules of its program, which it loads, or by those that somebody hands it. */

import { messageOr } from '@/core/errors/caught';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { parseValueToDate } from '@/core/time/dateValues';
import { isOn } from '@/core/time/period';
import { getField, getValue, mergeObject, type PlainObject, textsIn } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { orderFailure } from './orders/orderFailure';
import type { BagPolicy } from './policy/bagPolicy';
import { convertBagPolicyToRules, type PolicyRule } from './policy/rules';
import { mergeValidationResults, type PolicyContext, type ValidationResult, validateRules } from './policy/validation';
import { type BagConfig, getBagConfigForCardMaster } from './programs';
import {
  POLICY_SCOPE,
  POLICY_STATUS,
  POLICY_TYPE,
  type PolicyScope,
  type PolicyStatus,
  type PolicyType,
} from './vocabulary';

const EMITTER = 'PolicyEngine';
const log = logger(EMITTER);

export interface Policy {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly type: PolicyType;
  readonly scope: PolicyScope;
  readonly status: PolicyStatus;
  readonly version: string;
  readonly rules: readonly PolicyRule[];
  readonly settings: PlainObject;
  readonly cardMasterId?: string;
  readonly createdAt: Date;
  readonly updatedAt: Date;
  readonly startDate?: unknown;
  readonly endDate?: unknown;
}

type Policies = ReadonlyMap<string, Policy>;
type Sought = {
  readonly cardMasterId?: string;
  readonly merchantId?: string;
  readonly policyTypes?: readonly PolicyType[];
};
export type PolicyOptions = PolicyContext & { readonly sessionId?: string };

const keyOf = ({ type, scope }: Pick<Policy, 'type' | 'scope'>): string => `${type}:${scope}`;

function effectiveIn(policies: Policies, type: PolicyType): Policy | null {
  const found = Object.values(POLICY_SCOPE).map((scope) => policies.get(keyOf({ type, scope })));
  return found.find((policy) => policy?.status === POLICY_STATUS.ACTIVE) ?? null;
}

const validateBy = (policies: Policies, bagData: unknown, context?: PolicyContext): ValidationResult =>
  mergeValidationResults(
    Object.values(POLICY_TYPE).map((type) => validateRules(effectiveIn(policies, type)?.rules ?? [], bagData, context)),
  );

const isAllowedBy = ({ allowedActions, violations }: ValidationResult, action: string): boolean =>
  allowedActions.includes(action) && violations.length === 0;

type Programs = { findById(id: string): Promise<CardMaster | null> };

export class PolicyEngine {
  /** Of the program that was loaded last. */
  private policies: Policies = new Map();

  constructor(
    private readonly cardMasterRepository: Programs,
    private readonly eventEmitter: EventBus,
  ) {}

  /**
   * The rules of a program's bags, with those over them that a widget or a page brings. Ways to hand the goods over
   * stand in a field of their own, and stay as long as nobody brings others.
   */
  static policy(
    runtimePolicy: BagPolicy | null | undefined,
    { bagPolicy, fulfillments }: Partial<Pick<CardMaster, 'bagPolicy' | 'fulfillments'>>,
  ): BagPolicy {
    const hasWays = Object.values(runtimePolicy?.fulfillments ?? {}).some(Boolean);
    const merged: BagPolicy = mergeObject(getField({ bagPolicy }, 'bagPolicy', 'object'), runtimePolicy);
    return hasWays ? merged : { ...merged, fulfillments: getField({ fulfillments }, 'fulfillments', 'object') };
  }

  getBagConfigForCardMaster(cardMasterId: string): Promise<BagConfig> {
    return getBagConfigForCardMaster(cardMasterId, this.cardMasterRepository);
  }

  /** Empty for a program that nobody knows, or that can't be read. */
  async loadCardMasterPolicies(
    cardMasterId: string,
    policyTypes: readonly PolicyType[] = Object.values(POLICY_TYPE),
  ): Promise<Policy[]> {
    try {
      const master = await this.cardMasterRepository.findById(cardMasterId);
      if (!master) log.warn(`CardMaster not found: ${cardMasterId}`);
      const bagPolicy = getField(master, 'bagPolicy', 'object') as BagPolicy | undefined;
      if (!bagPolicy || !policyTypes.includes(POLICY_TYPE.COMMERCE)) return [];
      const { payment: _payment, ...settings } = bagPolicy as PlainObject;
      const now = new Date();
      return [
        {
          id: `cardmaster-${cardMasterId}-commerce`,
          name: 'CardMaster Commerce Policy',
          description: `Commerce policy from CardMaster ${cardMasterId}`,
          type: POLICY_TYPE.COMMERCE,
          scope: POLICY_SCOPE.CARD_MASTER,
          status: POLICY_STATUS.ACTIVE,
          version: '1.0',
          rules: convertBagPolicyToRules(bagPolicy),
          settings,
          cardMasterId,
          createdAt: now,
          updatedAt: now,
        },
      ];
    } catch (cause) {
      log.warn(`Failed to load CardMaster policies for ${cardMasterId}`, {}, cause);
      return [];
    }
  }

  /** Answers them, too: another program's may be loaded while somebody still asks these. */
  async loadPolicies({ cardMasterId, policyTypes }: Sought): Promise<Policies> {
    const loaded = cardMasterId ? await this.loadCardMasterPolicies(cardMasterId, policyTypes) : [];
    this.policies = new Map(loaded.map((policy) => [keyOf(policy), policy]));
    return this.policies;
  }

  getLoadedPolicies(): Policy[] {
    return [...this.policies.values()];
  }

  getEffectivePolicy(type: PolicyType): Policy | null {
    return effectiveIn(this.policies, type);
  }

  isPolicyValid({ startDate, endDate }: Pick<Policy, 'startDate' | 'endDate'>): boolean {
    const [startTime, endTime] = [startDate, endDate].map(parseValueToDate);
    return isOn({ startTime, endTime });
  }

  validateBag(bagData: unknown, context?: PolicyContext): ValidationResult {
    return validateBy(this.policies, bagData, context);
  }

  isActionAllowed(action: string, bagData: unknown, context?: PolicyContext): boolean {
    return isAllowedBy(this.validateBag(bagData, context), action);
  }

  getRequiredActions(bagData: unknown, context?: PolicyContext): readonly string[] {
    return this.validateBag(bagData, context).requiredActions;
  }

  async validateBagPolicies(
    cardId: string,
    bagName: string,
    bagData: unknown,
    options: PolicyOptions = {},
  ): Promise<ValidationResult> {
    try {
      const policies = await this.loadPolicies(options);
      const validationResult = validateBy(policies, bagData, { ...options, timestamp: new Date() });
      this.tell(Events.BAG_POLICY_VALIDATED, { cardId, bagName, validationResult }, options);
      return validationResult;
    } catch (cause) {
      throw orderFailure('validate bag policies', cause);
    }
  }

  async isActionAllowedWithEvents(
    cardId: string,
    bagName: string,
    action: string,
    bagData: unknown,
    options: PolicyOptions = {},
  ): Promise<boolean> {
    try {
      const policies = await this.loadPolicies(options);
      const allowed = isAllowedBy(validateBy(policies, bagData, { ...options, timestamp: new Date() }), action);
      this.tell(Events.BAG_ACTION_CHECKED, { cardId, bagName, action, allowed }, options);
      return allowed;
    } catch (cause) {
      log.warn(`Error checking action permission: ${messageOr(cause)}`, {}, cause);
      this.tell(Events.BAG_ACTION_CHECK_FAILED, { cardId, bagName, action, error: messageOr(cause) }, options);
      return false;
    }
  }

  /** Without those that the rules for discounts leave out. */
  filterOffersByPolicy<Offer extends { readonly id?: string; readonly masterId?: string }>(
    offers: readonly Offer[],
  ): readonly Offer[] {
    const discount = getValue(this.getEffectivePolicy(POLICY_TYPE.DISCOUNT)?.settings, 'discount');
    const [ids, masterIds] = ['excludedOffers', 'excludedOfferMasters'].map((name) =>
      textsIn(getValue(discount, name)),
    );
    return offers.filter(({ id, masterId }) => !ids?.includes(id ?? '') && !masterIds?.includes(masterId ?? ''));
  }

  private tell(event: string, facts: PlainObject, { merchantId, cardMasterId, userId, ...options }: PolicyOptions) {
    const { sessionId, timestamp } = options;
    const who = { merchantId, cardMasterId, userId, sessionId, timestamp: timestamp?.toISOString() };
    this.eventEmitter.emit<string>(event, { ...facts, ...who }, EMITTER);
  }
}

export const createPolicyEngine = (cardMasterRepository: Programs, eventEmitter: EventBus): PolicyEngine =>
  new PolicyEngine(cardMasterRepository, eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    policyEngine: PolicyEngine;
  }
}
