import type { RemoteSettings } from '../types';
import { isApiServer, isOrvikEndpoint } from './ownHosts';

const POOLS = { orvik: ['https://api.orvik.test', 'http://127.0.0.1:8080'], crm: [], staff: [] };
const settings: RemoteSettings = {
  getAPIs: () => ({}),
  hostPool: (group) => POOLS[group],
  getActiveApiHost: () => ({ host: '', index: 0 }),
  failoverApiHost: () => false,
  resetApiHosts: () => undefined,
};

it.each([
  ['https://api.orvik.test/cards?a=1', true],
  ['https://API.orvik.test:8443/cards', true],
  ['https://shop.orvik.example/x', true],
  ['http://127.0.0.1:8080/cards', true],
  ['http://127.0.0.1:9090/cards', false],
  ['http://api.orvik.example/cards', false],
  ['https://api.orvik.example.evil.example/', false],
  ['https://evilorvik.example/', false],
  ['https://api.orvik.example@evil.example/', false],
  ['https://evil.example\\@api.orvik.example/', false],
  ['https://evil.example/?x@api.orvik.example', false],
  ['cards', false],
])('takes %s for an own address: %p', (address, isOwn) => {
  expect(isOrvikEndpoint(address, settings)).toBe(isOwn);
});

it("takes no brand's page under the product's name for a server that answers calls", () => {
  const addresses = ['https://api.orvik.test/cards', 'http://127.0.0.1:8080/cards', 'https://shop.orvik.example/cards'];
  expect(addresses.map((address) => isApiServer(address, settings))).toEqual([true, true, false]);
});
