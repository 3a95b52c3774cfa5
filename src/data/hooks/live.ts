/**
 * Live queries for components: what a hook hands out follows the database, and the component is
 * drawn again only for changes of the fields that it watches.
 *
 * Records and results are live objects that never change their identity by themselves, so each
 * change hands out a new view over them: memoised children and `useMemo` see that there is news.
 */
import { createContext, createElement, type ReactNode, useContext, useSyncExternalStore } from 'react';
import { useBuilt } from '@/core/util/useBuilt';
import { recordTime } from '@/data/database/recordTime';
import { getSchema } from '@/data/database/schemas';
import type { Database, Results, Stored } from '@/platform/database/types';

const DatabaseContext = createContext<Database | null>(null);

export function RealmProvider({ database, children }: { database: Database; children?: ReactNode }) {
  return createElement(DatabaseContext.Provider, { value: database }, children);
}

export function useRealm(): Database {
  const database = useContext(DatabaseContext);
  if (!database) throw new Error('useRealm needs a RealmProvider above it');
  return database;
}

interface Source<T> {
  subscribe(onChange: () => void): () => void;
  getSnapshot(): T;
}

/** How many commits touched each type so far, by database. */
const commitCounts = new WeakMap<Database, Map<string, number>>();

function commitsOf(database: Database): ReadonlyMap<string, number> {
  const known = commitCounts.get(database);
  if (known) return known;
  const commits = new Map<string, number>();
  database.addChangeListener((types) => {
    for (const type of types) commits.set(type, (commits.get(type) ?? 0) + 1);
  });
  commitCounts.set(database, commits);
  return commits;
}

/**
 * `read` gives a new view; `watch` reports each change and returns the function that ends it.
 *
 * A change between drawing and subscribing would be missed, so the view is read anew then. Only for
 * a commit of its own type: something is written during every start, and each new view has all that
 * was made of the old one made again.
 */
function liveSource<T>(
  database: Database,
  type: string,
  read: () => T,
  watch: (onChange: () => void) => () => void,
): Source<T> {
  const commits = commitsOf(database);
  let view = read();
  let seen = commits.get(type);
  return {
    getSnapshot: () => view,
    subscribe(onChange) {
      if (commits.get(type) !== seen) view = read();
      const unwatch = watch(() => {
        view = read();
        onChange();
      });
      return () => {
        seen = commits.get(type);
        unwatch();
      };
    },
  };
}

const useSource = <T>({ subscribe, getSnapshot }: Source<T>): T =>
  useSyncExternalStore(subscribe, getSnapshot, getSnapshot);

const UNWATCHED: Readonly<Record<string, readonly string[]>> = {
  Card: ['_delta', '_upload', '_model', 'lastSyncedAt', '_lastUsed', '_initials'],
  CardMaster: ['_model'],
  Offer: ['_model', 'lastSyncedAt'],
  Reward: ['_model', 'lastSyncedAt'],
  Message: ['_model', '_unsent'],
  WidgetData: ['_model', 'lastSyncedAt'],
};

/** Fields whose changes a screen sees, for types that synchronisation touches all the time; undefined for all fields. */
const defaultKeyPaths = new Map(
  Object.entries(UNWATCHED).map(([type, unwatched]) => {
    const fields = Object.keys(getSchema(type)?.properties ?? {});
    return [type, fields.filter((field) => !unwatched.includes(field))] as const;
  }),
);

/** Whole documents are stored as text, under their name with an underscore. */
const storedNames = (fields: readonly string[]): string[] => fields.flatMap((name) => [name, `_${name}`]);

export type Query<T> = (all: Results<T>) => Results<T>;

/**
 * The live results of `query` over all records of the type. It is built again when a dependency
 * changes, not when `query` does, so that callers may write it in place.
 */
export function useRealmQuery<T>(
  type: string,
  query: Query<T>,
  dependencies: readonly unknown[] = [],
  keyPaths: readonly string[] | undefined = defaultKeyPaths.get(type),
): Results<T> {
  const database = useRealm();
  const source = useBuilt([database, type, keyPaths?.join(), ...dependencies], () => {
    const results = query(database.objects<T>(type));
    return liveSource(
      database,
      type,
      // With an identity of its own.
      () => new Proxy(results, {}),
      (onChange) => {
        results.addListener(onChange, keyPaths && storedNames(keyPaths));
        return () => results.removeListener(onChange);
      },
    );
  });
  return useSource(source);
}

/** One live record, or null without a key, without such a record and once it is deleted. */
export function useRealmObject<T>(type: string, primaryKey?: string | null): Stored<T> | null {
  const database = useRealm();
  const source = useBuilt([database, type, primaryKey], () =>
    liveSource(
      database,
      type,
      () => ({ record: primaryKey ? database.objectForPrimaryKey<T>(type, primaryKey) : null }),
      (onChange) => (primaryKey ? database.watchRecord(type, primaryKey, onChange) : () => undefined),
    ),
  );
  const { record } = useSource(source);
  return record?.isValid() ? record : null;
}

/** Counted once for the given inputs; does not follow the records. */
export function useRealmCount(type: string, query?: string, ...args: unknown[]): number {
  const database = useRealm();
  return useBuilt([database, type, query, ...args.flat()], () => {
    const all = database.objects(type);
    return query ? all.filtered(query, ...args).length : all.length;
  });
}

/** Records whose field is one of the values; nothing for no values. */
export function whereIn<T>(field: string, values: readonly string[]): Query<T> {
  return (all) => (values.length > 0 ? all.filtered(`${field} IN $0`, values) : all.filtered('FALSEPREDICATE'));
}

/** Moves on when a record begins or ends. What a query asks for the time is this, and one of its dependencies. */
export function useRecordTime(): Date {
  const { follow, now } = recordTime(useRealm());
  return useSyncExternalStore(follow, now, now);
}
