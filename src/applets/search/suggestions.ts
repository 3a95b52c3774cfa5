/** What a shop suggests while somebody types: products, ways to finish the words, and collections. */
import { getField, getText, getValue, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import { toDisplayString } from '@/core/util/text';

const USUAL_KINDS = ['product', 'query'];
const USUAL_LIMIT = 10;

export interface ProductSuggestion {
  readonly title: string;
  readonly url: string;
  readonly vendor?: string;
  /** As the shop writes it. */
  readonly price?: string;
  readonly available?: boolean;
  readonly imageUrl?: string;
}

interface TextSuggestion {
  readonly text: string;
  readonly url: string;
}

export interface Suggestions {
  readonly products: readonly ProductSuggestion[];
  readonly queries: readonly TextSuggestion[];
  readonly collections: readonly TextSuggestion[];
}

export interface SuggestionState extends Suggestions {
  /** Earlier suggestions stay while new ones come, and after a failure. */
  readonly status: 'idle' | 'loading-first' | 'refreshing' | 'ready' | 'empty' | 'error';
  /** Of the prices, where whoever asked the shop knows it. */
  readonly currency?: string;
}

export const NO_SUGGESTIONS: SuggestionState = { products: [], queries: [], collections: [], status: 'idle' };

export const hasSuggestions = ({ products, queries, collections }: Suggestions): boolean =>
  products.length + queries.length + collections.length > 0;

interface SuggestAddress {
  readonly url: string;
  /** Of the shop, for addresses that name none. */
  readonly origin: string;
}

const vendorOf = (config: PlainObject): string => (getText(config, 'suggest.vendorFilter') ?? '').trim();

/** Null for a shop that suggests nothing. */
export function getSuggestAddress(config: PlainObject | undefined, typed: string): SuggestAddress | null {
  const query = typed.trim();
  if (!config || !isObject(config.suggest) || !query) return null;
  const shop = (getText(config, 'url') ?? '').replace(/\/+$/, '');
  const endpoint = getText(config, 'suggest.url')?.trim() || `${shop}/suggest.json`;
  if (!URL.canParse(endpoint)) return null;
  const kinds = (getField(config, 'suggest.resources', 'list') ?? USUAL_KINDS).join(',');
  const limit = getField(config, 'suggest.limit', 'number') ?? USUAL_LIMIT;
  const wanted = encodeURIComponent([query, vendorOf(config)].filter(Boolean).join(' '));
  return {
    url: `${endpoint}?q=${wanted}&resources[type]=${kinds}&resources[limit]=${limit}`,
    origin: new URL(endpoint).origin,
  };
}

function toAbsolute(origin: string, path: string | undefined): string | undefined {
  if (!path) return undefined;
  if (/^https?:\/\//i.test(path)) return path;
  return `${origin}${path.startsWith('/') ? '' : '/'}${path}`;
}

const isSame = (one: string | undefined, other: string): boolean =>
  (one ?? '').trim().toLowerCase() === other.toLowerCase();

/** Fails for a text that is no JSON. */
export function readSuggestions(body: string, config: PlainObject, origin: string): Suggestions {
  const results = getField(JSON.parse(body), 'resources.results', 'object');
  const entriesOf = (kind: string, field: string) =>
    objectsIn(getValue(results, kind)).flatMap((entry) => {
      const [text, url] = [getText(entry, field), toAbsolute(origin, getText(entry, 'url'))];
      return text && url ? [{ entry, text, url }] : [];
    });
  const vendor = vendorOf(config);
  const textsOf = (kind: string, field: string) => entriesOf(kind, field).map(({ text, url }) => ({ text, url }));
  return {
    products: entriesOf('products', 'title')
      .filter(({ entry }) => !vendor || isSame(getText(entry, 'vendor'), vendor))
      .map(({ entry, text: title, url }) => ({
        title,
        url,
        vendor: getText(entry, 'vendor'),
        available: getField(entry, 'available', 'flag'),
        price: toDisplayString(getValue(entry, 'price') ?? '') || undefined,
        imageUrl: toAbsolute(origin, getText(entry, 'featured_image.url') || getText(entry, 'image')),
      })),
    queries: textsOf('queries', 'text'),
    collections: textsOf('collections', 'title'),
  };
}
