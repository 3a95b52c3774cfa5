import { render } from '@testing-library/react-native';
import { WebView } from './index';

type Tell = (event: { nativeEvent: { data: string; url: string } }) => void;
interface Props {
  readonly injectedJavaScriptBeforeContentLoaded: string;
  readonly onMessage: Tell;
  readonly onLoadStart: Tell;
}
let mockView: Props | undefined;
jest.mock('react-native-webview', () => ({
  WebView: (props: Props) => {
    mockView = props;
    return null;
  },
}));

const FILE = 'file:///page.html';
const SITE = 'https://shop.example';
let heard: string[];
const say = (data: string, url = 'null') => mockView?.onMessage({ nativeEvent: { data, url } });

interface App {
  postMessage(data: string): void;
}

/** Android's web views from before 2021: no script can put a function of its own in the place of theirs. */
const closed = ({ postMessage }: App): App =>
  Object.defineProperty({} as App, 'postMessage', { get: () => postMessage, set: () => undefined });

/** A page comes. Answers what its scripts speak by, and lets ours run in it. */
function open(page: string, frames = 0, make = (app: App) => app) {
  mockView?.onLoadStart({ nativeEvent: { data: '', url: page } });
  const app = make({ postMessage: (data) => say(data, page === FILE ? 'null' : SITE) });
  const window = { ReactNativeWebView: app, length: frames };
  const script = new Function('window', 'location', String(mockView?.injectedJavaScriptBeforeContentLoaded));
  return { app, window, connect: () => script(window, new URL(page)) };
}

beforeEach(() => {
  heard = [];
  render(<WebView uri={FILE} onMessage={(text, speaker) => heard.push(`${text} ${speaker}`)} />);
});

it.each([
  ['', undefined],
  [', also on old phones', closed],
])('hears the page, and none of its frames%s', (_phones, make) => {
  for (const page of [FILE, `${SITE}/a`, FILE]) {
    const { window, connect } = open(page, 0, make);
    // Some systems run it twice.
    connect();
    connect();
    window.ReactNativeWebView.postMessage('page');
    say('frame');
    say('frame', SITE);
  }
  expect(heard).toEqual([`page ${FILE}`, `page ${SITE}`, `page ${FILE}`]);
});

it('hears the first words of a page that was quicker than the script, unless a frame can have said them', () => {
  for (const frames of [0, 1]) {
    const { app, connect } = open(FILE, frames);
    app.postMessage('first words');
    expect(heard).toHaveLength(frames);
    connect();
  }
  expect(heard).toEqual([`first words ${FILE}`]);
});

it('hears no frame of another site in a page that keeps its key back', () => {
  open('https://evil.example/');
  say('frame', SITE);
  open(`${SITE}/a`);
  say('page', SITE);
  expect(heard).toEqual([`page ${SITE}`]);
});

it('takes nobody for a page of the phone who has learned the key of another page', () => {
  const { app, connect } = open(`${SITE}/a`);
  let learned = '';
  app.postMessage = (data) => {
    learned = data;
  };
  connect();
  open(FILE).connect();
  say(learned.replace(/orvik-.*/, 'frame'));
  expect(heard).toEqual(['frame ']);
});
