/** Lead into a brand's shop, which is a mini app or a page on the same card: they say what there is to buy. */
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import { BaseWidget } from '@/widgets/baseWidget';
import { findDefinitions } from '@/widgets/definitions/cardDefinitions';
import { badgeOf } from '@/widgets/recordsWidget';
import type { WidgetDefinition } from '@/widgets/types';
import { WidgetKind } from '@/widgets/vocabulary';
import { getProductsByCategory, searchProducts } from './service/products';

const log = logger('ShopWidgets');
const ALL = '*';

/** Other pages of a brand sell nothing: they have no bag, and nothing to search. */
function isShop({ kind, param, applet }: WidgetDefinition): boolean {
  if (kind === WidgetKind.SHOPIFY) return true;
  const settings = { ...getField(applet, 'body.param', 'object'), ...param };
  return (kind === WidgetKind.APPLET || kind === WidgetKind.WEB) && Boolean(settings.bag || settings.search);
}

abstract class ToShopWidget extends BaseWidget {
  private get shop(): WidgetDefinition | undefined {
    return findDefinitions(this.context).find(isShop);
  }

  override async qualify(): Promise<boolean> {
    return this.shop !== undefined && super.qualify();
  }

  protected open(): void {
    const { cardId, shop } = this;
    this.onDone();
    if (shop) this.emit(Events.WIDGET_OPEN_REQUESTED, { cardId, widgetKey: shop.key });
  }
}

/** Nobody waits for the shop: the card shows at once, and the widget once there is something to buy. */
export class ProductWidget extends ToShopWidget {
  override async initialize(): Promise<void> {
    await super.initialize();
    this.setVisible(false);
    void this.load();
  }

  private async load(): Promise<void> {
    const category = getText(this.definition.param, 'category')?.trim();
    const query = getText(this.definition.param, 'query')?.trim();
    const { merchantId } = this.context.cardMaster;
    let products: readonly PlainObject[] = [];
    try {
      if (category) products = await getProductsByCategory(category);
      else if (query && merchantId) products = await searchProducts(query, merchantId);
    } catch (cause) {
      log.warn('The products of a widget did not load', { key: this.key }, cause);
    }
    const count = products.length;
    if (this.isDestroyed || count === 0) return;
    this.updateLabel(translate('widgets.product', { count }));
    this.announce();
    this.setVisible(this.definition.visible);
  }
}

export class ShopWidget extends ToShopWidget {
  override async preload(): Promise<void> {
    await super.preload();
    void this.count();
  }

  private async count(): Promise<void> {
    const { merchantId } = this.context.cardMaster;
    if (!merchantId) return;
    try {
      this.badge = badgeOf(0, (await searchProducts(ALL, merchantId)).length);
      if (!this.isDestroyed) this.announce();
    } catch (cause) {
      log.warn('The products of a shop were not counted', { merchantId }, cause);
    }
  }
}
