import { WORLD_ORIGIN } from '../http/origin';
import { type Brand, type BrandKey, brandEntries, CATEGORY_NAMES } from './brands';
import { type WorldRow, worldId } from './ids';

const CARD_SIZE = { width: 1012, height: 638 };
/** Ids that the app knows by heart. */
export const ORVIK_ID = '000000000000000000000000';
export const CUSTOM_CARD = '000000000000000000000001';

export const masterId = (brand: BrandKey): string => worldId('cardmaster', brand);
export const merchantId = (brand: BrandKey): string => worldId('merchant', brand);
export const placeListId = (brand: BrandKey): string => worldId('placelist', brand);

export const picture = (name: string): string => `${WORLD_ORIGIN}/images/${name}.webp`;

const image = (name: string) => ({ front: picture(`${name}-card`), thumbnail: picture(`${name}-thumb`), ...CARD_SIZE });
const logo = (name: string) => ({
  front: picture(`${name}-logo`),
  standard: picture(`${name}-logo`),
  thumbnail: picture(`${name}-logo`),
});

const widgets = (brand: string, kinds: readonly string[]) =>
  kinds.map((kind, order) => ({
    id: worldId('widget', brand, kind),
    kind,
    key: kind,
    order,
    enabled: true,
    visible: true,
  }));

const translations = (categories: readonly string[]) => {
  const languages = Object.keys(CATEGORY_NAMES.dining ?? {});
  const names = (language: string) =>
    Object.fromEntries(categories.map((category) => [category, CATEGORY_NAMES[category]?.[language] ?? category]));
  return {
    default: 'en',
    t: Object.fromEntries(languages.map((language) => [language, { tags: { category: names(language) } }])),
  };
};

function giftCard(key: BrandKey, values: readonly number[]) {
  const currency = { code: 'SGD', symbol: 'S$', precision: 2 };
  return {
    storedValue: {
      kind: 'currency',
      name: 'Balance',
      enabled: true,
      currency,
      style: { color: '#FFFFFF', format: '{symbol}{value}' },
    },
    payments: { currency },
    commerce: {
      pricings: values.map((value) => ({
        title: `S$${value}`,
        sku: `${key}-${value}`,
        productId: worldId('product', key),
        variantId: worldId('variant', key, String(value)),
        price: { value, currency: 'SGD' },
      })),
    },
  };
}

function cardMaster([key, brand]: [BrandKey, Brand]): WorldRow {
  const steps = brand.giftValues ? ['payment', 'done'] : ['register', 'done'];
  const row = {
    id: masterId(key),
    _model: 'cardmaster',
    name: brand.programme,
    description: brand.description,
    brand: {
      key,
      short: brand.name,
      long: brand.name,
      color: brand.color,
      style: { light: { primary: brand.color }, dark: { primary: brand.darkColor } },
      logos: [logo(key)],
    },
    features: { managed: brand.managed ?? false, storedValue: Boolean(brand.giftValues), pay2Join: false },
    policies: { perUser: brand.giftValues ? 0 : 1, perOrder: 1 },
    discover: {
      enabled: true,
      regions: (brand.countries ?? []).map((country) => ({ country, name: '', kind: 'country' })),
      popularityScore: brand.popularity,
      featured: brand.featured ?? false,
      preview: {
        headline: brand.programme,
        description: brand.description,
        heroImages: [picture(`${key}-hero`)],
        highlights: brand.benefits.map(([name, benefit]) => ({
          benefit,
          icon: { style: 'icon', props: { name, type: 'material' } },
        })),
      },
    },
    images: [image(key)],
    barcodeTypes: [brand.barcode],
    numberFormats: brand.numberFormat ? [brand.numberFormat] : [],
    tags: { category: brand.categories, keyword: brand.keywords, system: [], user: [] },
    widgets: widgets(key, brand.widgets),
    benefits: brand.benefits.map(([name, benefit]) => ({
      benefit,
      icon: { style: 'icon', props: { name, type: 'material' } },
    })),
    userCount: brand.members,
    priority: brand.popularity,
    merchantId: merchantId(key),
    state: 'active',
    visible: true,
    placeListIds: brand.widgets.includes('place') ? [placeListId(key)] : [],
    options: {},
    globalize: translations(brand.categories),
    formTemplate: { name: brand.managed ? 'profile' : 'cardNumber' },
    ...(brand.managed ? { flows: { signup: { steps } } } : {}),
    ...(brand.giftValues ? giftCard(key, brand.giftValues) : {}),
  };
  return { owner: null, row };
}

function ownMaster(id: string, name: string, images: readonly string[], kinds: readonly string[]): WorldRow {
  const row = {
    id,
    _model: 'cardmaster',
    name,
    brand: { key: 'orvik', short: name, long: name, color: '#1F3347', logos: [logo('orvik')] },
    features: { managed: false },
    policies: { perUser: 0, perOrder: 1 },
    discover: { enabled: false, regions: [] },
    images: images.map(image),
    barcodeTypes: [],
    tags: { category: [], keyword: [], system: [], user: [] },
    widgets: widgets(name, kinds),
    state: 'active',
    visible: true,
    options: id === CUSTOM_CARD ? { customImage: true } : { noDelete: true, noHidden: true },
  };
  return { owner: null, row };
}

export const cardMasters = (): WorldRow[] => [
  ownMaster(ORVIK_ID, 'Orvik', ['orvik'], ['message']),
  ownMaster(CUSTOM_CARD, 'My card', ['custom-1', 'custom-2', 'custom-3', 'custom-4'], ['place', 'share']),
  ...brandEntries().map(cardMaster),
];

export const merchants = (): WorldRow[] =>
  brandEntries().map(([key, brand]) => ({
    owner: null,
    row: {
      id: merchantId(key),
      _model: 'merchant',
      name: brand.name,
      isMain: true,
      visible: true,
      categories: brand.categories,
      cardMasterIds: [masterId(key)],
      tags: { category: brand.categories, keyword: brand.keywords, system: [], user: [] },
      brand: { key, short: brand.name, long: brand.name },
      logos: [{ url: picture(`${key}-logo`) }],
      urls: [{ type: 'website', url: `https://${key}.example` }],
    },
  }));
