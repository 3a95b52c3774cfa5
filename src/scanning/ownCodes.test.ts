import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import {
  decodePayload,
  decryptParameter,
  encodePayload,
  encryptParameter,
  isOrvikCode,
  parsePayload,
  type WrittenPayload,
} from './ownCodes';

it.each([
  { text: 'https://code.orvik.example/8f14?p=x', isOwn: true },
  { text: 'http://code.orvik.example/8f14', isOwn: true },
  { text: 'https://table.code.orvik.example/8f14', isOwn: true },
  { text: 'https://app.orvik.example/8f14', isOwn: true },
  { text: 'https://code.orvik.example/?q=x', isOwn: true },
  { text: 'https://code.orvik.example/wallet2', isOwn: true },
  { text: 'https://code.orvik.example/Wallet', isOwn: true },
  { text: 'https://code.orvik.example/', isOwn: false },
  { text: 'https://code.orvik.example', isOwn: false },
  { text: 'https://code.orvik.example/wallet', isOwn: false },
  { text: 'https://app.orvik.example/card/8f14', isOwn: false },
  { text: 'https://app.orvik.example/stamp/to?id=1', isOwn: false },
  { text: 'HTTPS://code.orvik.example/8f14', isOwn: false },
  { text: 'orvik://code.orvik.example/8f14', isOwn: false },
  // The product's menus and receipts are pages.
  { text: 'https://menu.orvik.example/8f14', isOwn: false },
  // Sites of others that only mention ours.
  { text: 'https://evil.example/?u=code.orvik.example/x', isOwn: false },
  { text: 'https://notcode.orvik.example/x', isOwn: false },
  { text: 'https://code.orvik.example.evil.example/x', isOwn: false },
  { text: 'https://code.orvik.example@evil.example/x', isOwn: false },
  { text: 'https://evil.example\\.code.orvik.example/x', isOwn: false },
  { text: 'table 12', isOwn: false },
])('takes $text for a code of ours: $isOwn', ({ text, isOwn }) => {
  expect(isOrvikCode(text)).toBe(isOwn);
});

const payload: WrittenPayload = {
  id: 'table-12',
  object: 'order',
  action: 'at',
  data: { name: 'Tisch 12 · 圆桌' },
  cardRequired: true,
  cardMasters: ['cafe'],
  startTime: new Date('2026-01-01T10:00:00Z'),
};

it('carries a payload readable and sealed', async () => {
  expect(decodePayload(encodePayload(payload))).toEqual(payload);
  const sealed = await encryptParameter(payload, 'key');
  expect(parsePayload(await decryptParameter(encodeURIComponent(sealed), 'key'))).toEqual(payload);
  expect(parsePayload(await decryptParameter(`${sealed}:more`, 'key'))).toEqual(payload);
});

it('keeps of a payload what a code can say', () => {
  const text = JSON.stringify({ object: 'web', actions: [], startTime: null, endTime: 0, stray: 1, data: 'text' });
  expect(parsePayload(text)).toEqual({ object: 'web', endTime: new Date(0) });
  expect(() => parsePayload('null')).toThrow();
  expect(() => decodePayload('%')).toThrow();
});

it.each([
  { parameter: 'abc', key: 'key', reason: 'Invalid encrypted parameter format' },
  { parameter: ':abc', key: '', reason: 'Invalid encrypted parameter format' },
  { parameter: 'abc:abc', key: '', reason: 'OrvikCode encryption key is required' },
])('refuses "$parameter" with the key "$key"', async ({ parameter, key, reason }) => {
  await SecureStorageService.storeCredentials(SecurityDomain.APP, 'orvik', { orvikcode: { key: '' } });
  await expect(decryptParameter(parameter, key)).rejects.toThrow(reason);
});
