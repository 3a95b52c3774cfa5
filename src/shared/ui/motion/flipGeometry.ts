/** Which way a two-faced view turns, and where its faces stand on the way. */
import type { NativeSyntheticEvent } from 'react-native';

/** How far away the eye is. */
export const PERSPECTIVE = 1150;

/** 1 sends the right edge away from the eye, -1 the left one. */
export type FlipDirection = 1 | -1;

/** Where the window was touched; callers without a touch pass nothing. */
export type FlipTouch = Pick<NativeSyntheticEvent<{ readonly pageX?: number; readonly pageY?: number }>, 'nativeEvent'>;

interface FlipRequest {
  readonly touch?: FlipTouch;
  readonly containerWidth?: number;
  /** 1 while the view is turned for landscape right, -1 for landscape left. */
  readonly orientationAngle?: number;
  readonly window: { readonly width: number; readonly height: number };
}

/** The side that was touched goes away from the eye, as with a card on a table. */
export function resolveDirection({ touch, containerWidth, orientationAngle, window }: FlipRequest): FlipDirection {
  if (!touch?.nativeEvent || !containerWidth || containerWidth <= 0) return 1;
  const { pageX = window.width, pageY } = touch.nativeEvent;
  const [middleX, middleY] = [window.width / 2, window.height / 2];
  if (orientationAngle === 1) return (pageY ?? 0) > middleY ? -1 : 1;
  if (orientationAngle === -1) return (pageY ?? window.height) < middleY ? -1 : 1;
  return pageX < middleX ? -1 : 1;
}

/** Degrees of the front about the vertical axis: while it is shown, and when the back is. The back is half a turn ahead. */
export function getRotateRange(isToBack: boolean, direction: number): [number, number] {
  'worklet';
  return (direction === 1) === isToBack ? [0, 180] : [360, 180];
}
