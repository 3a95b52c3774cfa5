/**
 * Stands in for the three map services that the app geocodes with, and misbehaves like them: a key
 * can be unknown or used up, and the backend's faults hit them by names like "google.geocodeAPI".
 */
import { gaode } from './gaode';
import { google } from './google';
import { here } from './here';

export interface MapService {
  /** The query field that the key comes in. */
  keyName: string;
  refuse(reason: 'key' | 'quota'): unknown;
  /** By the names under which the app's settings hold their addresses. */
  endpoints: Readonly<Record<string, (query: URLSearchParams) => unknown>>;
}

const MAP_KEY = 'local';
export const SPENT_MAP_KEY = 'spent';

const SERVICES: Readonly<Record<string, MapService>> = { google, here, gaode };

/** What the app's settings say of the services: the member "providers" of the section "location". */
export function mapSettings(origin: string, appKey = MAP_KEY): Record<string, Record<string, string>> {
  const settings = Object.entries(SERVICES).map(([service, { endpoints }]) => {
    const addresses = Object.keys(endpoints).map((name) => [name, `${origin}/maps/${service}/${name}`]);
    return [service, { appKey, ...Object.fromEntries(addresses) }];
  });
  return Object.fromEntries(settings);
}

interface MapCall {
  name: string;
  /** The query; a name that comes twice holds a list. */
  fields: Record<string, string | string[]>;
  answer: () => unknown;
}

function fieldsOf(query: URLSearchParams): MapCall['fields'] {
  const fields = [...query].map(([name, value]) => {
    const all = query.getAll(name);
    return [name, all.length > 1 ? all : value];
  });
  return Object.fromEntries(fields);
}

/** The call that an address means, if it is one of a map service. */
export function findMapCall({ pathname, searchParams }: URL): MapCall | null {
  const [, folder, name = '', endpoint = ''] = pathname.split('/');
  const service = folder === 'maps' ? SERVICES[name] : undefined;
  const work = service?.endpoints[endpoint];
  if (!service || !work) return null;
  const key = searchParams.get(service.keyName) ?? searchParams.get('apikey');
  return {
    name: `${name}.${endpoint}`,
    fields: fieldsOf(searchParams),
    answer: () => {
      if (key === SPENT_MAP_KEY) return service.refuse('quota');
      return key === MAP_KEY ? work(searchParams) : service.refuse('key');
    },
  };
}
