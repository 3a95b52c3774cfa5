/** From a named call and its fields to the request that the endpoint catalogue asks for. */
import { AppError, Source } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import { getValue, isObject, type PlainObject } from '@/core/util/objects';
import { extractUriPlaceholders, substituteUri } from '@/core/util/templates';
import { toDisplayString } from '@/core/util/text';
import { MultipartForm } from '@/platform/http/types';
import type { EndpointDescriptor, RemoteBody, RemoteRequest } from '../types';

const QUERY_MARKER = '?{qs}';

export const isEndpoint = (entry: unknown): entry is EndpointDescriptor & PlainObject =>
  isObject(entry) && typeof entry.uri === 'string' && typeof entry.method === 'string';

/** Both names may be dotted paths: "Sync.sync" and "card", "Product" and "lookup.variant". */
export function findEndpoint(catalogue: object, apiPath: string, resource: string): EndpointDescriptor {
  const name = `${apiPath}.${resource}`;
  const entry = getValue(catalogue, name);
  if (!isEndpoint(entry)) throw new Error(`Endpoint not configured: ${name}`);
  return entry;
}

/** Ids come from links, codes and pages too. One that is no single path segment would name something else. */
function toSegment(name: string, value: unknown): string {
  const text = toDisplayString(value);
  if (text !== '' && text !== '.' && text !== '..') return encodeURIComponent(text);
  throw new AppError({
    code: NETWORK.REQUEST_INVALID,
    message: `No usable value for "${name}" of the address`,
    source: Source.VALIDATION,
  });
}

interface SplitBody {
  values: PlainObject;
  rest: RemoteBody | undefined;
}

function splitForm({ fields }: MultipartForm, names: readonly string[]): SplitBody {
  const isValue = ([name]: readonly [string, unknown]) => names.includes(name);
  return {
    values: Object.fromEntries(
      fields.filter(isValue).map(([name, value]) => [name, typeof value === 'string' ? value : value.name]),
    ),
    rest: new MultipartForm(fields.filter((field) => !isValue(field))),
  };
}

function splitRecord(body: PlainObject, names: readonly string[]): SplitBody {
  const fields = Object.entries(body);
  const rest = fields.filter(([name]) => !names.includes(name));
  const [, only] = rest[0] ?? [];
  return {
    values: Object.fromEntries(fields.filter(([name]) => names.includes(name))),
    // An upload names its target beside the form; the form is then what remains to be sent.
    rest: rest.length === 1 && only instanceof MultipartForm ? only : Object.fromEntries(rest),
  };
}

/** Takes the fields that the address asks for out of the body. */
function splitBody(body: RemoteBody | undefined, names: readonly string[]): SplitBody {
  if (names.length > 0 && body instanceof MultipartForm) return splitForm(body, names);
  if (names.length > 0 && isObject(body)) return splitRecord(body, names);
  return { values: {}, rest: body };
}

/** Empty without a field that has a value, else with the question mark. */
function toQuery(fields: PlainObject): string {
  const pairs = Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => [name, typeof value === 'object' ? JSON.stringify(value) : String(value)]);
  return pairs.length > 0 ? `?${new URLSearchParams(pairs)}` : '';
}

export function buildRequest(endpoint: EndpointDescriptor, given?: RemoteBody): RemoteRequest {
  const { method, timeout, crm, staff, formData, options } = endpoint;
  const verb = method.toUpperCase();
  const names = extractUriPlaceholders(endpoint.uri);
  const { values, rest } = splitBody(given, names);
  let uri = substituteUri(endpoint.uri, Object.fromEntries(names.map((name) => [name, toSegment(name, values[name])])));
  let body = rest;

  const isUsedUp = rest instanceof MultipartForm || (isObject(rest) && Object.keys(rest).length === 0);
  if (names.length > 0 && isUsedUp && (verb === 'GET' || verb === 'DELETE')) body = undefined;
  if (uri.includes(QUERY_MARKER)) {
    uri = uri.replace(QUERY_MARKER, () => (isObject(body) ? toQuery(body) : ''));
    if (isObject(body) && verb === 'GET') body = undefined;
  }
  return { method, uri, body, timeout, crm, staff, formData, options };
}
