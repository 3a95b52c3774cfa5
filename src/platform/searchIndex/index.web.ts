import { linkControls } from '../links/index.web';
import { onReset } from '../standIns/resets';
import type { SearchIndex, SearchItem } from './types';

const domains = new Map<string, Map<string, SearchItem>>();

const keyOf = ({ uniqueIdentifier, id }: SearchItem): string => uniqueIdentifier ?? id;
const entriesOf = (items: readonly SearchItem[]) => items.map((item) => [keyOf(item), item] as const);

export const searchIndex: SearchIndex | null = {
  replaceDomain: async (domain, items) => void domains.set(domain, new Map(entriesOf(items))),
  upsertItems: async (items) => {
    for (const item of items) {
      const known = domains.get(item.domain) ?? new Map<string, SearchItem>();
      domains.set(item.domain, known.set(keyOf(item), item));
    }
  },
  clearDomains: async (names) => {
    for (const name of names) domains.delete(name);
  },
};

/** What the phone finds for a word, by what it shows and by what it only knows. */
function searchPhone(word: string): SearchItem[] {
  const wanted = word.toLowerCase();
  const isFound = ({ title, displayName = '', description, keywords }: SearchItem): boolean =>
    [title, displayName, description, ...keywords].some((text) => text.toLowerCase().includes(wanted));
  return [...domains.values()].flatMap((items) => [...items.values()]).filter(isFound);
}

export const searchControls = {
  searchPhone,
  /** The person chooses the first result. */
  openFoundByPhone(word: string): void {
    const [found] = searchPhone(word);
    if (!found) throw new Error(`The phone finds nothing for "${word}"`);
    linkControls.openLink(found.contentUrl);
  },
};

onReset(() => domains.clear());
