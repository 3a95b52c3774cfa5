import { exchangeByXhr } from './xhr';

it("sends none of the cookies that brands' pages have set", async () => {
  const sent: unknown[] = [];
  class PhoneRequest {
    withCredentials = true;
    status = 200;
    responseText = '';
    onload = () => undefined;
    open = () => undefined;
    setRequestHeader = () => undefined;
    getAllResponseHeaders = () => '';
    send() {
      sent.push(this.withCredentials);
      this.onload();
    }
  }
  const usual = globalThis.XMLHttpRequest;
  globalThis.XMLHttpRequest = PhoneRequest as unknown as typeof XMLHttpRequest;
  try {
    await exchangeByXhr({ method: 'GET', url: 'https://x', headers: {}, body: '' }, new AbortController().signal);
  } finally {
    globalThis.XMLHttpRequest = usual;
  }
  expect(sent).toEqual([false]);
});
