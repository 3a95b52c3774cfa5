import { isObject, type PlainObject } from '@/core/util/objects';
import { type BrandKey, brandEntries } from './brands';
import type { Brand, WidgetPlan } from './brands/brand';
import { type WorldRow, worldId } from './ids';
import { cardImage, logo, picture } from './pictures';
import { discovery } from './programmes/discovery';
import { paidProgramme } from './programmes/paid';
import { payments } from './programmes/payments';
import { placeRules } from './programmes/places';
import { presence } from './programmes/presence';
import type { ProgrammePart } from './programmes/programme';
import { registration } from './programmes/registration';
import { sharing } from './programmes/sharing';
import { shop } from './programmes/shop';
import { topUps } from './programmes/topUps';

/** Ids that the app knows by heart. */
export const ORVIK_ID = '000000000000000000000000';
export const CUSTOM_CARD = '000000000000000000000001';

export const masterId = (brand: BrandKey): string => worldId('cardmaster', brand);
export const merchantId = (brand: BrandKey): string => worldId('merchant', brand);
export const placeListId = (brand: BrandKey): string => worldId('placelist', brand);

/** Widgets that lead to messages say so. */
const MAILBOXES: Readonly<Record<string, object>> = {
  message: { model: 'message' },
  receipt: { model: 'message', kinds: ['receipt'] },
};

function widgets(brand: string, plans: readonly (string | WidgetPlan)[]) {
  return plans.map((entry, turn) => {
    const plan = typeof entry === 'string' ? { kind: entry } : entry;
    const key = plan.key ?? plan.kind;
    const param = { ...MAILBOXES[plan.kind], ...plan.param };
    return { order: turn, enabled: true, visible: true, ...plan, param, key, id: worldId('widget', brand, key) };
  });
}

/** What each area knows about a programme. A new area adds its line here, and says all else in its own file. */
const PARTS: readonly ProgrammePart[] = [
  discovery,
  registration,
  paidProgramme,
  shop,
  placeRules,
  presence,
  payments,
  sharing,
  topUps,
];

/** Without the parts of the areas. */
const basis: ProgrammePart = (key, brand) => ({
  name: brand.programme,
  brand: {
    key,
    short: brand.name,
    long: brand.name,
    color: brand.color,
    style: { light: { primary: brand.color }, dark: { primary: brand.darkColor } },
    logos: [logo(brand.art ?? key)],
  },
  images: (brand.faces ?? [key]).map((face) => cardImage(face, brand.faceSize)),
  barcodeTypes: [brand.barcode],
  numberFormats: brand.numberFormat ? [brand.numberFormat] : [],
  widgets: brand.widgets,
  merchantId: worldId('merchant', key),
  placeListIds: brand.widgets.includes('place') ? [worldId('placelist', key)] : [],
  state: 'active',
  visible: true,
  options: {},
});

function join(below: PlainObject, above: PlainObject): PlainObject {
  const joined: PlainObject = { ...below };
  for (const [name, value] of Object.entries(above)) {
    const before = below[name];
    if (Array.isArray(before) && Array.isArray(value)) joined[name] = [...before, ...value];
    else joined[name] = isObject(before) && isObject(value) ? join(before, value) : value;
  }
  return joined;
}

export function cardMaster(key: string, brand: Brand): WorldRow {
  const parts = [basis, ...PARTS].map((part) => part(key, brand));
  const row = {
    ...parts.reduce<PlainObject>(join, {}),
    id: worldId('cardmaster', key),
    _model: 'cardmaster',
    widgets: widgets(
      key,
      parts.flatMap((part) => part.widgets ?? []),
    ),
  };
  return { owner: null, row };
}

function ownMaster(id: string, name: string, images: readonly string[], kinds: readonly string[]): WorldRow {
  const row = {
    id,
    _model: 'cardmaster',
    name,
    brand: { key: 'orvik', short: name, long: name, color: '#FFB300', logos: [logo('orvik')] },
    features: { managed: false },
    policies: { perUser: 0, perOrder: 1 },
    discover: { enabled: false, regions: [] },
    images: images.map((face) => cardImage(face)),
    barcodeTypes: [],
    tags: { category: [], keyword: [], system: [], user: [] },
    widgets: widgets(name, kinds),
    state: 'active',
    visible: true,
    ...(id === CUSTOM_CARD
      ? { options: { customImage: true }, formTemplate: { name: 'ownCard' } }
      : { options: { noDelete: true, noHidden: true, noCustomPlace: true } }),
  };
  return { owner: null, row };
}

export const cardMasters = (): WorldRow[] => [
  ownMaster(ORVIK_ID, 'Orvik', ['orvik'], ['offer', 'message', 'account']),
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
