import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { getValue, type PlainObject } from '@/core/util/objects';
import { type EnrichmentConfig, RELATED_RECORDS, type RelatedRecord, type RelatedRecordName } from './enrichment';

/** The signed-in mode's repositories, which higher floors build. */
type Repositories = Partial<Record<`${RelatedRecordName}Repository`, { findById(id: string): Promise<object | null> }>>;

/** A burst of events is often about one card or offer. */
const CACHE_TTL_MS = 5000;
const MAX_REMOVED_AT_ONCE = 10;

const log = logger('AppEventService');

/** The values at these paths, each under the name it is given; nothing when there are none. */
export function pick(source: unknown, paths: Readonly<Record<string, string>> = {}): PlainObject | undefined {
  const found = Object.entries(paths).flatMap(([name, path]) => {
    const value = getValue(source, path);
    return value === undefined ? [] : [[name, value] as const];
  });
  return found.length > 0 ? Object.fromEntries(found) : undefined;
}

/** Looks up the records that an event is about, and copies what the table wants of them. */
export class RelatedRecords {
  private readonly cache = new Map<string, { value: object; expiry: number }>();

  async describe(config: EnrichmentConfig, payload: PlainObject): Promise<PlainObject> {
    const described: PlainObject = {};
    for (const name of RELATED_RECORDS) {
      const wanted = config[name];
      const fields = wanted && (await this.read(name, wanted, payload));
      if (fields) described[name] = fields;
    }
    return described;
  }

  clear(): void {
    this.cache.clear();
  }

  private async read(name: RelatedRecordName, { id: path, fields }: RelatedRecord, payload: PlainObject) {
    try {
      const id = getValue(payload, path);
      const record = typeof id === 'string' ? await this.find(name, id) : null;
      return record ? pick(record, Object.fromEntries(fields.map((field) => [field, field]))) : undefined;
    } catch (cause) {
      log.debug('Could not read a related record', { name }, cause);
      return undefined;
    }
  }

  private async find(name: RelatedRecordName, id: string): Promise<object | null> {
    const key = `${name}:${id}`;
    const cached = this.cache.get(key);
    if (cached && cached.expiry > Date.now()) return cached.value;
    const repositories: Repositories = getPartyServices();
    const record = (await repositories[`${name}Repository`]?.findById(id)) ?? null;
    if (record) this.cache.set(key, { value: record, expiry: Date.now() + CACHE_TTL_MS });
    this.removeExpired();
    return record;
  }

  private removeExpired(): void {
    const now = Date.now();
    const expired = [...this.cache].filter(([, { expiry }]) => expiry <= now);
    for (const [key] of expired.slice(0, MAX_REMOVED_AT_ONCE)) this.cache.delete(key);
  }
}
