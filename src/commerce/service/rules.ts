/**
 * The rules of a bag, applied in their order: where it goes decides what that costs, and both decide which
 * discounts it earns. The same rules twice give the same bag.
 */
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, currencyCodeOf } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import type { Place } from '@/data/records/places/place';
import type { Bag } from '../bag';
import type { FulfillmentChoice } from '../fulfillment/fulfillmentChoice';
import type { BagPolicy } from '../policy/bagPolicy';
import { PolicyEngine } from '../policyEngine';
import { zoneOf } from './destinations';
import { repriceFulfillment } from './fulfillments';
import { applyOffers } from './offers';
import { buildBagPolicy } from './policy';
import { addTableFee, followCheckIn, type PresenceSources } from './presence';
import { autoLoadReceipt, type ReceiptSources } from './receipts';
import { RemovedOffers } from './removedOffers';

export interface RuleSources extends ReceiptSources, Pick<PresenceSources, 'spotSessionManager'> {
  readonly cardRepository: ReceiptSources['cardRepository'] & { findOneActiveById(id: string): Promise<Card | null> };
  readonly cardMasterRepository: { findById(id: string): Promise<CardMaster | null> };
  readonly offerRepository: { findValidDiscountOffers(cardId: string): Promise<readonly Offer[]> };
  readonly placeListService: { getPlacesForCard(cardId: string): Promise<readonly Place[]> };
}

export class BagRules implements PresenceSources {
  readonly removedOffers = new RemovedOffers();
  /** Bags whose fulfillment the person took out: none is proposed again. */
  private readonly withoutFulfillment = new Set<string>();

  constructor(private readonly sources: RuleSources) {}

  get spotSessionManager(): PresenceSources['spotSessionManager'] {
    return this.sources.spotSessionManager;
  }

  async findPlace(cardId: string, placeId: string): Promise<Place | null> {
    const places = await this.sources.placeListService.getPlacesForCard(cardId);
    return places.find(({ id }) => id === placeId) ?? null;
  }

  async findZone(cardId: string, choice: FulfillmentChoice): Promise<string | undefined> {
    return zoneOf(choice, await this.sources.placeListService.getPlacesForCard(cardId));
  }

  setFulfillmentWanted(cardId: string, bagName: string, isWanted: boolean): void {
    const key = `${cardId}:${bagName}`;
    if (isWanted) this.withoutFulfillment.delete(key);
    else this.withoutFulfillment.add(key);
  }

  /**
   * After each change: what a discount took off a line that is gone must not make the others cheaper. Nor does an
   * offer count that was used or has ended since the bag was last looked at.
   */
  async reprice(bag: Bag): Promise<void> {
    if (!bag.policy?.offers?.length) {
      bag.calculateTotals();
      return;
    }
    const { offers } = (await this.findPolicy(bag)) ?? bag.policy;
    applyOffers(bag, this.removedOffers.without(bag.cardId ?? '', offers ?? []));
  }

  /** Says whether the bag has got a receipt by it. */
  async apply(bag: Bag, policy: BagPolicy, guest?: boolean): Promise<boolean> {
    const checkout = policy.checkout ?? bag.policy?.checkout;
    bag.policy = checkout ? { ...policy, checkout } : policy;
    if (guest !== undefined) bag.guest = guest || undefined;
    const { cardId = '', name } = bag;
    const isFixed = bag.guest === true || this.withoutFulfillment.has(`${cardId}:${name}`);
    await followCheckIn(bag, this, { isFixed });
    await addTableFee(bag, this);
    repriceFulfillment(bag);
    const isReceiptNew = await autoLoadReceipt(bag, this.sources);
    applyOffers(bag, this.removedOffers.without(cardId, policy.offers ?? []));
    return isReceiptNew;
  }

  /** The program's rules, or a widget's, with the person's offers. None for a card or a program without bags. */
  async findPolicy(bag: Bag): Promise<BagPolicy | undefined> {
    const { cardRepository, cardMasterRepository, offerRepository } = this.sources;
    const card = await cardRepository.findOneActiveById(bag.cardId ?? '');
    const master = card && (await cardMasterRepository.findById(card.masterId));
    if (!card || !master?.bagPolicy) return undefined;
    const [image] = master.images;
    return buildBagPolicy({
      isWidgetBag: bag.isWidget && bag.policy !== undefined,
      existingPolicy: bag.widgetPolicy ?? bag.policy,
      staticPolicy: PolicyEngine.policy(null, master),
      memberOffers: await offerRepository.findValidDiscountOffers(card.id),
      fallbackImage: image?.front || image?.thumbnail || undefined,
      cardCurrency: currencyCodeOf(master),
    });
  }
}
