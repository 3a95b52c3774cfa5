import { ENDPOINTS } from '@/core/settings/endpoints';
import type { RemoteSettings } from '../types';
import { readOwnCall } from './ownCalls';

const ID = '9bf6069e7e604f8370d40766';
const HOST = 'https://api.orvik.test';
const settings = {
  getAPIs: () => ({ ...ENDPOINTS, Later: { call: { uri: '/later/{id}?{qs}', method: 'post' } } }),
  hostPool: () => [HOST, 'https://old.orvik.test/v1/'],
} as unknown as RemoteSettings;

const read = (address: string, method = 'POST') => {
  const call = readOwnCall(address, method, settings);
  return [call.address.replace(HOST, ''), call.name];
};

it.each([
  [`/cards/${ID}/transfers`],
  [`//cards/${ID}//transfers/`],
  [`/%63ards/%39${ID.slice(1)}/transfers`],
  [`/%2563ards/%252539${ID.slice(1)}/transfers`],
  [`/x/../cards/./${ID}/transfers`],
  [`/x%2F..%2Fcards%2F${ID}%2Ftransfers`],
  [`/brands/x/%252e%252e/%2e%2e%5ccards\\${ID}/transfers`],
  [`/%3F/../cards/${ID}/transfers#/brands`],
])('reads %s as servers do, and sends it so', (path) => {
  expect(read(HOST + path)).toEqual([`/cards/${ID}/transfers`, 'Cards.paySend']);
});

it.each([
  ['without regard to capitals', '/CARDS/x/Transfers', ['/CARDS/x/Transfers', 'Cards.paySend']],
  ['behind a host’s own path', '//old.orvik.test/v1/cards/x/transfers', ['/v1/cards/x/transfers', 'Cards.paySend']],
  ['that the server has added', '/later/x', ['/later/x', 'Later.call']],
  ['that nobody knows', '/cards/x/transfers/now', ['/cards/x/transfers/now', undefined]],
  ['with a remark', '/cards;v=1/x/transfers', ['/cards%3Bv%3D1/x/transfers', undefined]],
  ['with an escape that means nothing', '/cards/%zz/transfers', ['/cards/%25zz/transfers', 'Cards.paySend']],
])('knows a call %s', (_case, path, expected) => {
  const [sent, name] = read(path.startsWith('//') ? `https:${path}` : HOST + path);
  expect([sent?.replace('https://old.orvik.test', ''), name]).toEqual(expected);
});

it('leaves the addresses of brands’ services as they are, but for names and passwords', () => {
  const path = '/brands/tea/scan/https%3A%2F%2Ftea.test%2F?q=a%20b&q=+';
  const call = readOwnCall(`https://me:secret@api.orvik.test${path}`, 'GET', settings);
  expect([call.address, call.word]).toEqual([HOST + path, undefined]);
});
