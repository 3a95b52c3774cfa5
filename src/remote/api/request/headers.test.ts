import { createHmac } from 'node:crypto';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { buildSettings } from '@/core/settings/buildSettings';
import { decodeJWT } from '@/data/auth/jwt';
import { startTestRemote } from '@/remote/testing/testRemote';
import { personId } from '../../../../tools/backend/world/people';
import type { RemoteCallOptions } from '../types';
import type { RequestLocation } from './headers';

const POSITION = { lat: 1.3, lng: 103.8 };
const location: RequestLocation = {
  getLocationContext: () => ({
    position: POSITION,
    address: { street: 'Örchard Rd', city: '', placeName: 'Home' },
    places: [{ id: 'p1' }],
  }),
  resolveAddress: ({ street }) => ({ international: `${street}, Singapore`, short: `${street}` }),
};

interface Caller {
  signedIn?: boolean;
  at?: RequestLocation;
  options?: RemoteCallOptions;
}

async function headersOf({ signedIn, at, options }: Caller): Promise<Readonly<Record<string, string>>> {
  const { service, signIn, backend } = await startTestRemote({
    location: at,
    handlers: { 'Cards.register': () => ({}) },
  });
  if (signedIn) await signIn(personId('mira'));
  await service.call('Cards', 'register', {}, options);
  return backend.received('Cards.register')[0]?.headers ?? {};
}

const PRODUCT_HEADERS = ['origin', 'x-amzn-trace-id', 'x-orvik-install', 'x-orvik-tenant'];
const productHeaders = (headers: Readonly<Record<string, string>>): string[] =>
  Object.keys(headers)
    .filter((name) => name.startsWith('x-') || ['origin', 'authorization'].includes(name))
    .sort();

it.each<{ why: string; caller: Caller; names: string[] }>([
  { why: 'a person', caller: { signedIn: true }, names: ['authorization', ...PRODUCT_HEADERS] },
  { why: 'nobody', caller: {}, names: [...PRODUCT_HEADERS, 'x-orvik-signature'] },
  {
    why: 'a person who signs in anew',
    caller: { signedIn: true, options: { forceSignatureAuth: true } },
    names: [...PRODUCT_HEADERS, 'x-orvik-signature'],
  },
  {
    why: 'a card, from a place',
    caller: { at: location, options: { card: { id: 'c1' } } },
    names: [...PRODUCT_HEADERS, 'x-orvik-signature', 'x-orvik-card', 'x-orvik-location'],
  },
  {
    why: 'a caller without tenant',
    caller: { options: { tenantResolved: true } },
    names: [...PRODUCT_HEADERS.slice(0, -1), 'x-orvik-signature'],
  },
  {
    why: 'the server of others',
    caller: {
      signedIn: true,
      at: location,
      options: { skipAppAuth: true, card: { id: 'c1' }, headers: { 'x-orvik-signature': 'own' } },
    },
    names: ['x-orvik-signature'],
  },
])('tells who asks: $why', async ({ caller, names }) => {
  expect(productHeaders(await headersOf(caller))).toEqual([...names].sort());
});

it('signs the installation and the second of the request', async () => {
  const headers = await headersOf({});
  const install = headers['x-orvik-install'] ?? '';
  const [header, payload, signature] = install.split('.');
  const expected = createHmac('sha256', buildSettings.installationKey).update(`${header}.${payload}`);
  expect(signature).toBe(expected.digest('base64url'));
  const installation = decodeJWT(install);
  expect(installation).toMatchObject({ id: expect.any(String), os: { name: 'android' }, exp: expect.any(Number) });
  expect(decodeJWT(headers['x-orvik-signature'] ?? '')).toMatchObject({
    installationId: installation?.id,
    time: Date.parse(headers.date ?? ''),
  });
});

it('sends nothing from a build without a key to sign with', async () => {
  const noKey = jest.replaceProperty(BASE_SETTINGS.Credentials.orvik.installation, 'key', '');
  await expect(headersOf({ options: { retry: false } })).rejects.toMatchObject({ code: 'network_offline' });
  noKey.restore();
});

it('tells where the phone is, and only what is known', async () => {
  const read = async (caller: Caller): Promise<unknown> => {
    const text = (await headersOf(caller))['x-orvik-location'];
    return text && JSON.parse(Buffer.from(text, 'base64').toString());
  };
  const geo = { type: 'Point', coordinates: [103.8, 1.3] };
  expect(await read({ at: location })).toEqual({
    geo,
    street: 'Örchard Rd',
    formatted: 'Örchard Rd, Singapore',
    short: 'Örchard Rd',
    name: 'Home',
    places: [{ id: 'p1' }],
  });
  const bare = { ...location, getLocationContext: () => ({ position: POSITION }) };
  expect(await read({ at: bare })).toEqual({ geo });
  expect(await read({ options: { spot: { id: 's1' } } })).toEqual({ spot: { id: 's1' } });
  expect(await read({ at: { ...location, getLocationContext: () => null } })).toBeUndefined();
});

it("prefers the caller's own headers, whatever their capitals", async () => {
  const options = { tenant: 'cups', headers: { 'X-Orvik-Tenant': 'other' } };
  expect(await headersOf({ options })).toMatchObject({ 'x-orvik-tenant': 'other' });
});
