import { WORLD_ORIGIN } from '../http/origin';
import { type BrandKey, brandEntries } from './brands';
import type { Brand, WidgetPlan } from './brands/brand';
import { CATEGORY_NAMES } from './categories';
import { type WorldRow, worldId } from './ids';
import { currency, paidProgramme, signupSteps } from './paidProgrammes';

const CARD_SIZE = { width: 1012, height: 638 };
/** Ids that the app knows by heart. */
export const ORVIK_ID = '000000000000000000000000';
export const CUSTOM_CARD = '000000000000000000000001';

export const masterId = (brand: BrandKey): string => worldId('cardmaster', brand);
export const merchantId = (brand: BrandKey): string => worldId('merchant', brand);
export const placeListId = (brand: BrandKey): string => worldId('placelist', brand);

export const picture = (name: string): string => `${WORLD_ORIGIN}/images/${name}.webp`;

const image = (name: string, size = CARD_SIZE) => ({
  front: picture(`${name}-card`),
  thumbnail: picture(`${name}-thumb`),
  ...size,
  ...(size !== CARD_SIZE && { irregularShape: true, transparency: true }),
});
const logo = (name: string) => ({
  front: picture(`${name}-logo`),
  standard: picture(`${name}-logo`),
  thumbnail: picture(`${name}-logo`),
});
const materialIcon = (name: string) => ({ style: 'icon', props: { name, type: 'material' } });

export function widgets(brand: string, plans: readonly (string | WidgetPlan)[]) {
  return plans.map((entry, turn) => {
    const plan = typeof entry === 'string' ? { kind: entry } : entry;
    const key = plan.key ?? plan.kind;
    return { order: turn, enabled: true, visible: true, ...plan, key, id: worldId('widget', brand, key) };
  });
}

const translations = (categories: readonly string[]) => {
  const languages = Object.keys(CATEGORY_NAMES.dining ?? {});
  const names = (language: string) =>
    Object.fromEntries(categories.map((category) => [category, CATEGORY_NAMES[category]?.[language] ?? category]));
  return {
    default: 'en',
    t: Object.fromEntries(languages.map((language) => [language, { tags: { category: names(language) } }])),
  };
};

const benefits = (brand: Brand) => brand.benefits.map(([name, benefit]) => ({ benefit, icon: materialIcon(name) }));

const preview = (key: string, brand: Brand) => ({
  headline: brand.programme,
  description: brand.description,
  heroImages: [picture(`${brand.art ?? key}-hero`)],
  highlights: benefits(brand),
});

const registration = (key: string, brand: Brand) => ({
  formTemplate: {
    name: 'profile',
    ...(brand.terms && { params: { policyUrl: `${WORLD_ORIGIN}/terms/${key}.html` } }),
    ...(brand.fields && { fields: brand.fields }),
  },
  flows: { signup: { steps: signupSteps(brand) } },
});

/** What the brand gives for joining; its cards carry a copy until they are registered. */
export const welcomeOffer = (key: string, { welcome }: Brand) =>
  welcome && {
    welcomeOffer: {
      ...welcome,
      images: [{ url: picture(`${key}-hero`) }],
      globalize: { default: 'en', t: {} },
    },
  };

export function cardMaster(key: string, brand: Brand): WorldRow {
  const faces = brand.faces ?? [key];
  const row = {
    id: worldId('cardmaster', key),
    _model: 'cardmaster',
    name: brand.programme,
    description: brand.description,
    brand: {
      key,
      short: brand.name,
      long: brand.name,
      color: brand.color,
      style: { light: { primary: brand.color }, dark: { primary: brand.darkColor } },
      logos: [logo(brand.art ?? key)],
    },
    features: {
      managed: brand.managed ?? false,
      storedValue: brand.sells === 'giftcard',
      pay2Join: brand.sells === 'membership',
    },
    policies: { perUser: brand.perUser ?? 1, perOrder: brand.perOrder ?? 1 },
    discover: {
      enabled: true,
      regions: (brand.countries ?? []).map((country) => ({ country, name: '', kind: 'country' })),
      popularityScore: brand.popularity,
      featured: brand.featured ?? false,
      ...(!brand.plain && { preview: preview(key, brand) }),
    },
    images: faces.map((face) => image(face, brand.faceSize)),
    barcodeTypes: [brand.barcode],
    numberFormats: brand.numberFormat ? [brand.numberFormat] : [],
    tags: { category: brand.categories, keyword: brand.keywords, system: [], user: [] },
    widgets: widgets(key, brand.widgets),
    benefits: benefits(brand),
    userCount: brand.members,
    priority: brand.popularity,
    merchantId: worldId('merchant', key),
    state: 'active',
    visible: true,
    ...(!brand.isNew && { createdAt: '2025-03-01T00:00:00.000Z' }),
    placeListIds: brand.widgets.includes('place') ? [worldId('placelist', key)] : [],
    ...(brand.full && { full: true }),
    excludeCardMasterIds: (brand.excludes ?? []).map((other) => worldId('cardmaster', other)),
    options: {},
    globalize: translations(brand.categories),
    ...(brand.managed ? registration(key, brand) : { formTemplate: { name: 'cardNumber' } }),
    ...welcomeOffer(key, brand),
    ...(brand.widgets.includes('bag') && { payments: { currency } }),
    ...paidProgramme(key, brand),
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
    images: images.map((face) => image(face)),
    barcodeTypes: [],
    tags: { category: [], keyword: [], system: [], user: [] },
    widgets: widgets(name, kinds),
    state: 'active',
    visible: true,
    ...(id === CUSTOM_CARD
      ? { options: { customImage: true }, formTemplate: { name: 'ownCard' } }
      : { options: { noDelete: true, noHidden: true } }),
  };
  return { owner: null, row };
}

export const cardMasters = (): WorldRow[] => [
  ownMaster(ORVIK_ID, 'Orvik', ['orvik'], ['message']),
  ownMaster(CUSTOM_CARD, 'My card', ['custom-1', 'custom-2', 'custom-3', 'custom-4'], ['balance', 'place', 'share']),
  ...brandEntries().map(([key, brand]) => cardMaster(key, brand)),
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
      logos: [{ url: picture(`${brand.art ?? key}-logo`) }],
      urls: [{ type: 'website', url: `https://${key}.example` }],
    },
  }));
