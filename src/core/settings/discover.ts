import type { Language } from '@/core/i18n/languages';

interface Category {
  readonly key: string;
  readonly title: string;
  /** Tags of card masters that belong here. */
  readonly tags: readonly string[];
  readonly globalize: { readonly default: Language; readonly t: Partial<Record<Language, { title: string }>> };
}

type Titles = Record<Exclude<Language, 'en' | 'zh-Hant-HK'>, string>;

/** Hong Kong reads the traditional titles. */
function category(key: string, title: string, tags: readonly string[], titles: Titles): Category {
  const entries = Object.entries(titles).map(([language, translated]) => [language, { title: translated }]);
  return { key, title, tags, globalize: { default: 'en', t: Object.fromEntries(entries) } };
}

/** The Library's categories; the server may send others in their place. */
export const DISCOVER_CATEGORIES: readonly Category[] = [
  category('dining', 'Food & drink', ['dining', 'food', 'restaurant', 'cafe', 'bakery', 'bar'], {
    'zh-Hans': '餐饮',
    'zh-Hant': '餐飲',
    ja: 'グルメ',
    ko: '음식',
    id: 'Makanan & minuman',
    ms: 'Makanan & minuman',
  }),
  category('groceries', 'Groceries', ['groceries', 'supermarket', 'convenience'], {
    'zh-Hans': '超市',
    'zh-Hant': '超市',
    ja: 'スーパー',
    ko: '식료품',
    id: 'Bahan makanan',
    ms: 'Barangan runcit',
  }),
  category('fashion', 'Fashion', ['fashion', 'clothing', 'shoes', 'accessories'], {
    'zh-Hans': '时尚',
    'zh-Hant': '時尚',
    ja: 'ファッション',
    ko: '패션',
    id: 'Mode',
    ms: 'Fesyen',
  }),
  category('beauty', 'Beauty & health', ['beauty', 'cosmetics', 'health', 'pharmacy', 'spa'], {
    'zh-Hans': '美容与健康',
    'zh-Hant': '美容與健康',
    ja: '美容・健康',
    ko: '뷰티 & 건강',
    id: 'Kecantikan & kesehatan',
    ms: 'Kecantikan & kesihatan',
  }),
  category('home', 'Home & electronics', ['home', 'furniture', 'electronics'], {
    'zh-Hans': '家居与电器',
    'zh-Hant': '家居與電器',
    ja: '家具・家電',
    ko: '홈 & 전자제품',
    id: 'Rumah & elektronik',
    ms: 'Rumah & elektronik',
  }),
  category('leisure', 'Leisure & sports', ['leisure', 'entertainment', 'cinema', 'sports', 'fitness', 'books'], {
    'zh-Hans': '休闲与运动',
    'zh-Hant': '休閒與運動',
    ja: 'レジャー・スポーツ',
    ko: '여가 & 스포츠',
    id: 'Hiburan & olahraga',
    ms: 'Riadah & sukan',
  }),
  category('travel', 'Travel & transport', ['travel', 'airline', 'hotel', 'transport', 'fuel'], {
    'zh-Hans': '旅行与交通',
    'zh-Hant': '旅行與交通',
    ja: '旅行・交通',
    ko: '여행 & 교통',
    id: 'Perjalanan & transportasi',
    ms: 'Perjalanan & pengangkutan',
  }),
];
