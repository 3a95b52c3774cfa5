import { act, fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import Animated from 'react-native-reanimated';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { draw } from '@/shared/ui/testing/draw';
import { FloatingToolbar } from './FloatingToolbar';
import { ItemGroup } from './Toolbar';
import { type ScrollBehaviorOptions, useScrollBehavior } from './useScrollBehavior';

const CHROME: Readonly<Record<string, string>> = {
  [Events.UI_TOOLBAR_SHOW]: 'toolbar',
  [Events.UI_TOOLBAR_HIDE]: 'no toolbar',
  [Events.UI_HEADER_SHOW]: 'header',
  [Events.UI_HEADER_HIDE]: 'no header',
  [Events.UI_CARD_LIST_HIDE_SEARCH]: 'no search',
};

let asked: string[] = [];
let releases: ReadonlyArray<() => void> = [];
/** What was asked for since the last look. */
const news = () => asked.splice(0).join(', ');

beforeEach(() => {
  jest.useFakeTimers();
  releases = Object.entries(CHROME).map(([event, name]) => globalEventEmitter.on(event, () => asked.push(name)));
});
afterEach(() => {
  for (const release of releases) release();
  asked = [];
  jest.useRealTimers();
});

let behavior: ReturnType<typeof useScrollBehavior>;
function List(options: ScrollBehaviorOptions) {
  behavior = useScrollBehavior(options);
  return <Animated.ScrollView testID="list" onScroll={behavior.scrollHandler} />;
}
const drawList = (options: ScrollBehaviorOptions) => draw(<List {...options} />);
const scrollTo = (...offsets: readonly number[]) => {
  for (const y of offsets) {
    fireEvent.scroll(screen.getByTestId('list'), { nativeEvent: { contentOffset: { x: 0, y } } });
    act(() => jest.advanceTimersByTime(16));
  }
};
const touch = () => fireEvent(screen.getByTestId('list'), 'touchStart', { nativeEvent: {} });

describe('a list', () => {
  it('asks once for each change of direction, and never at its top', () => {
    drawList({ bottomBarType: 'toolbar', headerMode: 'auto-hide' });
    touch();
    scrollTo(20, 50);
    expect(news()).toBe('');
    scrollTo(90, 200, 400);
    expect(news()).toBe('no toolbar, no header, no search');
    scrollTo(398, 380, 300);
    expect(news()).toBe('toolbar, header');
  });

  it('tells its owner of each step and of the finger, and leaves room for the bar that there is', () => {
    const steps: number[] = [];
    drawList({ bottomBarType: 'toolbar', bottomBarHeight: 100, onScrollWorklet: (offset) => steps.push(offset) });
    touch();
    scrollTo(-5, 50);
    expect([steps, behavior.isScrolling.value, behavior.bottomPadding]).toEqual([[-5, 50], true, 100 + 34 + 20]);
    fireEvent(screen.getByTestId('list'), 'touchEnd', { nativeEvent: {} });
    expect(behavior.isScrolling.value).toBe(false);
  });

  it('puts the search away for a person only', () => {
    drawList({});
    scrollTo(300, 0);
    expect(news()).toBe('');
    touch();
    scrollTo(300);
    expect(news()).toBe('no search');
  });

  it('has its bars at the top, however slowly it came there', () => {
    drawList({ bottomBarType: 'toolbar' });
    scrollTo(90);
    expect(news()).toBe('no toolbar');
    for (let y = 87; y >= 0; y -= 3) scrollTo(y);
    expect(news()).toBe('toolbar');
  });
});

describe('a web page', () => {
  const page = { height: 2000, seen: 700 };
  const pageTo = (...offsets: readonly number[]) => {
    for (const y of offsets) behavior.handleScroll(y, page.height, page.seen);
  };

  it('adds small steps up, and takes the bounce at its end for no way up', () => {
    drawList({ bottomBarType: 'toolbar', minScrollY: 50 });
    pageTo(40);
    expect(news()).toBe('toolbar');
    pageTo(42, 44);
    expect(news()).toBe('');
    pageTo(60);
    expect(news()).toBe('no toolbar');
    pageTo(1295, 1300, 1292);
    expect(news()).toBe('');
  });

  it('gets its toolbar and its header back with another content', () => {
    drawList({ bottomBarType: 'toolbar', headerMode: 'auto-hide' });
    pageTo(500);
    news();
    behavior.resetVisibility();
    expect(news()).toBe('toolbar, header');
    pageTo(900);
    expect(news()).toBe('');
  });
});

describe('the floating toolbar', () => {
  const emit = (event: string, request?: object) => act(() => globalEventEmitter.emit(event, request));
  const pass = (milliseconds: number) => act(() => jest.advanceTimersByTime(milliseconds));
  const isThere = () => screen.queryByText('Share') !== null;
  const drawToolbar = (idleHideMs?: number) =>
    draw(
      <FloatingToolbar idleHideMs={idleHideMs}>
        <Text>Share</Text>
      </FloatingToolbar>,
    );

  it('is out of the way once it has slid away', () => {
    drawToolbar();
    emit(Events.UI_TOOLBAR_HIDE);
    pass(100);
    expect(isThere()).toBe(true);
    pass(400);
    expect(isThere()).toBe(false);
    emit(Events.UI_TOOLBAR_SHOW, { animated: false });
    expect(isThere()).toBe(true);
    emit(Events.UI_TOOLBAR_HIDE, { animated: false });
    pass(32);
    expect(isThere()).toBe(false);
  });

  it('goes by itself some time after the last call', () => {
    drawToolbar(3000);
    pass(10_000);
    expect(isThere()).toBe(true);
    emit(Events.UI_TOOLBAR_SHOW);
    pass(2000);
    emit(Events.UI_TOOLBAR_SHOW);
    pass(2000);
    expect(isThere()).toBe(true);
    pass(1500);
    pass(500);
    expect(isThere()).toBe(false);
  });
});

it('takes a group of buttons out of the way once it has faded', () => {
  const group = (isVisible: boolean) => (
    <ItemGroup isVisible={isVisible} toolbarHeight={48}>
      <Text>Share</Text>
    </ItemGroup>
  );
  const isThere = (afterMs: number) => {
    act(() => jest.advanceTimersByTime(afterMs));
    return screen.queryByText('Share') !== null;
  };
  draw(group(true));
  screen.rerender(group(false));
  expect([isThere(100), isThere(400)]).toEqual([true, false]);
  screen.rerender(group(true));
  expect(isThere(400)).toBe(true);
});
