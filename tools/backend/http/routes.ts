/** Finds the catalogue's call for a request's method and path. */
import { ENDPOINTS } from '@/core/settings/endpoints';
import { callsIn, type ListedCall } from '@/remote/api/request/ownCalls';

interface Route {
  name: string;
  method: string;
  path: RegExp;
}

/** Capitals are all the same to it, as to most servers. */
const routeOf = ({ name, method, parts }: ListedCall): Route => {
  const path = parts.map((part) => part.replace(/^\{(\w+)\}$/, '(?<$1>[^/]+)')).join('/');
  return { name, method, path: new RegExp(`^/${path}$`, 'i') };
};

/** A brand's own calls, which its pages make through the app; the app knows none of them. */
const brandCall = (method: string): Route => ({
  name: 'Brands.api',
  method,
  path: /^\/brands\/(?<brand>[\w-]+)\/(?<path>.+)$/,
});

const ROUTES = [...callsIn(ENDPOINTS).map(routeOf), ...['GET', 'POST', 'PUT', 'PATCH', 'DELETE'].map(brandCall)];

const decode = (path: string): string => {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
};

/** As gateways do before they pass a call on: escapes are read first, then the dots, and several slashes are one. */
function readPath(path: string): string {
  const parts: string[] = [];
  for (const part of decode(path).split('/')) {
    if (part === '..') parts.pop();
    else if (part && part !== '.') parts.push(part);
  }
  return `/${parts.join('/')}`;
}

export function findRoute(method: string, path: string): { name: string; params: Record<string, string> } | null {
  const asked = readPath(path);
  for (const route of ROUTES) {
    const match = route.method === method ? route.path.exec(asked) : null;
    if (match) return { name: route.name, params: { ...match.groups } };
  }
  return null;
}
