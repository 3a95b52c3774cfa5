/** Lead into a brand's shop: to a choice of its products, or to all of them. */
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getText, type PlainObject } from '@/core/util/objects';
import { BaseWidget } from '@/widgets/baseWidget';
import { badgeOf } from '@/widgets/recordsWidget';
import { getProductsByCategory, searchProducts } from './products';

const log = logger('ShopWidgets');
const ALL = '*';

/** Nobody waits for the shop: the card shows at once, and the widget once there is something to buy. */
export class ProductWidget extends BaseWidget {
  private products: readonly PlainObject[] = [];

  override async initialize(): Promise<void> {
    await super.initialize();
    this.setVisible(false);
    void this.load();
  }

  protected open(): void {
    const { cardId, key: widgetKey, label: title, products } = this;
    const { category, query } = this.definition.param;
    const params = { cardId, widgetKey, category, query, products };
    this.navigate({ route: 'Commerce', screen: 'ProductList', title, params });
  }

  private async load(): Promise<void> {
    const category = getText(this.definition.param, 'category')?.trim();
    const query = getText(this.definition.param, 'query')?.trim();
    const { merchantId } = this.context.cardMaster;
    try {
      if (category) this.products = await getProductsByCategory(category);
      else if (query && merchantId) this.products = await searchProducts(query, merchantId);
    } catch (cause) {
      log.warn('The products of a widget did not load', { key: this.key }, cause);
    }
    const count = this.products.length;
    if (this.isDestroyed || count === 0) return;
    this.updateLabel(translate('widgets.product', { count }));
    this.announce();
    this.setVisible(this.definition.visible);
  }
}

export class ShopWidget extends BaseWidget {
  override async preload(): Promise<void> {
    await super.preload();
    void this.count();
  }

  override async qualify(): Promise<boolean> {
    return Boolean(this.context.cardMaster.merchantId) && super.qualify();
  }

  protected open(): void {
    const { cardId, key: widgetKey, label: title, context } = this;
    const params = { cardId, widgetKey, merchantId: context.cardMaster.merchantId, title };
    this.navigate({ route: 'Commerce', screen: 'ShopScreen', params });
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
