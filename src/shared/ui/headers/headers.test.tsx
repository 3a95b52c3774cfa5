import { createNavigationContainerRef, NavigationContainer, type ParamListBase } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { getAnimatedStyle, type SharedValue, useSharedValue } from 'react-native-reanimated';
import { globalI18nManager } from '@/core/i18n/manager';
import { standIns } from '@/platform/standIns';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { ExpandableHeader } from './ExpandableHeader';
import { FloatingHeader } from './FloatingHeader';
import { Header, type HeaderProps } from './Header';
import { SearchInputHeaderContent } from './SearchInputHeaderContent';

const buttons = () => screen.queryAllByRole('button').map(({ props }) => props.accessibilityLabel);
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const pass = (milliseconds: number) => act(() => jest.advanceTimersByTime(milliseconds));

beforeEach(async () => {
  await globalI18nManager.init();
  jest.useFakeTimers();
  resetGlobalThrottle();
});
afterEach(() => jest.useRealTimers());

const SAVE = { title: 'Save', onPress: jest.fn() };
const Outer = createNativeStackNavigator();
const Inner = createNativeStackNavigator();
const container = createNavigationContainerRef<ParamListBase>();
let header: HeaderProps = { kind: 'deeper' };
const Screen = () => <Header title="Screen" {...header} />;
const Within = () => (
  <Inner.Navigator>
    <Inner.Screen name="Root" component={Screen} />
    <Inner.Screen name="Detail" component={Screen} />
  </Inner.Navigator>
);

describe('the way back', () => {
  const open = (given: HeaderProps) => {
    header = given;
    draw(
      <NavigationContainer ref={container}>
        <Outer.Navigator>
          <Outer.Screen name="Tabs" component={Within} />
          <Outer.Screen name="Above" component={Within} />
        </Outer.Navigator>
      </NavigationContainer>,
    );
  };

  it.each<{ name: string; header: HeaderProps; shown: readonly string[] }>([
    { name: 'an arrow', header: { kind: 'deeper' }, shown: ['Back'] },
    { name: 'a cross over others', header: { kind: 'over', action: SAVE }, shown: ['Save', 'Close'] },
    { name: 'nothing when told so', header: { kind: 'over', onLeave: null }, shown: [] },
    { name: 'nothing in a tab', header: { kind: 'tab' }, shown: [] },
    { name: 'the words given', header: { kind: 'deeper', leaveTitle: 'Cancel' }, shown: ['Cancel'] },
  ])('is $name above another screen, and nothing below it', ({ header, shown }) => {
    open(header);
    const before = buttons();
    expect(before).toEqual(shown.slice(0, -1));
    act(() => container.navigate('Detail'));
    expect(buttons()).toEqual(shown);
    const name = shown.at(-1);
    if (!name) return;
    press(name);
    pass(500);
    expect(container.getCurrentRoute()?.name).toBe('Root');
    expect(buttons()).toEqual(before);
  });

  it('also leads out of a navigator within another', () => {
    open({ kind: 'deeper' });
    act(() => container.navigate('Above'));
    press('Back');
    expect(container.getRootState()?.routes).toHaveLength(1);
  });

  it('is nothing without a navigator', () => {
    draw(<Header kind="over" title="Alone" />);
    expect(buttons()).toEqual([]);
  });
});

function Stores() {
  const [isSearching, setSearching] = useState(false);
  const [text, setText] = useState('Harbour');
  return (
    <Header
      kind="tab"
      title="Stores"
      action={{ title: 'Find', onPress: () => setSearching(true) }}
      overlay={
        <ExpandableHeader isExpanded={isSearching} onCancel={() => setSearching(false)}>
          <SearchInputHeaderContent searchValue={text} onSearchChange={setText} />
        </ExpandableHeader>
      }
    />
  );
}

it('gives the row to a search and back, with nothing of the other in the way', () => {
  draw(<Stores />);
  expect(buttons()).toEqual(['Find']);
  press('Find');
  pass(500);
  expect(buttons()).toEqual(['Clear', 'Cancel']);
  press('Clear');
  expect(screen.getByPlaceholderText('Search').props.value).toBe('');
  pass(500);
  press('Cancel');
  pass(500);
  expect(buttons()).toEqual(['Find']);
  press('Find');
  pass(500);
  // The phone's own button ends the search, too, and only then leaves the screen.
  act(() => expect(standIns.pressBack()).toBe(true));
  pass(500);
  expect([buttons(), standIns.pressBack()]).toEqual([['Find'], false]);
});

it('offers to search by a photo beside the words', () => {
  const onImageSearch = jest.fn();
  draw(<SearchInputHeaderContent searchValue="Bean" onSearchChange={jest.fn()} onImageSearch={onImageSearch} />);
  expect(buttons()).toEqual(['Clear', 'Search by photo']);
  press('Search by photo');
  expect(onImageSearch).toHaveBeenCalledTimes(1);
});

let scrollY: SharedValue<number> | undefined;
const onPress = jest.fn();
function Floating() {
  scrollY = useSharedValue(0);
  return <FloatingHeader kind="tab" title="Wallet" scrollY={scrollY} action={{ title: 'Add', onPress }} />;
}

it('dissolves as the content moves up, comes back on the way down, and lingers nowhere', () => {
  const scrollTo = (...offsets: readonly number[]) => {
    for (const y of offsets) {
      act(() => scrollY?.set(y));
      pass(16);
    }
  };
  const isTouchable = () => {
    onPress.mockClear();
    pass(500);
    press('Add');
    return onPress.mock.calls.length === 1;
  };
  draw(<Floating />);
  expect(isTouchable()).toBe(true);
  scrollTo(30, 60, 90, 500);
  expect(isTouchable()).toBe(false);
  scrollTo(495);
  expect(isTouchable()).toBe(true);
  scrollTo(300, 0, 20, 80);
  expect(isTouchable()).toBe(false);
});

it.each([
  ['a little down from the top', [40], 1],
  ['a little up further below', [300, 500, 495], 1],
  ['a little down after that', [300, 500, 400, 395, 390, 400], 0],
])('stays half there nowhere: %s', (_, offsets, expected) => {
  draw(<Floating />);
  for (const y of offsets) {
    act(() => scrollY?.set(y));
    pass(16);
  }
  pass(1000);
  const ground = screen.getByTestId('header-ground', { includeHiddenElements: true });
  expect(getAnimatedStyle(ground).opacity).toBeCloseTo(expected, 3);
});

let visibility: SharedValue<number> | undefined;
function Owned({ isSearchActive }: { readonly isSearchActive: boolean }) {
  scrollY = useSharedValue(0);
  visibility = useSharedValue(1);
  const searchBarContent = <OrvikText>Field</OrvikText>;
  return (
    <FloatingHeader
      kind="tab"
      {...{ scrollY, visibility, isSearchActive, searchBarContent }}
      action={{ title: 'Add', onPress }}
    >
      <OrvikText>Chips</OrvikText>
    </FloatingHeader>
  );
}

it('leaves its owner to say when it is there, and what stands below its title', () => {
  const isTouchable = (change: () => void) => {
    onPress.mockClear();
    act(change);
    pass(500);
    press('Add');
    return onPress.mock.calls.length === 1;
  };
  draw(<Owned isSearchActive={false} />);
  expect(isTouchable(() => scrollY?.set(500))).toBe(true);
  expect(isTouchable(() => visibility?.set(0))).toBe(false);
  expect(isTouchable(() => visibility?.set(0.03))).toBe(false);
  expect(isTouchable(() => visibility?.set(1))).toBe(true);
  expect([screen.queryByText('Chips'), screen.queryByText('Field')]).toEqual([expect.anything(), null]);
  screen.rerender(<Owned isSearchActive />);
  expect([screen.queryByText('Chips'), screen.queryByText('Field')]).toEqual([null, expect.anything()]);
});
