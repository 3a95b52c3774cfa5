/** The object database for a viewer: its types, and of one type the records that are looked for, by pages. */
import { useCallback, useMemo, useState } from 'react';
import { useDebounced } from '@/core/util/useDebounced';
import { getSchema } from '@/data/database/schemas';
import { useRealm, useRealmQuery } from '@/data/hooks/live';
import type { Database, Results } from '@/platform/database/types';
import { useLoaded } from '../parts/useLoaded';
import {
  type AnyRecord,
  countUnsent,
  type Filters,
  type Mark,
  NO_FILTERS,
  newestFirst,
  searchesRelated,
  searchRecords,
} from './search';

interface RealmViewerOptions {
  /** Only these types. */
  readonly schemaFilter?: readonly string[];
  readonly pageSize?: number;
  /** Between the last key and the search. */
  readonly debounceMs?: number;
  /** Texts that are searched besides the usual ones. */
  readonly searchableFields?: readonly string[];
}

export interface TypeEntry {
  readonly name: string;
  readonly properties: readonly string[];
  readonly embedded: boolean;
  /** 0 for what lives inside other records. */
  readonly count: number;
  readonly unsent: number;
}

/** Asked while no type is chosen, for nothing. */
const SMALLEST = 'SeedSourceHash';
const NONE: readonly string[] = [];

function readTypes(database: Database, schemaFilter?: readonly string[]): TypeEntry[] {
  const schemas = database.schema.filter(({ name }) => !schemaFilter || schemaFilter.includes(name));
  return schemas.map(({ name, embedded = false, properties }) => {
    const entry = { name, embedded, properties: Object.keys(properties), count: 0, unsent: 0 };
    if (embedded) return entry;
    const all = database.objects<AnyRecord>(name);
    return { ...entry, count: all.length, unsent: countUnsent(all, name) };
  });
}

export function useRealmViewer({
  schemaFilter,
  pageSize = 100,
  debounceMs = 300,
  searchableFields = NONE,
}: RealmViewerOptions = {}) {
  const database = useRealm();
  const load = useCallback(() => readTypes(database, schemaFilter), [database, schemaFilter]);
  const [schemas = [], refreshSchemas] = useLoaded(load);
  const [selectedSchema, setSelected] = useState<string | null>(null);
  const [queryFilter, setText] = useState('');
  const [filters, setFilters] = useState(NO_FILTERS);
  const [page, setPage] = useState(0);

  // What was typed for the type before is forgotten at once.
  const settled = useDebounced(queryFilter, debounceMs);
  const debouncedFilter = queryFilter ? settled : '';

  const type = selectedSchema ?? SMALLEST;
  // Also fields that screens don't follow, such as what is still to be sent.
  const fields = useMemo(() => Object.keys(getSchema(type)?.properties ?? {}), [type]);
  const ofChosen = (records: Results<AnyRecord>) => (selectedSchema ? records : records.filtered('FALSEPREDICATE'));
  const all = useRealmQuery<AnyRecord>(type, ofChosen, [selectedSchema], fields);
  const found = useRealmQuery<AnyRecord>(
    type,
    (records) =>
      newestFirst(searchRecords(database, ofChosen(records), type, debouncedFilter, filters, searchableFields), type),
    [selectedSchema, debouncedFilter, filters, searchableFields],
    fields,
  );

  const totalPages = Math.ceil(found.length / pageSize);
  const currentPage = Math.max(0, Math.min(page, totalPages - 1));
  const hasNextPage = currentPage + 1 < totalPages;
  const hasPrevPage = currentPage > 0;
  const isSearching = debouncedFilter.trim() !== '';

  const narrow = (next: Partial<Filters>): void => {
    setFilters({ ...filters, ...next });
    setPage(0);
  };
  const setMark = (mark: Mark) => (isOn: boolean) => {
    const others = filters.marks.filter((other) => other !== mark);
    narrow({ marks: isOn ? [...others, mark] : others });
  };

  return {
    schemas,
    refreshSchemas,
    stats: {
      totalObjects: schemas.reduce((sum, { count }) => sum + count, 0),
      schemaCount: schemas.filter(({ embedded }) => !embedded).length,
      embeddedCount: schemas.filter(({ embedded }) => embedded).length,
    },
    selectedSchema,
    selectSchema: (name: string | null): void => {
      setSelected(name);
      setText('');
      setFilters(NO_FILTERS);
      setPage(0);
    },

    all,
    objects: found.slice(currentPage * pageSize, (currentPage + 1) * pageSize),
    baseTotalCount: all.length,
    totalCount: found.length,

    queryFilter,
    setQueryFilter: (text: string): void => {
      setText(text);
      setPage(0);
    },
    debouncedFilter,
    isSearching,
    searchResultCount: isSearching ? found.length : 0,
    supportsRelationshipSearch: selectedSchema !== null && searchesRelated(selectedSchema),

    marks: filters.marks,
    setMark,
    stateFilter: filters.state,
    setStateFilter: (state: string | null): void => narrow({ state }),
    deletedFilter: filters.marks.includes('deleted'),
    setDeletedFilter: setMark('deleted'),
    hiddenFilter: filters.marks.includes('hidden'),
    setHiddenFilter: setMark('hidden'),
    visibleFilter: filters.marks.includes('visible'),
    setVisibleFilter: setMark('visible'),

    pageSize,
    currentPage,
    setCurrentPage: setPage,
    totalPages,
    hasNextPage,
    hasPrevPage,
    nextPage: (): void => setPage(hasNextPage ? currentPage + 1 : currentPage),
    prevPage: (): void => setPage(hasPrevPage ? currentPage - 1 : currentPage),
  };
}

export type RealmViewer = ReturnType<typeof useRealmViewer>;
