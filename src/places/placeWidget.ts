/** Leads to the stores in which the card is of use, and counts them. */
import { findStores } from '@/cards/stores';
import { Events } from '@/core/events/catalogue';
import { hasTranslation, translateFromData } from '@/core/i18n/translate';
import { getCountry } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { getText } from '@/core/util/objects';
import { capitalized } from '@/core/util/text';
import type { Place } from '@/data/records/places/place';
import type { TravelTime } from '@/location/caches';
import type { LocationService } from '@/location/locationService';
import { getNavigationService } from '@/location/navigation';
import { BaseWidget } from '@/widgets/baseWidget';
import type { WidgetServices } from '@/widgets/services';
import { getPlaceCoords, isAbroad, measurePlaces, nearestFirst } from './placeFacts';

const log = logger('PlaceWidget');
const CHANGES = [Events.PLACE_CREATED, Events.PLACE_UPDATED, Events.PLACE_DELETED, Events.PLACELIST_UPDATED];

/** Seconds; nobody goes there just now. */
const TOO_FAR = 10 * 3600;

interface Services extends WidgetServices {
  locationService: Pick<LocationService, 'getLocationContext'>;
}

export class PlaceWidget extends BaseWidget<Services> {
  /** The brand's, then those that the person added to the card. */
  allPlaces: readonly Place[] = [];
  /** To the nearest one, as `calculateNearestPlaceETA` has last found it. */
  nearestETA: TravelTime | null = null;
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
    return this.allPlaces.length;
  }

  get officialPlaces(): readonly Place[] {
    return this.allPlaces.filter(({ custom }) => !custom);
  }
  get deliveryPlaces(): readonly Place[] {
    return this.officialPlaces.filter(({ deliver }) => deliver?.available === true);
  }
  get pickupPlaces(): readonly Place[] {
    return this.officialPlaces.filter(({ pickup }) => pickup?.available === true);
  }

  /** The first one while nobody knows where the person is. */
  get nearest(): Place | undefined {
    const known = this.services.locationService.getLocationContext();
    return nearestFirst(measurePlaces(this.allPlaces, known?.position, known?.country))[0]?.place;
  }

  /** Only when somebody wants to know: it can take a call, and the card's screen tells of the way by itself. */
  async calculateNearestPlaceETA(): Promise<void> {
    const { nearest } = this;
    const point = nearest && getPlaceCoords(nearest);
    if (!point || isAbroad(nearest, getCountry())) return;
    try {
      const way = await (await getNavigationService()).getETA(point);
      this.nearestETA = this.isETATooFar(way) ? null : way;
    } catch (cause) {
      log.warn('The way to the nearest store is unknown', { cardId: this.cardId }, cause);
      this.nearestETA = null;
    }
  }

  isETATooFar({ duration }: Pick<TravelTime, 'duration'>): boolean {
    return duration >= TOO_FAR;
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
        this.show(await findStores(this.cardId));
      } catch (cause) {
        log.warn('The stores of a card could not be read', { cardId: this.cardId }, cause);
      }
    }
  }

  private show(places: readonly Place[]): void {
    if (this.isDestroyed) return;
    const count = places.length;
    const before = `${this.value} ${this.label}`;
    this.allPlaces = places;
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
