import { decrypt, encrypt } from './codeCipher';

it('gives the text back to whoever has the key, and to nobody else', () => {
  const text = '{"title":"Tisch 12 · 测试 ☕"}';
  const { iv, encrypted } = encrypt(text, 'a key of any length');
  expect(`${iv}${encrypted}`).toMatch(/^[\w-]+$/);
  expect(decrypt(encrypted, 'a key of any length', iv)).toBe(text);
  expect(() => decrypt(encrypted, 'another key', iv)).toThrow();
  const changed = (encrypted.startsWith('A') ? 'B' : 'A') + encrypted.slice(1);
  expect(() => decrypt(changed, 'a key of any length', iv)).toThrow();
});

it('never seals two texts alike', () => {
  expect(encrypt('same', 'key')).not.toEqual(encrypt('same', 'key'));
});

it('reads codes that are printed already', () => {
  expect(decrypt('unQWda5KogYtjxCJaMze09lP1izu12RYUoSck6OSX-Bh', 'key', 'AAECAwQFBgcICQoL')).toBe('{"id":"table-12"}');
});
