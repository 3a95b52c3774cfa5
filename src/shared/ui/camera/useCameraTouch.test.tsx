import { renderHook } from '@testing-library/react-native';
import { useCameraTouch } from './useCameraTouch';

it.each([
  { minZoom: 1.04, maxZoom: 10 },
  { minZoom: 7.96, maxZoom: 7.96 },
])('asks no camera for a zoom outside of $minZoom to $maxZoom', (range) => {
  const device = { id: '0', side: 'back', canFocus: true, hasLight: false, ...range } as const;
  const { result } = renderHook(() => useCameraTouch(device, () => undefined));
  expect(result.current.zoom.value).toBe(range.minZoom);
});
