/** Shows how much is in the card's bag, and opens it. Without anything in it there is no widget. */

import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { logger } from '@/core/log/logger';
import { getField, getText, objectsIn, type PlainObject, textsIn } from '@/core/util/objects';
import type { WidgetData } from '@/data/records/cards/widgetData';
import { type WidgetDataRepositoryService, WidgetDataType } from '@/data/repositories/widgetData';
import { clock } from '@/platform/clock';
import type { Database, Results } from '@/platform/database/types';
import type { RemoteService } from '@/remote/service';
import { isDirect, isSync } from '@/settings/capabilities/paymentMethods';
import { type BagService, DEFAULT_BAG } from '@/shared/bag/bagService';
import { countBag } from '@/shared/bag/countBag';
import { badgeOf, RecordsWidget } from '@/widgets/recordsWidget';
import type { WidgetServices } from '@/widgets/services';
import type { WidgetBadge } from '@/widgets/types';
import type { OpenOrders } from './openOrders';
import type { BagPolicy } from './policy/bagPolicy';
import { PolicyEngine } from './policyEngine';
import { findStoredBag, isExpired, isValidBag } from './storage/storedBags';

const log = logger('BagWidget');

interface Services extends WidgetServices {
  bagService: Pick<BagService, 'clearBag' | 'applyPolicyToBag'>;
  openOrders: Pick<OpenOrders, 'findByBag'>;
  widgetDataRepository: Pick<WidgetDataRepositoryService, 'findByKeyAndCardId'>;
  remoteService: Pick<RemoteService, 'call'>;
}

/** What the server learns of a record; the rest is the phone's. */
const UPLOADED = [
  'key',
  'cardId',
  'personId',
  'data',
  'badge',
  'merge',
  'value',
  'visible',
  'createdAt',
  'modifiedAt',
] as const satisfies readonly (keyof WidgetData)[];

/** Where the content of a bag comes from, by the key of its record. */
interface BagSource {
  readonly key: string;
}

/** How far whoever checks out through the widget has come. */
interface Trade {
  readonly holding: boolean;
  readonly source?: BagSource;
  readonly policy?: BagPolicy;
  /** Of the last checkout. */
  readonly method?: string;
}
const IDLE: Trade = { holding: false };

export class BagWidget extends RecordsWidget<WidgetData, Services> {
  protected readonly words: TranslationKey = 'widgets.bag';
  private trade = IDLE;

  protected find(database: Database): Results<WidgetData> {
    return database
      .objects<WidgetData>('WidgetData')
      .filtered('key == $0 && cardId == $1 && deletedAt == null', WidgetDataType.BAG, this.cardId);
  }

  protected count(): WidgetBadge | null {
    return this.hasContent() && isValidBag(this.bag ?? {}) ? badgeOf(countBag(this.bag)) : null;
  }

  protected override hasContent(): boolean {
    const { bag } = this;
    return (getField(bag, 'items', 'list') ?? []).length > 0 && !isExpired(bag ?? {});
  }

  override async activate(): Promise<void> {
    await super.activate();
    clock.whenIdle(() => void this.tidy());
  }

  protected open(): void {
    const { cardId, key: widgetKey, label: title, bag } = this;
    const { guest, addMoreWidgetKey, testMode } = this.definition.param;
    const params = {
      cardId,
      widgetKey,
      bagName: this.bagName,
      initialBag: bag,
      guest,
      addMoreOpensWidget: true,
      addMoreWidgetKey: getText(bag, 'through.format') || addMoreWidgetKey,
      testMode,
    };
    const metadata = { hostingLevel: 'card', scopeId: cardId };
    this.navigate({ route: 'BagScreen', title, params, options: { startTime: Date.now() }, metadata });
  }

  override async onLongPress(): Promise<void> {
    const { bag } = this;
    const itemCount = (getField(bag, 'items', 'list') ?? []).length;
    const totalAmount = getField(bag, 'totalPrice', 'number') ?? 0;
    const actions = ['clear_bag', 'view_bag', 'checkout'];
    this.emit(Events.WIDGET_LONG_PRESSED, { ...this.asFacts(), actions, itemCount, totalAmount });
  }

  override async destroy(): Promise<void> {
    this.trade = IDLE;
    await super.destroy();
  }

  // --- for whoever checks out through it

  get holding(): boolean {
    return this.trade.holding;
  }

  /** Until `release` nobody opens the bag, and the widget stays or stays away as it is. */
  hold(): void {
    this.setHolding(true);
  }

  release(): void {
    this.setHolding(false);
    this.recount();
  }

  override async qualify(): Promise<boolean> {
    return !this.holding && super.qualify();
  }

  protected override setVisible(visible: boolean): void {
    if (!this.holding) super.setVisible(visible);
  }

  /** What is in the bag comes from elsewhere for a while, perhaps with rules of its own. Never fails. */
  async setSource(source: BagSource, policy?: BagPolicy): Promise<void> {
    this.trade = { ...this.trade, source, ...(policy && { policy: this.mergePolicy(policy) }) };
    this.emit(Events.WIDGET_SOURCE_CHANGED, { ...this.asFacts(), source, hasPolicy: policy !== undefined });
    if (policy) await this.attempt('setSource', () => this.applyPolicy());
  }

  async clearSource(): Promise<void> {
    const own = this.policyOf(this.bagName) ?? getField(this.bag, 'policy', 'object');
    this.trade = { ...this.trade, source: undefined, ...(own && { policy: this.mergePolicy(own) }) };
    this.emit(Events.WIDGET_SOURCE_CHANGED, { ...this.asFacts(), source: undefined, cleared: true });
    if (own) await this.attempt('clearSource', () => this.applyPolicy());
  }

  /**
   * Once the bag is ordered: what is in it leaves with the order, as soon as that stands. `componentId` is what shows
   * the checkout: it goes now, or once a direct payment is over.
   */
  async processCheckout(componentId: string, method: string): Promise<void> {
    const { cardId, bagName } = this;
    const isAsync = !isDirect(method) && !isSync(method);
    try {
      if ((getField(this.bag, 'items', 'list') ?? []).length === 0) {
        await this.upsertWidgetDataToServer(cardId);
        await this.applyPolicy();
      } else if (this.services.openOrders.findByBag(cardId, bagName).length === 0) {
        throw new AppError({ code: Service.ORDER.ORDER_NOT_FOUND, message: 'Nobody has ordered what is in the bag' });
      }
      this.trade = { ...this.trade, method };
    } catch (cause) {
      this.emitError('processCheckout', cause);
      throw cause;
    }
    if (isAsync) this.dismiss(componentId);
    this.emit(Events.WIDGET_CHECKOUT, { cardId, bagName, method, isAsync });
  }

  postCheckout(componentId: string): void {
    const { method } = this.trade;
    if (method && (isDirect(method) || isSync(method))) this.dismiss(componentId);
  }

  /** Never fails: the next synchronisation brings it, too. */
  async upsertWidgetDataToServer(cardId: string): Promise<void> {
    const { widgetDataRepository, remoteService } = this.services;
    try {
      const record = await widgetDataRepository.findByKeyAndCardId(
        this.trade.source?.key ?? WidgetDataType.BAG,
        cardId,
      );
      if (!record) return;
      const row = Object.fromEntries(UPLOADED.map((name) => [name, record[name]]));
      await remoteService.call('Widget', 'upsert', [row]);
    } catch (cause) {
      log.warn(`upsertWidgetDataToServer: ${this.id} failed to upsert`, { cardId }, cause);
    }
  }

  mergePolicy(policy: BagPolicy): BagPolicy {
    return PolicyEngine.policy(policy, this.context.cardMaster);
  }

  private setHolding(holding: boolean): void {
    this.trade = { ...this.trade, holding };
    const state = holding ? 'holding' : 'released';
    this.emit(Events.WIDGET_STATE_CHANGED, { widgetId: this.id, cardId: this.cardId, state, holding });
  }

  private dismiss(componentId: string): void {
    this.emit<string>(Events.NAVIGATION_REQUESTED, { action: 'dismiss', componentId });
  }

  private asFacts() {
    const { id, kind, key, cardId } = this;
    return { id, kind, key, cardId };
  }

  private async applyPolicy(policy = this.trade.policy): Promise<void> {
    if (!policy) return;
    const guest = getField(this.definition.param, 'guest', 'flag');
    await this.services.bagService.applyPolicyToBag(this.cardId, this.bagName, policy, 'widget', { guest });
  }

  private async attempt(operation: string, work: () => Promise<void>): Promise<void> {
    await work().catch((cause: unknown) => this.emitError(operation, cause));
  }

  private policyOf(bagName: string): BagPolicy | undefined {
    return getField(
      this.policies.find(({ name }) => name === bagName),
      'policy',
      'object',
    );
  }

  /** Bags of which the widget speaks, each with rules of its own; a brand can have one for its shop and one for its café. */
  private get policies(): readonly PlainObject[] {
    return objectsIn(this.definition.param.bagPolicies);
  }

  /** The current bag if it is one of the widget's, else its first. */
  private get bagName(): string {
    const owned = textsIn([...this.policies.map(({ name }) => name), this.definition.param.name]);
    const current = getText(this.records?.[0]?.data, 'current');
    return owned.find((name) => name === current) ?? owned[0] ?? DEFAULT_BAG;
  }

  private get bag(): PlainObject | undefined {
    return findStoredBag(this.records?.[0]?.data, this.bagName);
  }

  /** Empties a bag whose time is over, and gives a new one the widget's rules for checkouts. */
  private async tidy(): Promise<void> {
    const { bag, bagName, cardId, isDestroyed } = this;
    const items = getField(bag, 'items', 'list') ?? [];
    if (!bag || items.length === 0 || isDestroyed) return;
    const { bagService } = this.services;
    const policy = this.policyOf(bagName);
    try {
      if (isExpired(bag)) await bagService.clearBag(cardId, bagName);
      else if (policy?.checkout && !getField(bag, 'policy.checkout', 'object')) {
        await this.applyPolicy(this.mergePolicy(policy));
      }
    } catch (cause) {
      log.warn('A bag stays as it is', { cardId, bagName }, cause);
    }
  }
}
