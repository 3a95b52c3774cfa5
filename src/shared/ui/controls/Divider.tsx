import { StyleSheet, View, type ViewProps } from 'react-native';
import type { Palette } from '@/shared/ui/theme/palettes';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface DividerProps extends ViewProps {
  readonly direction?: 'horizontal' | 'vertical';
  readonly thickness?: number;
  /** One of the theme's border colours, or any colour. */
  readonly color?: keyof Palette['border'] | (string & {});
}

/** A hairline between two things. */
export function Divider({
  direction = 'horizontal',
  thickness = StyleSheet.hairlineWidth,
  color = 'primary',
  style,
  ...rest
}: DividerProps) {
  const borders: Readonly<Partial<Record<string, string>>> = useTheme().colors.border;
  const borderColor = Object.hasOwn(borders, color) ? borders[color] : color;
  // A border stays where people have the system replace all colours; a filled line would have that of the ground.
  const line =
    direction === 'vertical'
      ? ({ borderLeftWidth: thickness, alignSelf: 'stretch' } as const)
      : { borderTopWidth: thickness };
  return <View {...rest} style={[line, { borderColor }, style]} />;
}
