/**
 * What card masters are ranked and searched by, copied from the database. There may be thousands of
 * them: reading one takes far longer than comparing it, so each is read once, between two frames,
 * and read again only when it has changed.
 */
import { useSyncExternalStore } from 'react';
import { logger } from '@/core/log/logger';
import { forEachInSlices } from '@/core/util/slices';
import { useRealm } from '@/data/hooks/live';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Database, Results, Stored } from '@/platform/database/types';

/** What a tile of the library draws. */
export interface CardMasterThumbnail {
  readonly id: string;
  readonly name: string;
  readonly brandShort?: string;
  readonly brandLong?: string;
  readonly thumbnailUrl?: string;
  readonly frontImageUrl?: string;
  readonly imageWidth?: number;
  readonly imageHeight?: number;
  readonly irregularShape?: boolean;
  readonly createdAt: Date;
}

export interface CatalogueEntry {
  readonly thumbnail: CardMasterThumbnail;
  readonly brandKey: string;
  readonly keywords: readonly string[];
  readonly categories: readonly string[];
  /** Where it is offered; everywhere without one. */
  readonly countries: readonly string[];
  readonly popularity: number | null;
  readonly isFeatured: boolean;
  /** Brands that say nothing of the library are found by a search only. */
  readonly isShown: boolean;
}

function projectToThumbnail({ id, name, brand, images, createdAt }: CardMaster): CardMasterThumbnail {
  const [image] = images;
  return {
    id,
    name: name ?? '',
    brandShort: brand?.short ?? undefined,
    brandLong: brand?.long ?? undefined,
    thumbnailUrl: image?.thumbnail ?? undefined,
    frontImageUrl: image?.front ?? undefined,
    imageWidth: image?.width ?? undefined,
    imageHeight: image?.height ?? undefined,
    irregularShape: image?.irregularShape ?? undefined,
    createdAt,
  };
}

const textsOf = (values: readonly (string | null)[] | undefined): string[] => (values ?? []).flatMap((it) => it || []);

export function toCatalogueEntry(master: CardMaster): CatalogueEntry {
  const { brand, tags, discover } = master;
  return {
    thumbnail: projectToThumbnail(master),
    brandKey: brand?.key ?? '',
    keywords: textsOf(tags?.keyword),
    categories: textsOf(tags?.category),
    countries: textsOf(discover?.regions.map(({ country }) => country)),
    popularity: discover?.popularityScore ?? null,
    isFeatured: discover?.featured === true,
    isShown: discover?.enabled === true,
  };
}

export const isOfferedIn = ({ countries }: CatalogueEntry, regions: readonly string[]): boolean =>
  countries.length === 0 || countries.some((country) => regions.includes(country));

/** Those that anybody may find, the most popular first. */
const OFFERED = 'visible == true && (discover == null || discover.enabled != false)';
/** A synchronisation writes many times in a row. */
const SETTLE_MS = 200;

const log = logger('Catalogue');

/** All of them at once would be a long way from one frame to the next. */
function* oneByOne<T>(results: Results<T>): Iterable<Stored<T>> {
  for (let place = 0; place < results.length; place += 1) {
    const record = results[place];
    if (record) yield record;
  }
}

class Catalogue {
  private entries: readonly CatalogueEntry[] | null = null;
  private isStale = true;
  private reading: AbortController | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly listeners = new Set<() => void>();
  /** A record that was not changed keeps its identity. */
  private readonly known = new WeakMap<object, CatalogueEntry>();

  constructor(private readonly database: Database) {
    database.addChangeListener((types) => {
      if (!types.has('CardMaster')) return;
      this.isStale = true;
      if (this.listeners.size > 0) this.readLater();
    });
  }

  readonly getSnapshot = (): readonly CatalogueEntry[] | null => this.entries;

  /** Card masters have changed since it was read, and it is about to follow. */
  get isBehind(): boolean {
    return this.isStale || this.reading !== null;
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    if (this.isStale && !this.reading) void this.read();
    return () => void this.listeners.delete(listener);
  };

  private readLater(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.read(), SETTLE_MS);
  }

  private async read(): Promise<void> {
    this.reading?.abort();
    const reading = new AbortController();
    this.reading = reading;
    this.isStale = false;
    try {
      const entries: CatalogueEntry[] = [];
      const add = (master: Stored<CardMaster>) => {
        if (master.isValid()) entries.push(this.entryOf(master));
      };
      if (!(await forEachInSlices(oneByOne(this.mastersByPopularity()), add, reading.signal))) return;
      this.entries = entries;
      this.reading = null;
      for (const listener of this.listeners) listener();
    } catch (cause) {
      // The database closes at a sign-out, whatever is being read.
      if (!this.database.isClosed) log.warn('catalogue.read_failed', {}, cause);
    } finally {
      if (this.reading === reading) this.reading = null;
    }
  }

  private mastersByPopularity() {
    return this.database.objects<CardMaster>('CardMaster').filtered(OFFERED).sorted('discover.popularityScore', true);
  }

  private entryOf(master: Stored<CardMaster>): CatalogueEntry {
    const entry = this.known.get(master) ?? toCatalogueEntry(master);
    this.known.set(master, entry);
    return entry;
  }
}

const catalogues = new WeakMap<Database, Catalogue>();

function catalogueOf(database: Database): Catalogue {
  const catalogue = catalogues.get(database) ?? new Catalogue(database);
  catalogues.set(database, catalogue);
  return catalogue;
}

/** All card masters that are offered somewhere, the most popular first; null until they are read. */
export function useCatalogue(): readonly CatalogueEntry[] | null {
  const { subscribe, getSnapshot } = catalogueOf(useRealm());
  return useSyncExternalStore(subscribe, getSnapshot, getSnapshot);
}

export const isCatalogueBehind = (database: Database): boolean => catalogueOf(database).isBehind;
