import { PageLoad } from './pageLoad';

const PAGE = 'https://brand.example/sign-on';
const NOT_FOUND = { url: PAGE, code: -2, description: 'net::ERR_NAME_NOT_RESOLVED' };
const REFUSED = { url: PAGE, code: 403, description: 'Forbidden' };

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** What Android's library tells, in its order. */
it.each<[string, boolean, (load: PageLoad) => void, unknown[]]>([
  ['a page that is there', false, (load) => load.finish(PAGE), [[PAGE, false]]],
  [
    'one that can not be reached',
    false,
    (load) => {
      load.finish(PAGE);
      load.fail(NOT_FOUND);
    },
    [-2],
  ],
  [
    'two pages, one behind the other',
    false,
    (load) => {
      load.finish(PAGE);
      load.refuse({ ...REFUSED, url: `${PAGE}/2` });
      load.tell();
      load.finish(`${PAGE}/2`);
    },
    [
      [PAGE, false],
      [`${PAGE}/2`, true],
    ],
  ],
  [
    "a server's refusal",
    false,
    (load) => {
      load.refuse(REFUSED);
      load.finish(`${PAGE}#top`);
    },
    [[`${PAGE}#top`, true]],
  ],
  [
    'a refusal where only the page itself will do',
    true,
    (load) => {
      load.refuse(REFUSED);
      load.finish(PAGE);
    },
    [403],
  ],
])('tells once of %s', (_name, refusesErrorPages, happen, expected) => {
  const told: unknown[] = [];
  const load = new PageLoad(() => ({
    refusesErrorPages,
    onLoad: (...page) => told.push(page),
    onError: ({ code }) => told.push(code),
  }));
  happen(load);
  jest.runAllTimers();
  expect(told).toEqual(expected);
  // The next load of the same page begins anew.
  load.finish(PAGE);
  jest.runAllTimers();
  expect(told.slice(expected.length)).toEqual([[PAGE, false]]);
});
