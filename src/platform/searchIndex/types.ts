/** The phone's own search, as far as it lets apps add to it. */
export interface SearchItem {
  readonly id: string;
  /** Two records of different kinds can have one id. */
  readonly uniqueIdentifier?: string;
  readonly domain: string;
  readonly title: string;
  readonly displayName?: string;
  readonly description: string;
  readonly keywords: readonly string[];
  readonly imageUrl?: string;
  /** The app gets it as a link when somebody chooses the result. */
  readonly contentUrl: string;
}

export interface SearchIndex {
  /** Afterwards the domain has these entries and no others. */
  replaceDomain(domain: string, items: readonly SearchItem[]): Promise<void>;
  /** Entries that are there already are renewed, all others stay. */
  upsertItems(items: readonly SearchItem[]): Promise<void>;
  clearDomains(domains: readonly string[]): Promise<void>;
}
