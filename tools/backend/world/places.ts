/** Stores in three cities: the quarters are where they really are, the stores are invented. */
import type { PlainObject } from '@/core/util/objects';
import { type BrandKey, brandEntries } from './brands';
import type { Brand } from './brands/brand';
import { masterId, placeListId } from './cardMasters';
import { type WorldRow, worldId } from './ids';
import { MACHINES } from './machines';
import { picture } from './pictures';

interface City {
  name: string;
  country: string;
  timeZone: string;
  currency: string;
  language: string;
  quarters: readonly (readonly [name: string, lat: number, lng: number, postCode: string])[];
}

export const CITIES: readonly City[] = [
  {
    name: 'Singapore',
    country: 'SG',
    timeZone: 'Asia/Singapore',
    currency: 'SGD',
    language: 'en',
    quarters: [
      ['Tiong Bahru', 1.2853, 103.8321, '160055'],
      ['Joo Chiat', 1.3116, 103.9012, '427000'],
      ['Tanjong Pagar', 1.2764, 103.8458, '088539'],
      ['Bugis', 1.3009, 103.8559, '188021'],
      ['Holland Village', 1.311, 103.7961, '275748'],
      ['Orchard', 1.3048, 103.8318, '238823'],
    ],
  },
  {
    name: 'Hong Kong',
    country: 'HK',
    timeZone: 'Asia/Hong_Kong',
    currency: 'HKD',
    language: 'zh-Hant-HK',
    quarters: [
      ['Sheung Wan', 22.2866, 114.1502, ''],
      ['Wan Chai', 22.2773, 114.1728, ''],
      ['Mong Kok', 22.3193, 114.1694, ''],
      ['Sham Shui Po', 22.3307, 114.1622, ''],
    ],
  },
  {
    name: 'Tokyo',
    country: 'JP',
    timeZone: 'Asia/Tokyo',
    currency: 'JPY',
    language: 'ja',
    quarters: [
      ['Shimokitazawa', 35.6614, 139.6681, '155-0031'],
      ['Kichijoji', 35.703, 139.5796, '180-0003'],
      ['Nakameguro', 35.6442, 139.6991, '153-0061'],
      ['Asakusa', 35.7119, 139.7966, '111-0032'],
      ['Kagurazaka', 35.702, 139.7407, '162-0825'],
    ],
  },
];

const every = (days: readonly number[], open: string, close: string) =>
  days.map((day) => ({ open: { day, time: open }, close: { day, time: close } }));

/** Cafés rise early, gyms never close, the rest keeps shop hours. */
function openingHours({ categories }: Brand) {
  const week = [0, 1, 2, 3, 4, 5, 6];
  if (categories.includes('fitness')) return { periods: every(week, '0000', '2400'), specific: [] };
  if (categories.includes('cafe') || categories.includes('bakery'))
    return { periods: every(week, '0730', '1900'), specific: [] };
  if (categories.includes('dining'))
    return { periods: [...every(week, '1130', '1500'), ...every(week, '1730', '2230')], specific: [] };
  return { periods: [...every([1, 2, 3, 4, 5, 6], '1000', '2100'), ...every([0], '1100', '1900')], specific: [] };
}

interface Spot {
  /** Tells the place from the brand's others. */
  quarter: string;
  name?: string;
  lat: number;
  lng: number;
  postCode?: string;
  street: string;
  level?: string;
  unit?: string;
}

function store(
  key: BrandKey,
  brand: Brand,
  city: City,
  { quarter, name = quarter, lat, lng, postCode = '', street, level, unit }: Spot,
): WorldRow {
  const geo = { type: 'Point', coordinates: [lng, lat] };
  const address = {
    id: worldId('address', key, quarter),
    type: 'store',
    street,
    level,
    unit,
    city: city.name,
    district: quarter,
    postCode,
    country: city.country,
  };
  const row = {
    id: worldId('place', key, quarter),
    _model: 'place',
    type: 'store',
    name: `${brand.name} ${name}`,
    brand: {
      short: brand.name,
      long: brand.name,
      color: brand.color,
      logo: { url: picture(`${brand.art ?? key}-logo`) },
    },
    geo,
    locale: {
      languages: [city.language],
      currency: city.currency,
      country: city.country,
      timeZone: city.timeZone,
    },
    addressList: [
      {
        ...address,
        formatted: [street, quarter, city.name, postCode].filter(Boolean).join(', '),
        short: `${street}, ${city.name}`,
        geo,
      },
    ],
    urls: [{ type: 'website', url: `https://${key}.example/${quarter.toLowerCase().replace(/\W+/g, '-')}` }],
    photoImages: [{ url: picture(`${brand.art ?? key}-hero`) }],
    tags: { category: brand.categories, keyword: [], system: [], user: [] },
    openingHours: openingHours(brand),
    pickup: { available: brand.widgets.includes('bag') },
    dinein: { available: brand.categories.includes('dining') },
    visible: true,
  };
  return { owner: null, row };
}

function stores(key: BrandKey, brand: Brand, brandIndex: number): WorldRow[] {
  const known = CITIES.filter((city) => !brand.countries || brand.countries.includes(city.country));
  return known.flatMap((city) =>
    city.quarters
      .filter((_, index) => (index + brandIndex) % 3 !== 0)
      .map(([quarter, lat, lng, postCode], index) =>
        store(key, brand, city, {
          quarter,
          lat: lat + ((brandIndex * 3 + index) % 5) * 0.0011 - 0.0022,
          // A few hundred metres apart, so that neighbours do not cover each other on the map.
          lng: lng + ((brandIndex % 4) - 1.5) * 0.0016,
          postCode,
          street: `${12 + brandIndex * 7 + index * 3} ${quarter} Walk`,
        }),
      ),
  );
}

/** What is seldom, and easily drawn or counted wrong. All of it belongs to one brand, in Singapore. */
const SELDOM: ReadonlyArray<Spot & { more: (today: number) => PlainObject; isListed?: boolean }> = [
  {
    quarter: 'Night Market',
    lat: 1.2861,
    lng: 103.8334,
    street: '3 Lantern Street',
    more: () => ({ openingHours: { periods: every([0, 1, 2, 3, 4, 5, 6], '1800', '0200'), specific: [] } }),
  },
  {
    quarter: 'Closed Today',
    name: 'Seng Poh',
    lat: 1.2847,
    lng: 103.8339,
    street: '20 Seng Poh Lane',
    more: (today) => {
      const [year, month, day] = new Date(today + SINGAPORE_AHEAD).toISOString().slice(0, 10).split('-').map(Number);
      return {
        openingHours: {
          periods: every([0, 1, 2, 3, 4, 5, 6], '0000', '2400'),
          specific: [{ date: { year, month, day }, periods: [] }],
        },
      };
    },
  },
  { quarter: 'Kiosk', lat: 1.2838, lng: 103.8302, street: '1 Kim Tian Walk', more: () => ({ openingHours: null }) },
  ...Object.entries(MACHINES).map(([machineId, { quarter, street, lat, lng }]) => ({
    quarter,
    street,
    lat,
    lng,
    more: () => ({
      type: 'vending',
      openingHours: { periods: every([0, 1, 2, 3, 4, 5, 6], '0000', '2400'), specific: [] },
      external: { vending: { machineId } },
      pickup: { available: true },
    }),
  })),
  {
    quarter: 'Upstairs',
    name: 'Plaza (Level 2)',
    lat: 1.2832,
    lng: 103.8345,
    street: '88 Plaza Road',
    level: '2',
    unit: '118',
    more: () => ({
      phoneList: [{ id: worldId('phone', 'upstairs'), type: 'work', fullNumber: '6565550188' }],
      // No two days are alike.
      openingHours: {
        periods: [0, 1, 2, 3, 4, 5, 6].flatMap((day) => [
          ...every([day], `0${9 - (day % 2)}00`, `1${1 + (day % 3)}30`),
          ...every([day], '1500', `2${day % 4}${day > 3 ? '30' : '00'}`),
        ]),
        specific: [],
      },
    }),
  },
  {
    quarter: 'Downstairs',
    name: 'Plaza (Basement 1)',
    lat: 1.2832,
    lng: 103.8345,
    street: '88 Plaza Road',
    more: () => ({}),
  },
  { quarter: 'Pop-up', lat: 1.2875, lng: 103.8352, street: '2 Festival Walk', isListed: false, more: () => ({}) },
  {
    quarter: 'Old Town',
    lat: 1.288,
    lng: 103.83,
    street: '9 Old Town Lane',
    more: (today) => ({ deletedAt: new Date(today).toISOString() }),
  },
];
const SINGAPORE_AHEAD = 8 * 3_600_000;
const SELDOM_BRAND = 'umaroku' satisfies BrandKey;
/** A brand that stands at each corner of Singapore. */
const EVERYWHERE = 'fennmark' satisfies BrandKey;

function seldomPlaces(key: BrandKey, brand: Brand, today: number): { row: WorldRow; isListed: boolean }[] {
  const [singapore] = CITIES;
  if (!singapore) return [];
  if (key === SELDOM_BRAND) {
    return SELDOM.map(({ more, isListed = true, ...spot }) => {
      const { owner, row } = store(key, brand, singapore, spot);
      return { row: { owner, row: { ...row, ...more(today) } }, isListed };
    });
  }
  if (key !== EVERYWHERE) return [];
  return Array.from({ length: 24 }, (_, index) => {
    const spot = {
      quarter: `Corner ${index + 1}`,
      lat: 1.27 + (index % 6) * 0.012,
      lng: 103.78 + Math.floor(index / 6) * 0.03,
      street: `${index + 1} Corner Road`,
    };
    return { row: store(key, brand, singapore, spot), isListed: true };
  });
}

export function places(today = Date.now()): WorldRow[] {
  return brandEntries().flatMap(([key, brand], index) => {
    if (!brand.widgets.includes('place')) return [];
    const usual = stores(key, brand, index);
    const seldom = seldomPlaces(key, brand, today);
    const rows = [...usual, ...seldom.map(({ row }) => row)];
    const listed = [...usual, ...seldom.filter(({ isListed }) => isListed).map(({ row }) => row)];
    const list = {
      id: placeListId(key),
      _model: 'placelist',
      name: brand.name,
      masterIds: [masterId(key)],
      ids: listed.map(({ row }) => row.id),
      regions: [...(brand.countries ?? CITIES.map((city) => city.country))],
    };
    return [...rows, { owner: null, row: list }];
  });
}
