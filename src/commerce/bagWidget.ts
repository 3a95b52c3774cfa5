/** Shows how much is in the card's bag, and opens it. Without anything in it there is no widget. */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { logger } from '@/core/log/logger';
import { getField, getText, objectsIn, type PlainObject, textsIn } from '@/core/util/objects';
import type { WidgetData } from '@/data/records/cards/widgetData';
import { WidgetDataType } from '@/data/repositories/widgetData';
import { clock } from '@/platform/clock';
import type { Database, Results } from '@/platform/database/types';
import { type BagService, DEFAULT_BAG } from '@/shared/bag/bagService';
import { countBag } from '@/shared/bag/countBag';
import { badgeOf, RecordsWidget } from '@/widgets/recordsWidget';
import type { WidgetServices } from '@/widgets/services';
import type { WidgetBadge } from '@/widgets/types';
import { PolicyEngine } from './policyEngine';
import { findStoredBag, isExpired, isValidBag } from './storage/storedBags';

const log = logger('BagWidget');

interface Services extends WidgetServices {
  bagService: Pick<BagService, 'clearBag' | 'applyPolicyToBag'>;
}

export class BagWidget extends RecordsWidget<WidgetData, Services> {
  protected readonly words: TranslationKey = 'widgets.bag';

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
    const policy = getField(
      this.policies.find(({ name }) => name === bagName),
      'policy',
      'object',
    );
    try {
      if (isExpired(bag)) await bagService.clearBag(cardId, bagName);
      else if (policy?.checkout && !getField(bag, 'policy.checkout', 'object')) {
        const guest = getField(this.definition.param, 'guest', 'flag');
        await bagService.applyPolicyToBag(
          cardId,
          bagName,
          PolicyEngine.policy(policy, this.context.cardMaster),
          'widget',
          { guest },
        );
      }
    } catch (cause) {
      log.warn('A bag stays as it is', { cardId, bagName }, cause);
    }
  }
}
