import { AppError } from '@/core/errors/appError';
import type { EndpointDescriptor } from '@/core/settings/endpoints';
import { MultipartForm } from '@/platform/http/types';
import type { RemoteBody } from '../types';
import { buildRequest, findEndpoint } from './endpoints';

const endpoint = (method: EndpointDescriptor['method'], uri: string): EndpointDescriptor => ({ method, uri });
const photo = { uri: 'file:///a.png', name: 'a.png', type: 'image/png' };
const form = new MultipartForm([['image', photo]]);

it('finds nested groups and resources, and nothing that is no endpoint', () => {
  const card = endpoint('POST', 'sync/card');
  const catalogue = { host: { orvik: 'https://a' }, Sync: { sync: { card } }, Product: { lookup: { variant: card } } };
  expect(findEndpoint(catalogue, 'Sync.sync', 'card')).toBe(card);
  expect(findEndpoint(catalogue, 'Product', 'lookup.variant')).toBe(card);
  for (const [path, resource] of [
    ['Sync', 'sync'],
    ['Sync.sync', 'cart'],
    ['host', 'orvik'],
    ['host.orvik', 'length'],
  ] as const) {
    expect(() => findEndpoint(catalogue, path, resource)).toThrow(`Endpoint not configured: ${path}.${resource}`);
  }
});

it.each<{ why: string; of: EndpointDescriptor; given?: RemoteBody; uri: string; body?: unknown }>([
  {
    why: 'fills the path',
    of: endpoint('POST', 'a/{id}'),
    given: { id: 7, name: 'x' },
    uri: 'a/7',
    body: { name: 'x' },
  },
  {
    why: 'keeps a value within its segment',
    of: endpoint('POST', 'a/{id}'),
    given: { id: '../b?c#d' },
    uri: 'a/..%2Fb%3Fc%23d',
    body: {},
  },
  { why: 'leaves a GET no empty body', of: endpoint('GET', 'a/{id}'), given: { id: '7' }, uri: 'a/7' },
  {
    why: 'keeps the rest of a DELETE',
    of: endpoint('DELETE', 'a/{id}'),
    given: { id: '7', why: 'x' },
    uri: 'a/7',
    body: { why: 'x' },
  },
  {
    why: 'sends a lone form bare',
    of: endpoint('POST', 'a/{id}'),
    given: { id: '7', image: form },
    uri: 'a/7',
    body: form,
  },
  {
    why: 'fills the path from a form',
    of: endpoint('POST', 'a/{id}'),
    given: new MultipartForm([
      ['id', '7'],
      ['image', photo],
    ]),
    uri: 'a/7',
    body: form,
  },
  {
    why: 'turns the fields of a GET into the query',
    of: endpoint('GET', 'a?{qs}'),
    given: { a: 1, b: null, c: { d: 'e f' } },
    uri: 'a?a=1&c=%7B%22d%22%3A%22e+f%22%7D',
  },
  { why: 'drops the marker of an empty query', of: endpoint('GET', 'a?{qs}'), given: {}, uri: 'a' },
  { why: 'drops the marker without a body', of: endpoint('GET', 'a?{qs}'), uri: 'a' },
  {
    why: 'sends the fields of a POST in both places',
    of: endpoint('POST', 'a?{qs}'),
    given: { a: true },
    uri: 'a?a=true',
    body: { a: true },
  },
])('$why', ({ of, given, uri, body }) => {
  const request = buildRequest(of, given);
  expect(request).toMatchObject({ method: of.method, uri });
  expect(request.body).toEqual(body);
});

it.each([{ id: '' }, { id: '.' }, { id: '..' }, { id: null }, {}])('refuses %p as part of an address', (body) => {
  expect(() => buildRequest(endpoint('DELETE', 'cards/{id}'), body)).toThrow(AppError);
});
