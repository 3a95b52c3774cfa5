/** What the brands with a shop sell, and by which rules. */
import type { PlainObject } from '@/core/util/objects';
import { WORLD_ORIGIN } from '../http/origin';
import { type WorldRow, worldId } from './ids';
import { picture } from './pictures';

/** Prices of what can be chosen, by group and value. */
type Choices = Readonly<Record<string, Readonly<Record<string, number>>>>;

interface Product {
  brand: 'morrowbean' | 'umaroku' | 'needlegroove' | 'ostrella';
  /** The title's words without it. */
  sku?: string;
  title: string;
  category: string;
  unitPrice: number;
  tags?: readonly string[];
  options?: Choices;
  /** Products that go with it for less. */
  bundles?: Choices;
  /** How many of each bundle one has to take, and may take. */
  limits?: Readonly<Record<string, { min?: number; max?: number }>>;
  /** How many there are; plenty without it. */
  inventory?: number;
}

const SIZE = { regular: 0, large: 1.2 };
const MILK = { cow: 0, oat: 0.8 };

/** The first ones are those of the brand's own page for orders. */
const PRODUCTS: readonly Product[] = [
  { brand: 'morrowbean', sku: 'espresso', title: 'Espresso', category: 'coffee', unitPrice: 3.6, tags: ['coffee'] },
  {
    brand: 'morrowbean',
    sku: 'flatwhite',
    title: 'Flat white',
    category: 'coffee',
    unitPrice: 5.4,
    tags: ['coffee'],
    options: { Size: SIZE, Milk: MILK },
  },
  { brand: 'morrowbean', sku: 'cortado', title: 'Cortado', category: 'coffee', unitPrice: 4.8, tags: ['coffee'] },
  {
    brand: 'morrowbean',
    sku: 'coldbrew',
    title: 'Cold brew',
    category: 'cold',
    unitPrice: 6.2,
    tags: ['coffee'],
    options: { Size: SIZE },
  },
  { brand: 'morrowbean', sku: 'cascara', title: 'Cascara fizz', category: 'cold', unitPrice: 6.8 },
  {
    brand: 'morrowbean',
    sku: 'morningbun',
    title: 'Morning bun',
    category: 'bakery',
    unitPrice: 4.2,
    tags: ['bakery'],
  },
  {
    brand: 'morrowbean',
    sku: 'ryecookie',
    title: 'Rye cookie',
    category: 'bakery',
    unitPrice: 3.4,
    tags: ['bakery'],
    inventory: 3,
  },
  { brand: 'morrowbean', sku: 'huila', title: 'Huila, 250 g', category: 'beans', unitPrice: 24, tags: ['beans'] },
  {
    brand: 'umaroku',
    sku: 'blackgarlic',
    title: 'Black garlic ramen',
    category: 'ramen',
    unitPrice: 17,
    tags: ['bowl'],
    options: { Noodles: { thin: 0, thick: 0 }, Extra: { egg: 2.5, 'more pork': 5 } },
    bundles: { Drink: { 'barley tea': 2, 'yuzu soda': 3.5 } },
  },
  {
    brand: 'umaroku',
    sku: 'lunchset',
    title: 'Lunch set',
    category: 'ramen',
    unitPrice: 16,
    tags: ['bowl'],
    bundles: {
      Bowl: { 'shoyu ramen': 0, 'black garlic ramen': 3 },
      Toppings: { 'soft egg': 2.5, 'more pork': 5, 'bamboo shoots': 1.5 },
      Side: { gyoza: 4, 'pickled cabbage': 3 },
      Drink: { 'barley tea': 0, 'yuzu soda': 1.5 },
      Sweet: { 'sesame ice': 3.5 },
    },
    limits: {
      Bowl: { min: 1, max: 1 },
      Toppings: { max: 2 },
      Side: { max: 1 },
      Drink: { min: 1, max: 1 },
      Sweet: { max: 1 },
    },
  },
  { brand: 'umaroku', sku: 'shoyu', title: 'Shoyu ramen', category: 'ramen', unitPrice: 14, tags: ['bowl'] },
  { brand: 'ostrella', sku: 'jam', title: 'Quince jam, 200 g', category: 'pantry', unitPrice: 9.5 },
  { brand: 'needlegroove', title: 'Low Tide, second pressing', category: 'vinyl', unitPrice: 34, inventory: 5 },
  { brand: 'needlegroove', title: 'Songs for a Slow Lift', category: 'vinyl', unitPrice: 28.5, inventory: 5 },
  { brand: 'needlegroove', title: 'The Lighthouse Sessions', category: 'vinyl', unitPrice: 41, inventory: 1 },
  { brand: 'needlegroove', title: 'Record brush', category: 'care', unitPrice: 12, inventory: 5 },
  { brand: 'needlegroove', title: 'Tote for twenty albums', category: 'bags', unitPrice: 19.9, inventory: 5 },
];

const PLENTY = 500;

const groupsOf = (choices: Choices = {}, limits: Product['limits'] = {}) =>
  Object.entries(choices).map(([title, values]) => ({
    name: title,
    title,
    ...limits[title],
    values: Object.entries(values).map(([name, price]) => ({ name, title: name, price, quantity: 1, selected: false })),
  }));

export const products = (): WorldRow[] =>
  PRODUCTS.map(({ brand, options, bundles, limits, inventory = PLENTY, tags = [], ...product }) => {
    const sku = product.sku ?? product.title.toLowerCase().replaceAll(/\W+/g, '-');
    const row = {
      ...product,
      id: worldId('product', product.title),
      _model: 'product',
      merchantId: worldId('merchant', brand),
      sku,
      variantId: sku,
      currency: 'SGD',
      tags,
      options: groupsOf(options),
      bundles: groupsOf(bundles, limits),
      inventory,
    };
    return { owner: null, row };
  });

/** What a brand's own page offers. */
export const menuOf = (brand: Product['brand']) =>
  products().flatMap(({ row }) => (row.merchantId === worldId('merchant', brand) ? [row] : []));

const inSlots = { prescheduled: true, scheduleDayRange: 2, leadTime: 15, timeslot: 15 };
/** Corner shops keep parcels. */
const PARCEL_SHOP = {
  type: 'cstore',
  lookup: `${WORLD_ORIGIN}/parcel-shops`,
  brands: ['Sundry Fox'],
  images: [picture('sundryfox-logo')],
  countries: ['SG'],
  pricing: { zones: [{ price: 2 }] },
};
const taxForm = {
  name: 'receipt',
  schema: { type: 'object', properties: { taxId: { type: 'string', title: 'i18n:form.taxid' } }, required: ['taxId'] },
  view: { elements: [{ name: 'taxId', type: 'text' }] },
};

interface ShopRules {
  commerce?: PlainObject;
  bagPolicy: PlainObject;
  /** Ways to hand the goods over. */
  fulfillments: PlainObject;
}

export const SHOP_RULES: Readonly<Record<Product['brand'], ShopRules>> = {
  morrowbean: {
    commerce: { taxIncluded: true, taxes: [{ name: 'GST', rate: 0.09 }] },
    bagPolicy: {
      channel: 'orvik',
      limit: {
        quantity: { max: 20 },
        variants: { huila: { min: 1, max: 4 } },
        clusters: [{ variants: ['morningbun', 'ryecookie'], max: 12 }],
      },
      options: { itemsTTL: 1, itemConfig: true },
      receipt: { form: taxForm },
      offers: [
        {
          id: 'third-bun',
          masterId: worldId('offermaster', 'third bun'),
          name: 'The third bun is on us',
          discount: {
            id: worldId('discount', 'third bun'),
            name: 'The third bun is on us',
            kind: 'percentage',
            value: 1,
            use: 'combine',
            targetType: 'item',
            targetSelection: 'all',
            allocation: { method: 'each' },
            qualifiers: { prerequisite: { tags: 'bakery' }, entitled: { tags: 'bakery' } },
            entitled: { prerequisiteQuantity: 2, entitledQuantity: 1 },
          },
        },
      ],
      addon: {
        title: 'Add extras or a note',
        form: {
          name: 'addon',
          schema: {
            type: 'object',
            properties: {
              extras: { type: 'array', title: 'Extras' },
              words: { type: 'string', title: 'i18n:form.note' },
            },
          },
          view: {
            elements: [
              { name: 'extras', type: 'quantityList', inputConfigs: { quantityListConfig: { items: ['cup'] } } },
              { name: 'words', type: 'text' },
            ],
          },
        },
        items: [
          { variantId: 'cup', sku: 'cup', title: 'A cup that comes back', unitPrice: 1.5, targetSelection: 'one' },
        ],
      },
    },
    fulfillments: {
      pickup: [
        { type: 'store', ...inSlots, pricing: { zones: [{ price: 0 }] }, availability: { check: true } },
        PARCEL_SHOP,
      ],
      dinein: { fee: { type: 'percentage', value: 0.1, label: 'Service' }, methods: ['scan', 'nfc'] },
      deliver: {
        ...inSlots,
        leadTime: 45,
        countries: ['SG'],
        pricing: { zones: [{ price: 7 }, { price: 4.5, qualifier: { postCode: { $regex: '^(08|16|18)' } } }] },
      },
    },
  },
  // Paid at the counter.
  umaroku: {
    bagPolicy: { channel: 'orvik', payments: { enabled: false }, options: { itemsTTL: 1, itemConfig: true } },
    fulfillments: { dinein: { methods: ['scan'] }, pickup: [{ type: 'store', leadTime: 20 }] },
  },
  // Brought to the table with the bill.
  ostrella: { bagPolicy: { channel: 'orvik', payments: { enabled: false } }, fulfillments: {} },
  needlegroove: {
    commerce: { taxIncluded: false, taxes: [{ name: 'GST', rate: 0.09 }] },
    bagPolicy: { channel: 'orvik', checkout: { startTime: '2025-01-01T00:00:00.000Z' }, receipt: { form: taxForm } },
    fulfillments: {
      pickup: [{ type: 'store' }, PARCEL_SHOP],
      deliver: {
        scheduleDayRange: 14,
        countries: ['SG', 'HK'],
        pricing: {
          zones: [
            { price: 12, countryCode: 'HK' },
            { price: 5, countryCode: 'SG' },
          ],
        },
      },
    },
  },
};
