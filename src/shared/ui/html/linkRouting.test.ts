import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { setErrorRecorder } from '@/core/log/logger';
import { links } from '@/platform/links';
import { followLink, type LinkRouting } from './linkRouting';

const page = 'https://brand.example/terms?member=secret';

it.each<{ address: string; routing?: LinkRouting; opened: string[]; shown: object[] }>([
  { address: '', opened: [], shown: [] },
  { address: 'tel:+6561234567', opened: ['tel:+6561234567'], shown: [] },
  { address: 'brandapp://open', routing: { linkBehavior: 'inapp' }, opened: ['brandapp://open'], shown: [] },
  { address: page, routing: { linkBehavior: 'browser' }, opened: [page], shown: [] },
  { address: page, opened: [], shown: [{ url: page, options: { presentation: 'card' } }] },
  {
    address: page,
    routing: { presentationStyle: 'modal', brandMasterId: 'm1' },
    opened: [],
    shown: [{ url: page, brandMasterId: 'm1', options: { presentation: 'modal' } }],
  },
])('leads from $address to $opened $shown', async ({ address, routing = {}, opened, shown }) => {
  const open = jest.spyOn(links, 'open').mockResolvedValue();
  const routes = jest.fn();
  const stop = globalEventEmitter.on(Events.NAVIGATION_REQUESTED, routes);
  await followLink(address, routing);
  stop();
  expect(open.mock.calls).toEqual(opened.map((url) => [url]));
  expect(routes.mock.calls).toEqual(shown.map((params) => [{ route: 'BrowserScreen', params }]));
  open.mockRestore();
});

it('records no more than the host of a link that nothing opens', async () => {
  const open = jest.spyOn(links, 'open').mockRejectedValue(new Error(`No app for ${page}`));
  const record = jest.fn(async () => undefined);
  setErrorRecorder(record);
  await followLink(page, { linkBehavior: 'browser' });
  expect(JSON.stringify(record.mock.calls)).toContain('https://brand.example"');
  expect(JSON.stringify(record.mock.calls)).not.toContain('secret');
  setErrorRecorder(null);
  open.mockRestore();
});
