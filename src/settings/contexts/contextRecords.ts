/** How context records are found and written. */
import { isObject, type PlainObject } from '@/core/util/objects';
import { type PersonContext, PersonContextModel } from '@/data/records/person/personInsights';
import type { Database, Stored } from '@/platform/database/types';
import { ContextDomainService } from './domainRules';
import { type BrandContextData, type CategoryContextData, ContextPriority, ContextType } from './vocabulary';

export type Context = Stored<PersonContext>;

export interface ContextChange {
  personId: string;
  contextId: string;
  contextType: string;
  action: 'context_created' | 'context_updated' | 'context_deleted';
}

export interface ContextQuery {
  contextType?: string;
  minPriority?: number;
  isActive?: boolean;
  includeExpired?: boolean;
  offset?: number;
  limit?: number;
}

export interface Affinities {
  category?: CategoryContextData | null;
  brand?: BrandContextData | null;
}

/** Lets the record show its data as an object. */
export function readable<Record extends Context | null>(context: Record): Record {
  if (context) PersonContextModel.setupStringifyObjectsWrappers(context);
  return context;
}

export function dataOf(context: Context | null | undefined): PlainObject {
  const data = context && readable(context).contextData;
  return isObject(data) ? data : {};
}

/** Newest first. */
export function findContexts(database: Database, personId: string, query: ContextQuery): Context[] {
  const { contextType, minPriority, isActive, includeExpired, offset = 0, limit } = query;
  let found = database.objects<PersonContext>('PersonContext').filtered('personId == $0', personId);
  if (contextType) found = found.filtered('contextType == $0', contextType);
  if (minPriority !== undefined) found = found.filtered('priority >= $0', minPriority);
  if (isActive !== undefined) found = found.filtered('isActive == $0', isActive);
  if (!includeExpired) found = found.filtered('expiresAt == null || expiresAt >= $0', new Date());
  return found
    .sorted('createdAt', true)
    .slice(offset, limit && offset + limit)
    .map(readable);
}

const AFFINITIES: readonly string[] = [ContextType.CATEGORY, ContextType.BRAND];

/** Nobody asks for them any more. Affinities count as long as they are active, whatever their time. */
export function spentContexts(database: Database, personId?: string): Context[] {
  const over = database.objects<PersonContext>('PersonContext').filtered('expiresAt < $0', new Date());
  return [...(personId ? over.filtered('personId == $0', personId) : over)].filter(
    ({ isActive, contextType }) => !isActive || !AFFINITIES.includes(contextType),
  );
}

/** By type, also those past their time: new cards keep them alive. */
export function activeAffinities(database: Database, personId: string): Map<string, Context> {
  const active = database
    .objects<PersonContext>('PersonContext')
    .filtered('personId == $0 && isActive == true && contextType IN $1', personId, AFFINITIES);
  return new Map(active.map((context) => [context.contextType, context]));
}

/** Inside a write. */
export function makeContext(database: Database, given: PlainObject): Context {
  const now = new Date();
  return PersonContextModel.create(database, {
    createdAt: now,
    modifiedAt: now,
    isActive: true,
    ...given,
    priority: given.priority ?? ContextPriority.MEDIUM,
    expiresAt: given.expiresAt ?? ContextDomainService.calculateDefaultExpiry(),
  });
}

export interface ContextChanges {
  contextData?: object | null;
  priority?: number;
  isActive?: boolean;
  expiresAt?: Date;
}

/** Inside a write. Of the data those members change that are given. */
export function changeContext(context: Context, { contextData, ...changes }: ContextChanges): void {
  const given = Object.entries(changes).filter(([, value]) => value !== undefined);
  const data = contextData && { contextData: { ...dataOf(context), ...contextData } };
  Object.assign(readable(context), Object.fromEntries(given), data, { modifiedAt: new Date() });
}

/** Writes all in one transaction. Answers the changes, which are to be announced once it has ended. */
export function writeAffinities(
  database: Database,
  personId: string,
  existing: ReadonlyMap<string, Context>,
  affinities: Affinities,
): ContextChange[] {
  const types = (['category', 'brand'] as const).filter((type) => affinities[type]);
  if (!types.length) return [];
  return database.write(() => {
    const now = new Date();
    return types.map((contextType): ContextChange => {
      const contextData = affinities[contextType];
      const known = existing.get(contextType);
      if (known) Object.assign(readable(known), { modifiedAt: now, contextData });
      const { id: contextId } =
        known ?? makeContext(database, { personId, contextType, contextData, createdAt: now, modifiedAt: now });
      return { personId, contextId, contextType, action: known ? 'context_updated' : 'context_created' };
    });
  });
}
