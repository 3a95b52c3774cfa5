/** How many tickets a row stands for, on a small ticket. */
import { View } from 'react-native';
import Svg, { Path, Text } from 'react-native-svg';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { ticketPath } from './ticketPath';

const HEIGHT = 30;
const widthFor = (count: number): number => (count < 10 ? 24 : count < 100 ? 32 : 38);

export function TicketCountBadge({ count, color }: { readonly count: number; readonly color: string }) {
  const { fontSize } = useTheme();
  const width = widthFor(count);
  const outline = ticketPath({ width, height: HEIGHT, borderRadius: 3, cutoutRadius: 2, tear: 20 });
  return (
    <View accessibilityLabel={`× ${count}`}>
      {/* The line is as much outside of the path as inside. */}
      <Svg width={width} height={HEIGHT} viewBox={`-0.5 -0.5 ${width + 1} ${HEIGHT + 1}`}>
        <Path d={outline} stroke={color} strokeWidth={1} fill="none" />
        <Text
          x={width / 2}
          y={HEIGHT / 2}
          dy="0.35em"
          textAnchor="middle"
          fontSize={fontSize.caption2}
          fontWeight="bold"
          fill={color}
        >
          {count}
        </Text>
      </Svg>
    </View>
  );
}
