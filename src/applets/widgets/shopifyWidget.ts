/** A brand's shop on its card: the person is signed in there, and shops at the store that they choose, where there are several. */
import { detachCard, detachPerson } from '@/actions/detach';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getField, getText, isObject, type PlainObject } from '@/core/util/objects';
import type { Place } from '@/data/records/places/place';
import { DEFAULT_BAG } from '@/shared/bag/bagService';
import { requestSSO } from '@/shared/signOn/requestSSO';
import { renderScript } from '@/shared/signOn/scriptText';
import { placeWordsOf } from '@/widgets/placeWords';
import type { WidgetContext, WidgetDefinition } from '@/widgets/types';
import { AppletWidget, type AppletWidgetServices } from './appletWidget';
import { isSignedOn } from './signOn';

const log = logger('ShopifyWidget');
const TIMEOUT_MS = 5000;

/** Whatever the shop sells goes into the card's bag. */
const withBag = (definition: WidgetDefinition): WidgetDefinition => ({
  ...definition,
  param: { bag: { name: DEFAULT_BAG }, ...definition.param },
});

const storeIdOf = (store: Place): string => getText(store, 'external.crm.storeId') || store.id;

export class ShopifyWidget extends AppletWidget {
  /** Chosen for this visit. */
  private store: Place | undefined;
  /** Where the card stands without it. */
  private ownContext = this.context;

  constructor(definition: WidgetDefinition, context: WidgetContext, services: AppletWidgetServices) {
    super(withBag(definition), context, services);
  }

  override async initialize(): Promise<void> {
    await super.initialize();
    this.follow<string>(Events.ORDER_COMMITTED, (order: unknown) => {
      if (getText(order, 'cardId') === this.cardId) this.onDone();
    });
    this.follow<string>(Events.WIDGET_CLOSED, (news: unknown) => {
      if (getText(news, 'sourceWidgetId') === this.id) return this.leaveStore();
    });
  }

  /** The page's address, its name and what it is told are those of the store. */
  override mergeContext(context: WidgetContext): Promise<void> {
    this.ownContext = context;
    return super.mergeContext(this.store ? { ...context, place: this.store } : context);
  }

  /** A store's own page is known once the store is. */
  protected override get hasPage(): boolean {
    return this.storeSelector !== undefined || super.hasPage;
  }

  protected override get needsSignOn(): boolean {
    const { sso } = this.param;
    return isObject(sso) && !isSignedOn({ sso, address: this.address });
  }

  protected override signOn(settings: PlainObject): Promise<void> {
    const { card, person, ...context } = this.context;
    const facts = {
      ...context,
      card: detachCard(card),
      person: detachPerson(person),
      email: getText(person, 'emailList.0.address'),
      now: Date.now(),
    };
    return requestSSO(this.id, this.services.eventEmitter, {
      uri: getText(this.param, 'sso.uri') ?? '',
      injectJS: renderScript(getText(settings, 'script.login') ?? '', facts),
      successUri: getText(this.param, 'sso.successUri') || this.address,
      incognito: getField(settings, 'options.incognito', 'flag') ?? false,
      timeout: getField(settings, 'options.timeout', 'number') ?? TIMEOUT_MS,
      ttl: getField(settings, 'options.ttl', 'number'),
    });
  }

  protected override async open(): Promise<void> {
    // Asked first: the choice of a store that can't be shown would empty the bag of the last one.
    if (this.storeSelector && !this.requireNetwork()) return;
    this.startSignOn();
    if (this.storeSelector) {
      const store = await this.chooseStore(this.storeSelector);
      if (!store || this.isDestroyed) return this.onDone();
      await this.clearBagOfOtherStore(store);
      this.store = store;
      await this.mergeContext(this.ownContext);
      this.tellStore(store, this.storeSelector);
    }
    await super.open();
  }

  /** The brand knows its stores by ids of its own. */
  private tellStore(store: Place, selector: PlainObject): void {
    const { id: widgetId, key, kind, cardId } = this;
    const placeId = storeIdOf(store);
    const source = { id: widgetId, key, kind };
    this.emit(Events.WIDGET_STORE_SELECTOR_SELECT, { ...source, widgetId, placeId, placeName: store.name, cardId });
    const types = getField(selector, 'types', 'list');
    this.emit(Events.COMMERCE_FULFILLMENT_SET, { ...source, placeId, name: store.name, types });
  }

  /** Whoever closed the shop: on the card it has its own name again. */
  private async leaveStore(): Promise<void> {
    if (!this.store) return;
    this.store = undefined;
    await this.mergeContext(this.ownContext);
    this.announce();
  }

  private get storeSelector(): PlainObject | undefined {
    return getField(this.definition.param, 'storeSelector', 'object');
  }

  private chooseStore(selector: PlainObject): Promise<Place | undefined> {
    const { cardId, context } = this;
    const own = { category: getText(selector, 'category') || 'store', plural: getText(selector, 'plural') || 'stores' };
    return new Promise((resolve) => {
      this.emit(Events.WIDGET_STORE_SELECTOR_SHOW, {
        cardId,
        cardMasterId: context.cardMaster.id,
        types: getField(selector, 'types', 'list')?.filter((type) => typeof type === 'string'),
        ...(placeWordsOf(context.cardMaster) ?? own),
        onSelect: resolve,
        onCancel: () => resolve(undefined),
      });
    });
  }

  /** Stores have prices and stocks of their own. A bag names its store by the brand's id or by the app's. */
  private async clearBagOfOtherStore(store: Place): Promise<void> {
    const { bagService } = this.services;
    try {
      const location = getField(await this.getBag(), 'through.location', 'object');
      const filledFor = getText(location, 'id') || getText(location, 'placeId');
      const isOfStore = [store.id, storeIdOf(store)].includes(filledFor ?? '');
      if (filledFor && !isOfStore) await bagService.clearBag(this.cardId, this.bagName);
    } catch (cause) {
      log.warn('The bag of another store was not emptied', { cardId: this.cardId }, cause);
    }
  }
}
