import type { ReactElement } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

interface MovingPictureProps {
  readonly uri: string;
  /** Holds the picture that it has come to. */
  readonly isPaused?: boolean;
  /** Something of it can be seen from now on. */
  readonly onShown?: () => void;
  readonly style?: StyleProp<ViewStyle>;
}

/**
 * A film that is a picture: silent, without end and without controls. Each takes a player of the phone, so only
 * what is in sight gets one.
 */
export type MovingPictureView = (props: MovingPictureProps) => ReactElement;
