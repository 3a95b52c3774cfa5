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

/** A page comes. Answers what its scripts speak by, and lets ours run in it. */
function open(page: string, frames = 0) {
  mockView?.onLoadStart({ nativeEvent: { data: '', url: page } });
  const app = { postMessage: (data: string) => say(data, page === FILE ? 'null' : SITE) };
  const script = new Function('window', 'location', String(mockView?.injectedJavaScriptBeforeContentLoaded));
  const connect = () => script({ ReactNativeWebView: app, length: frames }, new URL(page));
  return { app, connect };
}

beforeEach(() => {
  heard = [];
  render(<WebView uri={FILE} onMessage={(text, speaker) => heard.push(`${text} ${speaker}`)} />);
});

it('hears the page, and none of its frames', () => {
  for (const page of [FILE, `${SITE}/a`, FILE]) {
    const { app, connect } = open(page);
    // Some systems run it twice.
    connect();
    connect();
    app.postMessage('page');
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
