import { createStaticNavigation, useNavigation } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, screen } from '@testing-library/react-native';
import type { SharedValue } from 'react-native-reanimated';
import { standIns } from '@/platform/standIns';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { draw } from '@/shared/ui/testing/draw';
import { useReattachOnFocusAndResume } from './useReattach';
import { useScreenBackHandler } from './useScreenBackHandler';

let navigation: { navigate: (name: string) => void };
let tick: SharedValue<number>;

function List() {
  navigation = useNavigation();
  tick = useReattachOnFocusAndResume();
  useScreenBackHandler();
  return <OrvikText>list</OrvikText>;
}

const onBack = jest.fn();

function Editor() {
  useScreenBackHandler({ onBack });
  return <OrvikText>editor</OrvikText>;
}

function Detail() {
  useScreenBackHandler();
  return <OrvikText>detail</OrvikText>;
}

const Navigation = createStaticNavigation(createNativeStackNavigator({ screens: { List, Detail, Editor } }));
const press = () => act(() => void expect(standIns.pressBack()).toBe(true));
const open = (name: string) => act(() => navigation.navigate(name));

afterEach(() => standIns.reset());

it('goes back one screen, stays on the last, and lets a screen decide for itself', () => {
  draw(<Navigation />);
  expect(tick.value).toBe(1);
  open('Detail');
  press();
  expect(screen.queryByText('detail')).toBeNull();
  expect(tick.value).toBe(2);
  press();
  expect(screen.getByText('list')).toBeTruthy();

  open('Editor');
  press();
  expect(screen.getByText('editor')).toBeTruthy();
  expect(onBack).toHaveBeenCalledTimes(1);

  act(() => {
    standIns.sendToBackground();
    standIns.bringToForeground();
  });
  expect(tick.value).toBe(3);
});
