import { fetchPage } from './fetchPage';

const url = 'https://shop.example/';
const { signal } = new AbortController();
const fetched = jest.spyOn(globalThis, 'fetch');
afterAll(() => fetched.mockRestore());

it.each([
  { site: 'lets nobody else read it', isThere: true },
  { site: 'does not answer', isThere: false },
])('leaves a page to the browser only if it is there: the site $site', async ({ isThere }) => {
  // Browsers fail in the same way for both, unless the page is not to be read.
  fetched.mockImplementation(async (_, request) => {
    if (isThere && request?.mode === 'no-cors') return new Response();
    throw new TypeError('Failed to fetch');
  });
  const page = fetchPage({ url }, signal);
  await (isThere ? expect(page).resolves.toMatchObject({ url, text: null }) : expect(page).rejects.toThrow());
});
