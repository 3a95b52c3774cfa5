import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface BlurViewProps {
  /** The material: "light", "dark" or one of iOS' own names, such as "systemUltraThinMaterialDark". */
  readonly blurType: string;
  /** From 0 to 100. */
  readonly blurAmount: number;
  /** Laid over the blurred picture. */
  readonly overlayColor?: string;
  /** Shown in place of both to people who want less transparency. */
  readonly solidColor?: string;
  readonly style?: StyleProp<ViewStyle>;
  readonly testID?: string;
  readonly children?: ReactNode;
}
