import { URL as PhonesURL } from 'whatwg-url-minimum';
import { isPrivate, readAddress } from './index';

const browsersURL = globalThis.URL;
afterEach(() => {
  globalThis.URL = browsersURL;
});

describe.each([
  ['browsers', browsersURL],
  ['phones', PhonesURL as unknown as typeof URL],
])('as %s read them', (_, reader) => {
  beforeEach(() => {
    globalThis.URL = reader;
  });

  it.each([
    ['https://one.example\\@two.example/', 'https://one.example/@two.example/'],
    ['https:\\\\one.example/a', 'https://one.example/a'],
    [' https://o\tne.example/?q=a+b ', 'https://one.example/?q=a+b'],
    ['https://two.example:443@one.example/', 'https://two.example:443@one.example/'],
    ['https://./a', 'https://./a'],
    ['https://one.example.:8443/a.', 'https://one.example:8443/a.'],
    ['orvik://card/to?id=1', 'orvik://card/to?id=1'],
    ['My_app://Card/to?id=a_1', 'my_app://Card/to?id=a_1'],
    ['tel:+65 1', 'tel:+65 1'],
    ['//one.example/', undefined],
    ['one.example', undefined],
  ])('%s leads to %s', (text, address) => {
    expect(readAddress(text)).toBe(address);
  });

  it('takes no letters for plain ones that only look like them, and leaves names in other scripts', () => {
    const names = ['https://ｏne.example/', 'http://①92.168.1.1/', 'https://o\u00adne.example/'];
    const read = names.map((name) => readAddress(name));
    expect(read).toEqual(
      reader === browsersURL
        ? ['https://one.example/', 'http://192.168.1.1/', 'https://one.example/']
        : [undefined, undefined, undefined],
    );
    for (const name of ['münchen', 'пример', 'παράδειγμα', 'lineの店'])
      expect(readAddress(`https://${name}.example/`)).toBeDefined();
    // Browsers write it as "xn--…", which nobody takes for the other.
    expect(readAddress('https://\u043ene.example/') ?? 'xn--').toContain('xn--');
  });

  it.each([
    ...['http://192.168.1.1', 'http://3232235777', 'http://0x7f.1', 'http://[::ffff:10.0.0.1]', 'ws://[fe80::1]'],
    ...['http://printer', 'http://router.local./', 'http://localhost:8081'],
  ])('%s stands in the home of the person', (text) => {
    const address = readAddress(text);
    expect(address && isPrivate(address)).toBe(true);
  });

  it.each(['https://shop.example', 'http://8.8.8.8', 'https://[2001:db8::1]', 'chat://send', 'tel:1'])(
    '%s stands elsewhere',
    (text) => {
      const address = readAddress(text);
      expect(address && isPrivate(address)).toBe(false);
    },
  );
});
