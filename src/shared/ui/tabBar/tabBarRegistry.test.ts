import type { SharedValue } from 'react-native-reanimated';
import { tabBarRegistry } from './tabBarRegistry';

const offset = () => ({ value: 0 }) as SharedValue<number>;

beforeEach(() => tabBarRegistry.__reset());

it('shows the bar of the screen that registered last, until that one leaves', () => {
  const [wallet, library] = [offset(), offset()];
  expect(tabBarRegistry.getSnapshot().isVisible).toBe(false);
  tabBarRegistry.registerHub('wallet', wallet);
  tabBarRegistry.registerHub('library', library);
  tabBarRegistry.clearHub('wallet');
  expect(tabBarRegistry.getSnapshot()).toMatchObject({ isVisible: true, scrollOffset: library });
  tabBarRegistry.clearHub('library');
  expect(tabBarRegistry.getSnapshot()).toMatchObject({ isVisible: false, scrollOffset: null });
});

it('stays away until everybody who hid it has let go', () => {
  tabBarRegistry.registerHub('wallet', offset());
  tabBarRegistry.suppress('morph');
  tabBarRegistry.suppress('morph');
  tabBarRegistry.suppress('other');
  tabBarRegistry.unsuppress('morph');
  expect(tabBarRegistry.getSnapshot().isVisible).toBe(false);
  tabBarRegistry.unsuppress('other');
  expect(tabBarRegistry.getSnapshot().isVisible).toBe(true);
});

it('tells listeners of changes only', () => {
  const listener = jest.fn();
  const stop = tabBarRegistry.subscribe(listener);
  const scrolled = offset();
  tabBarRegistry.registerHub('wallet', scrolled);
  tabBarRegistry.registerHub('wallet', scrolled);
  tabBarRegistry.setSearchPillActive(true);
  tabBarRegistry.setSearchPillActive(true);
  expect(listener).toHaveBeenCalledTimes(2);
  stop();
  tabBarRegistry.setSearchPillActive(false);
  expect(listener).toHaveBeenCalledTimes(2);
});
