import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { webData } from '@/platform/webData';
import { cookiesFor } from '@/platform/webData/played';
import type { SignOnRequest } from './events';
import { requestSSO } from './requestSSO';
import { SSOManager, urlMatches } from './SSOManager';
import { escapeForScript } from './scriptText';
import { setCookie } from './setCookie';
import { isHostWarm, recordSSOSuccess } from './warmHosts';

const LOGIN = 'https://shop.example/login';
const HOME = 'https://shop.example/home';

let manager: SSOManager;
let release: () => void;
let opened: string[];

beforeEach(() => {
  jest.useFakeTimers();
  manager = new SSOManager();
  opened = [];
  release = globalEventEmitter.on(Events.WIDGET_SSO_WEBVIEW_OPEN, (request) => {
    if (manager.handleRequest(request)) opened.push(request.widgetId);
  });
});

afterEach(() => {
  release();
  manager.destroy();
  recordSSOSuccess('shop.example', 0);
  jest.useRealTimers();
});

const ask = (widgetId: string, request: Partial<SignOnRequest> = {}) =>
  requestSSO(widgetId, globalEventEmitter, { uri: LOGIN, successUri: HOME, injectJS: 'go()', ...request });

it('signs in once for all widgets of a site, and remembers it as long as the first one said', async () => {
  const waiting = [ask('shop', { ttl: 60_000 }), ask('orders', { ttl: 5 }), ask('shop')];
  manager.handleNavigationEvent('shop', LOGIN);
  manager.handleNavigationEvent('shop', `${HOME}page`);
  expect(isHostWarm('shop.example')).toBe(false);
  manager.handleNavigationEvent('shop', `${HOME}?welcome`);
  await Promise.all(waiting);
  jest.advanceTimersByTime(59_000);
  expect(isHostWarm('shop.example')).toBe(true);

  opened = [];
  await ask('later');
  expect(opened).toEqual([]);
  jest.advanceTimersByTime(1000);
  expect(isHostWarm('shop.example')).toBe(false);
});

it('tells every widget when the site never lets the person in, and tries again when asked again', async () => {
  const waiting = Promise.allSettled([ask('shop', { timeout: 3000 }), ask('orders')]);
  jest.advanceTimersByTime(3000);
  expect(await waiting).toMatchObject([{ reason: { message: 'SSO timeout' } }, { reason: { message: 'SSO timeout' } }]);
  expect(isHostWarm('shop.example')).toBe(false);
  const again = ask('shop', { successUri: undefined });
  manager.handleNavigationEvent('shop', 'https://anywhere.example');
  await again;
});

it('ends a wait that nobody answers', async () => {
  release();
  const waiting = Promise.allSettled([ask('shop')]);
  jest.advanceTimersByTime(11_000);
  expect(await waiting).toMatchObject([{ reason: { message: 'SSO no response' } }]);
});

it.each([
  { url: HOME, isMatch: true },
  { url: `${HOME}/cart`, isMatch: true },
  { url: `${HOME}?a=1`, isMatch: true },
  { url: `${HOME}less`, isMatch: false },
  { url: `${HOME}#top`, isMatch: false },
])('$url is the wanted address: $isMatch', ({ url, isMatch }) => {
  expect([HOME, `${HOME}/`].map((wanted) => urlMatches(url, wanted))).toEqual([isMatch, isMatch]);
});

it('gives the web views the first cookie of an answer, whole', async () => {
  await setCookie(
    'shop.example/token',
    'session=YWJj==; Expires=Wed, 09 Jun 2027 10:18:14 GMT; SameSite=None, other=1',
  );
  expect(cookiesFor('https://shop.example')).toBe('session=YWJj==');
  await webData.clear();
  expect(cookiesFor('https://shop.example')).toBe('');
});

it.each(["O'Brien", '"; alert(1); "', '`$`; alert(1)', 'a\\', '</script><script>', 'two\nlines\u2028'])(
  'keeps %j a text in a login script, whatever its quotes',
  (name) => {
    for (const quote of ["'", '"', '`']) {
      const script = `${quote}${escapeForScript(name)}${quote}`;
      expect(new Function(`return ${script}`)()).toBe(name);
      expect(script).not.toContain('</script');
    }
  },
);
