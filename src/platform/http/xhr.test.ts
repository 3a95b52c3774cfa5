import { addressOf } from '../address';
import { exchangeByXhr } from './xhr';

interface Sent {
  readonly method: string;
  readonly url: string;
  readonly headers: Record<string, string>;
  readonly withCredentials: boolean;
}

const usual = globalThis.XMLHttpRequest;
let sent: Sent[];
/** Where each address leads, as the phone tells it. */
let leads: Record<string, string>;

class PhoneRequest {
  withCredentials = true;
  status = 200;
  responseText = '';
  onload = () => undefined;
  private request = { method: '', url: '', headers: {} as Record<string, string> };
  open(method: string, url: string) {
    this.request = { method, url, headers: {} };
  }
  setRequestHeader(name: string, value: string) {
    this.request.headers[name] = value;
  }
  getAllResponseHeaders = () => (this.status === 307 ? `Location: ${leads[this.request.url]}` : '');
  send() {
    sent.push({ ...this.request, withCredentials: this.withCredentials });
    this.status = this.request.url in leads ? 307 : 200;
    this.onload();
  }
}

beforeEach(() => {
  sent = [];
  leads = {};
  globalThis.XMLHttpRequest = PhoneRequest as unknown as typeof XMLHttpRequest;
});
afterEach(() => {
  globalThis.XMLHttpRequest = usual;
});

const ask = (url: string, follows = true) =>
  exchangeByXhr(
    { method: 'GET', url: addressOf(url), headers: { key: 'secret' }, body: undefined, follows },
    new AbortController().signal,
  );

it("sends none of the cookies that brands' pages have set", async () => {
  await ask('https://shop.test');
  expect(sent).toMatchObject([{ withCredentials: false }]);
});

it.each([
  ['further on the same server', '/b', ['https://shop.test/b', 'secret'], 200],
  ['to another one, which hears nothing of the headers', 'https://cdn.test/b', ['https://cdn.test/b', undefined], 200],
  ['into the home of the person', 'http://192.168.0.1/admin', undefined, 307],
  ['to an app', 'chat://x', undefined, 307],
])('is led %s', async (_where, to, next, status) => {
  leads = { 'https://shop.test/a': to };
  expect(await ask('https://shop.test/a')).toMatchObject({ status });
  expect(sent.slice(1).map(({ url, headers }) => [url, headers.key])).toEqual(next ? [next] : []);
});

it('follows nobody with what is for one server, nor in circles', async () => {
  leads = { 'https://shop.test/a': '/a' };
  expect(await ask('https://shop.test/a', false)).toMatchObject({ status: 307 });
  expect(sent).toHaveLength(1);
  expect(await ask('https://shop.test/a')).toMatchObject({ status: 307 });
  expect(sent.length).toBeLessThan(10);
});
