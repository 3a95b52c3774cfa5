/** What the bags of a card cost by the rules that hold now, and what they earn. */

import { AppError, toAppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { COMMERCE, Service, SYSTEM } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { isOver } from '@/core/time/period';
import type { PlainObject } from '@/core/util/objects';
import type { DiscountTargetType } from '@/data/records/offers/offerVocabulary';
import type { RewardService } from '@/rewards/rewardService';
import { Bag } from '../bag';
import type { BagItem } from '../bagRecord';
import type { QualifiedDiscount } from '../discounts/discountRules';
import { buildQualificationContext, qualifyDiscounts } from '../discounts/discounts';
import type { BagPolicy, PolicyOffer } from '../policy/bagPolicy';
import { applyPolicyModifications, type ValidationResult } from '../policy/validation';
import type { PolicyOptions } from '../policyEngine';
import { updateStatus } from './inventory';
import { attempting, bagMissing, KeptBags } from './keptBags';
import { candidateOf, removeDiscounts, takeDiscounts } from './offers';
import { lookupByVariant } from './products';

interface PolicyUse {
  readonly guest?: boolean;
  /** False only answers the bag as it would be. */
  readonly persist?: boolean;
}

interface TransientBag {
  readonly items?: readonly PlainObject[];
  readonly policy?: BagPolicy;
  readonly currency?: string;
  readonly name?: string;
  readonly tenant?: string;
}

const missingName = (what: string): AppError =>
  new AppError({ code: Service.ORDER.ORDER_INVALID, message: `${what} is required` });
function requireNames(cardId: string, bagName: string): void {
  if (!cardId?.trim()) throw missingName('Card ID');
  if (!bagName?.trim()) throw missingName('Bag name');
}

const ordering = <Answer>(operation: string, work: () => Promise<Answer>): Promise<Answer> =>
  attempting(operation, work, SYSTEM.SYSTEM_ORDER_ERROR);

const isStale = ({ ttl }: BagItem): boolean => isOver(ttl);

export abstract class PricedBags extends KeptBags {
  // --- what they cost

  /** With its prices and discounts, but kept nowhere. */
  async buildTransientBag(cardId: string, { items = [], policy, ...facts }: TransientBag): Promise<Bag> {
    const bag = await this.storage.buildTransientBag(cardId, items, facts);
    if (policy?.offers?.length) await this.rules.apply(bag, policy);
    return bag;
  }

  /** Works out discounts, gifts, fulfillment and totals. The same rules twice give the same bag. */
  async applyPolicyToBag(
    cardId: string,
    bagName: string,
    policy: BagPolicy,
    source = 'generic',
    { guest, persist = true }: PolicyUse = {},
  ): Promise<Bag> {
    let isReceiptNew = false;
    const apply = async (bag: Bag): Promise<Bag> => {
      if (source === 'widget') {
        bag.isWidget = true;
        bag.widgetPolicy = policy;
      }
      isReceiptNew = await this.rules.apply(bag, policy, guest);
      return bag;
    };
    try {
      if (!persist) return await apply(await this.requireBag(cardId, bagName));
      // Whoever only looks at a bag must not send it: it may have been paid on another phone.
      const bag = await this.storage.change(cardId, bagName, apply, { isWorkedOut: true });
      if (isReceiptNew) this.tellOfReceipt(bag);
      return bag;
    } catch (cause) {
      const message = `Failed to apply policy to bag: ${messageOr(cause)}`;
      throw new AppError({ code: SYSTEM.SYSTEM_ORDER_ERROR, message, details: toAppError(cause).details, cause });
    }
  }

  /**
   * Applies the rules that hold now: the program's, or a widget's, with the person's offers. Null without the bag.
   * A card that is out of use, or whose program has no rules for bags, leaves the bag as it is.
   */
  async refresh(cardId: string, bagName: string, source = 'refresh', options: PolicyUse = {}): Promise<Bag | null> {
    const bag = await this.storage.find(cardId, bagName);
    if (!bag) return null;
    const policy = await this.rules.findPolicy(bag);
    return policy ? this.applyPolicyToBag(cardId, bagName, policy, source, options) : bag;
  }

  /** Prices, pictures and stock of things whose time is over, where the brand wants an old bag to follow its shop. */
  refreshProducts(cardId: string, bagName: string): Promise<Bag> {
    return ordering('refresh products', async () => {
      const bag = await this.requireBag(cardId, bagName);
      const stale = bag.policy?.options?.refresh === true ? bag.items.filter(isStale) : [];
      return this.renewProducts(bag, stale);
    });
  }

  /** Also in a locked bag: its order was refused. What the shop doesn't know stays as it is. */
  protected async renewProducts(bag: Bag, items: readonly BagItem[]): Promise<Bag> {
    const { cardId = '', name } = bag;
    const master = await this.services.cardMasterRepository.findById(bag.masterId ?? '');
    const ids = [...new Set(items.map(({ id, sku, variantId }) => sku || variantId || id))];
    const states = await lookupByVariant(ids, bag.tenant || (master?.tenant?.code ?? undefined));
    if (states.length === 0) return bag;
    const renew = (held: Bag): Promise<void> => {
      for (const { id, quantity, unitPrice, images, status } of updateStatus(held.items, states)) {
        const before = held.items.find((item) => item.id === id);
        const isSame = before?.quantity === quantity && before.unitPrice === unitPrice && before.images === images;
        if (status && !isSame) held.updateItem(id, { quantity, unitPrice, images });
      }
      // Later than the changes above, which nobody has confirmed.
      const setAt = new Date().toISOString();
      const gone = states.flatMap(({ sku, remain }) => (sku && remain === 0 ? [[sku, { supply: 0, setAt }]] : []));
      if (gone.length > 0) held.inventory = { ...held.inventory, ...Object.fromEntries(gone) };
      return this.rules.reprice(held);
    };
    const renewed = await this.storage.change(cardId, name, renew, { isWorkedOut: true });
    const told = ({ items: lines, inventory }: Bag) => JSON.stringify([lines, inventory]);
    if (told(renewed) !== told(bag)) this.news.tell(Events.BAG_ITEM_UPDATED, renewed);
    return renewed;
  }

  // --- single discounts

  /** Until `resetOffers`, in all bags of the card. */
  async removeDiscount(cardId: string, bagName: string, offerMasterId: string, offerId?: string): Promise<Bag> {
    const bag = await this.requireBag(cardId, bagName);
    const discount = bag.discountsApplied.find((held) =>
      offerId ? held.offerId === offerId : held.offerMasterId === offerMasterId,
    );
    this.addRemovedDiscount(cardId, offerMasterId, offerId, discount?.multiple === true);
    try {
      return (await this.refresh(cardId, bagName, 'removeDiscount')) ?? bag;
    } catch (cause) {
      this.logger.warn('policy re-application failed in removeDiscount', { cardId, bagName }, cause);
      return bag;
    }
  }

  /** Whether the person has taken offers out, which `resetOffers` brings back. */
  hasRemovedOffers(cardId: string): boolean {
    return this.rules.removedOffers.has(cardId);
  }

  isDiscountRemoved(cardId: string, masterId: string, offerId?: string, multiple = false): boolean {
    return this.rules.removedOffers.isRemoved(cardId, { masterId, offerId, multiple });
  }

  /** The next time that the rules are applied it is gone. */
  addRemovedDiscount(cardId: string, masterId: string, offerId?: string, multiple = false): void {
    this.rules.removedOffers.add(cardId, { masterId, offerId, multiple });
  }

  clearDiscountRemovals(cardId: string): void {
    this.rules.removedOffers.forget(cardId);
  }

  async resetOffers(cardId: string, bagName: string): Promise<Bag> {
    this.clearDiscountRemovals(cardId);
    const bag = await this.refresh(cardId, bagName, 'resetOffers');
    if (!bag) throw bagMissing();
    return bag;
  }

  /** Which of some offers the bag earns, the largest saving first; none without the bag. */
  qualifyDiscounts(
    cardId: string,
    bagName?: string,
    targetType: DiscountTargetType | null = null,
    offers: readonly PolicyOffer[] = [],
  ): Promise<QualifiedDiscount[]> {
    return ordering('qualify discounts', async () => {
      const bag = await this.storage.find(cardId, bagName);
      return bag ? qualifyDiscounts(targetType, buildQualificationContext(bag), offers.flatMap(candidateOf)) : [];
    });
  }

  /** Until the bag's own rules are applied again. */
  applyDiscounts(cardId: string, bagName: string | undefined, qualified: readonly QualifiedDiscount[]): Promise<Bag> {
    return ordering('apply discounts', () => this.workOut(cardId, bagName, (bag) => takeDiscounts(bag, qualified)));
  }

  removeDiscounts(cardId: string, bagName?: string): Promise<Bag> {
    return ordering('remove discounts', () => this.workOut(cardId, bagName, removeDiscounts));
  }

  // --- what they allow

  async validateBagPolicies(cardId: string, bagName: string, context: PolicyOptions = {}): Promise<ValidationResult> {
    const bag = await this.requireBag(cardId, bagName);
    const options = { cardMasterId: bag.masterId, ...context };
    return this.services.policyEngine.validateBagPolicies(cardId, bagName, bag.toJSON(), options);
  }

  async isActionAllowed(
    cardId: string,
    bagName: string,
    action: string,
    context: PolicyOptions = {},
  ): Promise<boolean> {
    const bag = await this.requireBag(cardId, bagName);
    const options = { cardMasterId: bag.masterId, ...context };
    return this.services.policyEngine.isActionAllowedWithEvents(cardId, bagName, action, bag.toJSON(), options);
  }

  async applyPolicyModifications(cardId: string, bagName: string, result: ValidationResult): Promise<Bag> {
    await this.requireBag(cardId, bagName);
    return this.workOut(cardId, bagName, (bag) => {
      Object.assign(bag, new Bag(applyPolicyModifications(bag.toJSON(), result)));
      bag.calculateTotals();
    });
  }

  // --- what they earn

  async qualifyRewards(cardId: string, bagName: string): ReturnType<RewardService['qualifyRewardsForBag']> {
    requireNames(cardId, bagName);
    return ordering('qualify rewards', async () => {
      const bag = await this.requireBag(cardId, bagName);
      return this.services.rewardService.qualifyRewardsForBag(cardId, bag.toJSON());
    });
  }

  /** On the first of the card's stamp cards. */
  async calculateStampEarning(cardId: string, bagName: string): ReturnType<RewardService['calculateStampEarning']> {
    requireNames(cardId, bagName);
    return ordering('calculate stamp earning', async () => {
      const bag = (await this.requireBag(cardId, bagName)).toJSON();
      const { rewardService } = this.services;
      const [first] = await rewardService.qualifyRewardsForBag(cardId, bag);
      if (first) return rewardService.calculateStampEarning(first.reward, bag);
      const nothing = { currentStamps: 0, earnedStamps: 0, remainingStamps: 0, spendToNext: 0, perStamp: 0 };
      return { ...nothing, totalSpend: bag.totalPrice };
    });
  }

  async getRewardProgress(cardId: string): ReturnType<RewardService['getRewardProgress']> {
    if (!cardId?.trim()) throw missingName('Card ID');
    return ordering('get reward progress', () => this.services.rewardService.getRewardProgress(cardId));
  }

  /** What is missing to the next reward. */
  async calculateUpsellOpportunity(cardId: string, bagName: string, given?: Bag): Promise<unknown> {
    const bag = given ?? (await this.requireBag(cardId, bagName));
    return this.services.rewardService.projectUpsellOpportunity(cardId, bag.toJSON());
  }

  // --- inside

  protected async requireBag(cardId: string, bagName: string): Promise<Bag> {
    const bag = await this.storage.find(cardId, bagName);
    if (!bag) throw bagMissing();
    return bag;
  }

  /** Without a name the current bag. */
  private async workOut(cardId: string, bagName: string | undefined, edit: (bag: Bag) => void): Promise<Bag> {
    const name = bagName ?? (await this.storage.find(cardId))?.name;
    if (!name) throw new AppError({ code: COMMERCE.BAG_NOT_FOUND, message: 'Bag not found' });
    return this.storage.change(cardId, name, edit, { isWorkedOut: true });
  }
}
