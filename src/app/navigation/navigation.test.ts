import { getFocusedRouteName, isNavigatorRoot } from './focusedRoute';
import { buildWidgetScreenOptions } from './screenOptions';

describe('the focused route', () => {
  const route = (name: string, ...inner: object[]) => ({
    name,
    ...(inner.length > 0 && { state: { index: inner.length - 1, routes: inner } }),
  });
  it.each([
    { state: undefined, name: undefined, root: false },
    { state: { routes: [route('MainApp')] }, name: 'MainApp', root: true },
    {
      state: { index: 0, routes: [route('MainApp', route('Wallet', route('CardsList')))] },
      name: 'CardsList',
      root: true,
    },
    {
      state: { index: 0, routes: [route('MainApp', route('Library', route('CardLibrary')))] },
      name: 'CardLibrary',
      root: false,
    },
    {
      state: { index: 1, routes: [route('MainApp'), route('BrowserScreen', route('Page'))] },
      name: 'BrowserScreen',
      root: false,
    },
  ])('is $name', ({ state, name, root }) => {
    const focused = getFocusedRouteName(state as Parameters<typeof getFocusedRouteName>[0]);
    expect(focused).toBe(name);
    expect(isNavigatorRoot(focused)).toBe(root);
  });
});

describe("a widget's screen", () => {
  const browser = {
    presentation: 'card',
    animation: (presentation?: string) => (presentation === 'modal' ? 'slide_from_bottom' : 'slide_from_right'),
    gestureEnabled: (presentation?: string) => presentation !== 'modal',
    fullScreenGestureEnabled: false,
    backgroundColor: 'transparent',
  } as const;

  it.each([
    { params: undefined, expected: { presentation: 'card', animation: 'slide_from_right', gestureEnabled: true } },
    {
      params: { options: { presentation: 'modal' } },
      expected: { presentation: 'modal', animation: 'slide_from_bottom', gestureEnabled: false },
    },
    {
      params: { options: { presentation: 'modal', animation: 'fade', gestureEnabled: true } },
      expected: { presentation: 'modal', animation: 'fade', gestureEnabled: true },
    },
    {
      params: { style: { light: { background: '#FFFFFF' } } },
      expected: { contentStyle: { backgroundColor: 'transparent' } },
    },
    {
      params: { style: { dark: { background: '#101010' } } },
      expected: { contentStyle: { backgroundColor: '#101010' } },
    },
  ] as const)('takes what the widget says over the usual: %j', ({ params, expected }) => {
    expect(buildWidgetScreenOptions(params, 'dark', browser)).toMatchObject(expected);
  });
});
