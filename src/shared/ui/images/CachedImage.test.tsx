import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getText } from '@/core/util/objects';
import { standIns } from '@/platform/standIns';
import { startTestRemote } from '@/remote/testing/testRemote';
import { CachedImage, type CachedImageProps } from './CachedImage';

const drawnLink = (id = 'image') => screen.getByTestId(id).props.source[0]?.uri;
const load = () => fireEvent(screen.getByTestId('image'), 'load', { nativeEvent: {} });
const fail = (error: string, ...ids: string[]) =>
  act(async () => {
    for (const id of ['image', ...ids]) fireEvent(screen.getByTestId(id), 'error', { nativeEvent: { error } });
  });

function show(props: CachedImageProps) {
  const image = (next: CachedImageProps) => <CachedImage testID="image" {...next} />;
  const { rerender } = render(image(props));
  return (next: CachedImageProps) => rerender(image(next));
}

/** Signs anew for each picture, but one whose id begins with "lost" is gone. */
async function startStorage() {
  const { service } = await startTestRemote();
  return jest
    .spyOn(service, 'call')
    .mockImplementation(async (_group, _resource, body) =>
      String(getText(body, 'id')).startsWith('lost')
        ? null
        : { front: `https://s.example/${getText(body, 'id')}?Signature=new` },
    );
}

const linkOf = (imageId: string) => ({ uri: `https://s.example/${imageId}?Signature=old`, imageId });

afterEach(() => standIns.reset());

it.each([
  { system: 'Android, which names the status', report: 'call failed (Forbidden, status code: 403)' },
  { system: 'others, where the server has to be asked', report: 'Failed to load image from url: https://s.example/a' },
])('replaces an expired link once, also on the stored card: $system', async ({ system, report }) => {
  const call = await startStorage();
  const source = linkOf(`a${system.length}`);
  const fresh = source.uri.replace('old', 'new');
  const news = jest.fn();
  const stop = globalEventEmitter.on(Events.CARD_IMAGE_URL_REFRESHED, news);
  const onError = jest.fn();
  standIns.answerImageLink(source.uri, { status: 403, headers: {} });
  render(
    <>
      <CachedImage testID="image" source={source} onError={onError} />
      <CachedImage testID="small" source={source} />
    </>,
  );
  await fail(report, 'small');
  await waitFor(() => expect([drawnLink(), drawnLink('small')]).toEqual([fresh, fresh]));
  expect(call.mock.calls).toEqual([['Images', 'customCardDownload', { id: source.imageId }, undefined]]);
  expect(news.mock.calls).toEqual([
    [{ imageId: source.imageId, urls: { front: fresh, raw: fresh, original: fresh, thumbnail: undefined } }],
  ]);
  stop();

  expect(onError).not.toHaveBeenCalled();
  await fail('status code: 403');
  expect(drawnLink()).toBeUndefined();
  expect(onError).toHaveBeenCalledTimes(1);
});

it.each([
  { end: 'breaks off', error: 'Network changed' },
  { end: 'is refused, too', error: 'status code: 403' },
])('shows the placeholder when the renewed link $end after it was stored, and tries again', async ({ end, error }) => {
  const call = await startStorage();
  const source = linkOf(`stored${end.length}`);
  const fresh = { ...source, uri: source.uri.replace('old', 'new') };
  const onError = jest.fn();
  const showNext = show({ source, onError });
  await fail('status code: 403');
  await waitFor(() => expect(drawnLink()).toBe(fresh.uri));
  showNext({ source: fresh, onError });

  jest.useFakeTimers();
  await fail(error);
  expect([drawnLink(), onError.mock.calls.length, call.mock.calls.length]).toEqual([undefined, 1, 1]);
  act(() => jest.advanceTimersByTime(2000));
  expect(drawnLink()).toBe(fresh.uri);
  jest.useRealTimers();
});

it('fails a link that cannot be renewed, but not the one that came meanwhile', async () => {
  const call = await startStorage();
  const onError = jest.fn();
  const showNext = show({ source: linkOf('lost1'), onError });
  fireEvent(screen.getByTestId('image'), 'error', { nativeEvent: { error: 'status code: 403' } });
  showNext({ source: { uri: 'https://x.example/b.png' }, onError });
  await waitFor(() => expect(call).toHaveBeenCalled());
  await act(() => new Promise((resolve) => setImmediate(resolve)));
  expect(drawnLink()).toBe('https://x.example/b.png');
  expect(onError).not.toHaveBeenCalled();
});

it('shows the placeholder for what fails, until the network is back, and keeps what has loaded', async () => {
  const onError = jest.fn();
  const uri = 'https://x.example/cancel/403.png';
  show({ source: { uri }, onError });
  await fail('Request cancelled');
  expect(drawnLink()).toBe(uri);

  standIns.goOffline();
  await fail(`No host for ${uri}`);
  expect(drawnLink()).toBeUndefined();
  expect(onError.mock.calls[0][0]).toMatchObject({ message: 'Image not loaded: No host for …', severity: 'low' });
  act(() => standIns.goOnline());
  expect(drawnLink()).toBe(uri);

  load();
  await fail('Out of memory');
  expect(drawnLink()).toBe(uri);
});

it('tries once more what broke off on a network that is there', async () => {
  jest.useFakeTimers();
  const uri = 'https://x.example/b.png';
  show({ source: { uri } });
  await fail('Network changed');
  expect(drawnLink()).toBeUndefined();
  act(() => jest.advanceTimersByTime(2000));
  expect(drawnLink()).toBe(uri);
  await fail('Network changed');
  act(() => jest.advanceTimersByTime(60_000));
  expect(drawnLink()).toBeUndefined();
  jest.useRealTimers();
});

it('takes the preview when the source has no usable link, and its own picture without both', () => {
  const showNext = show({ source: { uri: '' }, preview: { uri: 'https://x.example/small.png' } });
  expect(drawnLink()).toBe('https://x.example/small.png');
  showNext({ source: { uri: 'no-scheme.png' } });
  expect(drawnLink()).toBeUndefined();
});
