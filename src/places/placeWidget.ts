/** Leads to the stores in which the card is of use, and counts them. */
import { findStores } from '@/cards/stores';
import { Events } from '@/core/events/catalogue';
import { hasTranslation, translateFromData } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getText } from '@/core/util/objects';
import { capitalized } from '@/core/util/text';
import { BaseWidget } from '@/widgets/baseWidget';

const log = logger('PlaceWidget');
const CHANGES = [Events.PLACE_CREATED, Events.PLACE_UPDATED, Events.PLACE_DELETED, Events.PLACELIST_UPDATED];

export class PlaceWidget extends BaseWidget {
  private count = 0;
  private counting: Promise<void> | null = null;
  private isOutdated = false;

  /** What the brand calls its places: stores, clinics, branches. */
  get placeCategory(): string {
    return getText(this.definition.param, 'category') || 'place';
  }
  get placePlural(): string {
    return getText(this.definition.param, 'plural') || 'places';
  }

  override get value(): number {
    return this.count;
  }

  override async initialize(): Promise<void> {
    await super.initialize();
    for (const event of CHANGES) this.follow<string>(event, () => this.recount());
    await this.recount();
  }

  protected open(): void {
    const { cardId, key: widgetKey, label: title, placeCategory, placePlural } = this;
    this.navigate({ route: 'PlaceMap', title, params: { cardId, widgetKey, placeCategory, placePlural } });
  }

  /** News during a count makes it count once more. */
  private recount(): Promise<void> {
    this.isOutdated = true;
    this.counting ??= this.countStores().finally(() => {
      this.counting = null;
    });
    return this.counting;
  }

  private async countStores(): Promise<void> {
    while (this.isOutdated && !this.isDestroyed) {
      this.isOutdated = false;
      try {
        this.show((await findStores(this.cardId)).length);
      } catch (cause) {
        log.warn('The stores of a card could not be read', { cardId: this.cardId }, cause);
      }
    }
  }

  private show(count: number): void {
    if (this.isDestroyed) return;
    const before = `${this.count} ${this.label}`;
    this.count = count;
    this.updateLabel(this.describe(count));
    if (before !== `${count} ${this.label}`) this.announce();
    this.setVisible(this.definition.visible && count > 0);
  }

  private describe(count: number): string {
    const isSeveral = count > 1;
    const key = `placeCategories.${this.placeCategory.toLowerCase()}.${isSeveral ? 'plural' : 'singular'}`;
    const ofBrand = isSeveral ? this.placePlural : this.placeCategory;
    return capitalized(hasTranslation(key) ? translateFromData(key) : ofBrand);
  }
}
