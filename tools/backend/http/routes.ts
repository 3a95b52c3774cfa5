/** Finds the catalogue's call for a request's method and path. */
import { ENDPOINTS, type EndpointDescriptor, type EndpointGroup } from '@/core/settings/endpoints';

interface Route {
  name: string;
  method: string;
  path: RegExp;
}

const isDescriptor = (entry: EndpointDescriptor | EndpointGroup): entry is EndpointDescriptor =>
  typeof entry.uri === 'string';

function pathPattern(uri: string): RegExp {
  const path = uri.replace(/\?.*$/, '').replace(/^\//, '');
  return new RegExp(`^/${path.replace(/\{(\w+)\}/g, '(?<$1>[^/]+)')}$`);
}

function routesOf(group: EndpointGroup, prefix = ''): Route[] {
  return Object.entries(group).flatMap(([key, entry]) => {
    const name = prefix + key;
    if (!isDescriptor(entry)) return routesOf(entry, `${name}.`);
    return { name, method: entry.method, path: pathPattern(entry.uri) };
  });
}

/** A brand's own calls, which its pages make through the app; the app knows none of them. */
const brandCall = (method: string): Route => ({
  name: 'Brands.api',
  method,
  path: /^\/brands\/(?<brand>[\w-]+)\/(?<path>.+)$/,
});

const ROUTES = [...routesOf(ENDPOINTS), ...['GET', 'POST', 'PUT', 'PATCH', 'DELETE'].map(brandCall)];

export function findRoute(method: string, path: string): { name: string; params: Record<string, string> } | null {
  for (const route of ROUTES) {
    const match = route.method === method ? route.path.exec(path) : null;
    if (!match) continue;
    const params = Object.entries(match.groups ?? {}).map(([key, value]) => [key, decodeURIComponent(value)]);
    return { name: route.name, params: Object.fromEntries(params) };
  }
  return null;
}
