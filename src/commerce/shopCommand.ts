/** "shop": what a brand sells, as data for whoever asks; it opens no screen. */
import { BaseActionCommand } from '@/actions/command/baseCommand';
import { CommandError } from '@/actions/command/commandError';
import { type CommandData, flagIn, recordIn, textIn } from '@/actions/command/data';
import { done } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { type CommandHandler, verb } from '@/actions/command/verb';
import { detachCardMaster } from '@/actions/detach';
import type { CommandResult } from '@/actions/types';
import { ActionObject, ShopAction } from '@/actions/vocabulary';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { getText, type PlainObject } from '@/core/util/objects';
import { toPlainObject } from '@/data/records/base/stringified';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import {
  getProduct,
  getProductsByCategory,
  getStock,
  getVariant,
  getVariantPrice,
  lookupByVariant,
  type Product,
  searchProducts,
  type VariantState,
} from './service/products';

interface Services extends CommandServices {
  cardMasterRepository: { findByMerchantId(merchantId: string): Promise<readonly CardMaster[]> };
}

const EVERYTHING = '*';

const FAILURES: Readonly<Record<string, string>> = {
  [ShopAction.BROWSE]: 'Browse failed',
  [ShopAction.SEARCH]: 'Search failed',
  [ShopAction.FILTER]: 'Filter failed',
  [ShopAction.CATEGORY]: 'Category failed',
  [ShopAction.PRODUCT]: 'Product failed',
  [ShopAction.VARIANT]: 'Variant failed',
  [ShopAction.INVENTORY]: 'Inventory check failed',
  [ShopAction.PRICING]: 'Pricing failed',
  [ShopAction.LIKEBRAND]: 'Like brand failed',
  [ShopAction.BRAND]: 'Brand view failed',
  [ShopAction.PRODUCTS]: 'Products view failed',
};

const firstText = (data: CommandData, ...names: readonly string[]): string =>
  names.map((name) => textIn(data, name)).find(Boolean) ?? '';

/** What is known of one variant, or of a product without variants. */
interface Found {
  readonly variant: PlainObject;
  readonly unitPrice: number;
  readonly inventory: number;
}

const ofProduct = (product: Product, id: string): Found => {
  const variant = getVariant(product, id) ?? product.variants?.[0] ?? {};
  const unitPrice = getVariantPrice(product, getText(variant, 'id') ?? '');
  return { variant, unitPrice, inventory: getStock(variant) };
};

const ofState = (state: VariantState): Found => {
  const { variantId: id, sku, unitPrice, remain } = state;
  return { variant: { id, sku, price: unitPrice, inventory: remain }, unitPrice, inventory: remain };
};

export class ShopActionCommand extends BaseActionCommand<Services> {
  readonly object = ActionObject.SHOP;
  protected override readonly verbTable = () => import('./shopVerbs');

  private readonly browse: CommandHandler = async (data, { context }) => {
    const category = firstText(data, 'category', 'categoryId');
    const products = category ? await getProductsByCategory(category) : [];
    const { merchantId } = context.cardMaster ?? {};
    return done({
      action: ShopAction.BROWSE,
      merchantId,
      category,
      products,
      filters: recordIn(data, 'filters') ?? {},
    });
  };

  private readonly search: CommandHandler = async (data, { context }) => {
    const merchantId = context.cardMaster?.merchantId ?? undefined;
    const query = textIn(data, 'query');
    const results = await searchProducts(query || EVERYTHING, merchantId);
    return done({ action: ShopAction.SEARCH, query, merchantId, results, total: results.length });
  };

  private readonly filter: CommandHandler = (data) =>
    done({ action: ShopAction.FILTER, filters: recordIn(data, 'filters') ?? {}, results: [] });

  private readonly listCategory: CommandHandler = async (data) => {
    const categoryId = firstText(data, 'categoryId', 'category');
    return done({ action: ShopAction.CATEGORY, categoryId, products: await getProductsByCategory(categoryId) });
  };

  private readonly showProduct: CommandHandler = async (data) => {
    const id = firstText(data, 'productId', 'variantId');
    const product = await getProduct(id);
    if (!product) throw new Error(`Product not found: ${id}`);
    return done({ action: ShopAction.PRODUCT, productId: product.id, product, variants: product.variants ?? [] });
  };

  private readonly showVariant: CommandHandler = async (data, run) => {
    const variantId = firstText(data, 'variantId');
    const found = await this.find(variantId, run.context.tenantCode);
    if (!found) throw new Error(`Variant not found: ${variantId}`);
    const { variant, unitPrice } = found;
    return done({ action: ShopAction.VARIANT, variantId, variant, pricing: { unitPrice } });
  };

  private readonly countStock: CommandHandler = async (data, run) => {
    const variantId = firstText(data, 'variantId', 'productId');
    const quantity = (await this.find(variantId, run.context.tenantCode))?.inventory ?? 0;
    return done({ action: ShopAction.INVENTORY, variantId, available: quantity > 0, quantity });
  };

  private readonly tellPrice: CommandHandler = async (data, run) => {
    const variantId = firstText(data, 'variantId', 'productId');
    const found = await this.find(variantId, run.context.tenantCode);
    if (!found) throw new Error(`Product not found: ${variantId}`);
    return done({ action: ShopAction.PRICING, variantId, pricing: { unitPrice: found.unitPrice } });
  };

  private readonly like: CommandHandler = (data) => {
    const brandId = textIn(data, 'brandId');
    const liked = flagIn(data, 'like') ?? true;
    this.publish(Events.BRAND_LIKED, { brandId, liked });
    return done({ action: ShopAction.LIKEBRAND, brandId, liked });
  };

  private readonly showBrand: CommandHandler = async (data, { admit }) => {
    const brandId = firstText(data, 'brandId');
    const [master] = await this.services.cardMasterRepository.findByMerchantId(brandId);
    if (!master) throw new Error(`Brand ${brandId} not found`);
    const isOwn = await admit('ownBrand', { masterId: master.id });
    const { id, name, brand: sign } = master;
    const brand = isOwn ? detachCardMaster(master) : { id, name, brand: toPlainObject(sign) };
    return done({ action: ShopAction.BRAND, brandId, brand });
  };

  private readonly listProducts: CommandHandler = async (data) => {
    const [brandId, merchantId, categoryId] = ['brandId', 'merchantId', 'categoryId'].map((name) => textIn(data, name));
    const category = firstText(data, 'categoryId');
    const merchant = firstText(data, 'merchantId', 'brandId');
    const ofMerchant = async () => (merchant ? searchProducts(EVERYTHING, merchant) : []);
    const products = category ? await getProductsByCategory(category) : await ofMerchant();
    return done({ action: ShopAction.PRODUCTS, brandId, merchantId, categoryId, products });
  };

  readonly handlers = {
    [ShopAction.BROWSE]: verb(this.browse),
    [ShopAction.SEARCH]: verb(this.search),
    [ShopAction.FILTER]: verb(this.filter),
    [ShopAction.CATEGORY]: verb(this.listCategory),
    [ShopAction.PRODUCT]: verb(this.showProduct),
    [ShopAction.VARIANT]: verb(this.showVariant),
    [ShopAction.INVENTORY]: verb(this.countStock),
    [ShopAction.PRICING]: verb(this.tellPrice),
    [ShopAction.LIKEBRAND]: verb(this.like),
    [ShopAction.BRAND]: verb(this.showBrand),
    [ShopAction.PRODUCTS]: verb(this.listProducts),
  };

  protected override refuse(action: string): CommandResult {
    return this.fail(action, new Error(`Unsupported shopping action: ${action}`));
  }

  protected override fail(action: string, cause: unknown): CommandResult {
    const what = FAILURES[action];
    const reason = `${what ? `${what}: ` : ''}${messageOr(cause)}`;
    throw new CommandError(ACTION.ACTION_EXECUTION_FAILED, `Shopping execution failed: ${reason}`, {
      originalError: cause,
    });
  }

  /** An id can name a product or one of its variants, which only the brand's stock knows. */
  private async find(id: string, tenant: string | undefined): Promise<Found | undefined> {
    const product = await getProduct(id);
    if (product) return ofProduct(product, id);
    const [state] = await lookupByVariant([id], tenant);
    return state && ofState(state);
  }
}
