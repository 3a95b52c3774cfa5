import { renderHook } from '@testing-library/react-native';
import { getWindowSize } from '@/platform/windowSize';
import { surroundings } from '@/shared/ui/testing/draw';
import { useRoom } from './room';

jest.mock('@/platform/windowSize', () => jest.requireActual('../../platform/windowSize/index'));
const { Dimensions } = jest.requireActual<typeof import('react-native')>('react-native');

it('lays a photo into all that the app draws, though Android tells the window without its bars', () => {
  const told = { width: 390, height: 844 - 76, scale: 3, fontScale: 1 };
  Dimensions.set({ window: told, screen: told });
  const { result } = renderHook(useRoom, { wrapper: surroundings() });
  // From below the header, 47 + 56 points, down to the controls, 120 + 34 points from the lower edge.
  expect(result.current).toMatchObject({ height: 587, middle: { x: 195, y: 396.5 } });
  expect(getWindowSize()).toMatchObject({ width: 390, height: 844 });
});
