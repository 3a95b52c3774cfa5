/** The outline of a paper ticket, with what is printed on it. Whatever lies behind it shows through its notches. */
import { memo, type ReactNode, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { ClipPath, Defs, G, LinearGradient, Path, Rect, Stop } from 'react-native-svg';
import { darken, getContrastColor } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useBrandMasterId, useInstanceId, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { perforation, ticketPath } from './ticketPath';

interface TicketShapeProps {
  readonly width: number;
  readonly height: number;
  /** The brand's, where there is one, unless given. */
  readonly backgroundColor?: string;
  readonly borderRadius?: number;
  readonly cutoutRadius?: number;
  /** Where it is torn: a share of the height, from the top. */
  readonly cutoutPosition?: number;
  /** Of the dashes along the tear line. */
  readonly holeColor?: string;
  /** Below the tear line. */
  readonly bottomFill?: string;
  /** Shades the part that is torn off, in place of a fill of its own. */
  readonly bottomGradient?: boolean;
  readonly showPerforation?: boolean;
  readonly perforationHeight?: number;
  readonly perforationWidth?: number;
  /** From the middle of one dash to that of the next. */
  readonly perforationSpacing?: number;
  readonly children?: ReactNode;
}

const BLACK = '#000000';

function useOwnFill(): string {
  const { background } = useTheme().colors;
  const isBranded = [useBrandMasterId(), useInstanceId()].some(Boolean);
  return isBranded ? background.brand : background.primary;
}

export const TicketShape = memo(function TicketShape({
  width,
  height,
  backgroundColor,
  borderRadius = 16,
  cutoutRadius = 10,
  cutoutPosition = 0.58,
  holeColor,
  bottomFill,
  bottomGradient = false,
  showPerforation = true,
  perforationHeight = 3,
  perforationWidth = 6,
  perforationSpacing = 12,
  children,
}: TicketShapeProps) {
  const { colors } = useTheme();
  const id = useId();
  const ownFill = useOwnFill();
  const fill = backgroundColor ?? ownFill;
  const tear = height * cutoutPosition;
  const shade = getContrastColor(fill) === BLACK ? darken(fill, 0.65) : BLACK;
  const below = bottomGradient ? `url(#${id}-shade)` : bottomFill;
  return (
    <View style={{ width, height }}>
      <Svg width={width} height={height} style={FIXED_POSITION}>
        <Defs>
          <ClipPath id={`${id}-outline`}>
            <Path d={ticketPath({ width, height, borderRadius, cutoutRadius, tear })} />
          </ClipPath>
          <LinearGradient id={`${id}-shade`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor={shade} stopOpacity={0} />
            <Stop offset="0.4" stopColor={shade} stopOpacity={0.1} />
            <Stop offset="1" stopColor={shade} stopOpacity={0.25} />
          </LinearGradient>
        </Defs>
        <G clipPath={`url(#${id}-outline)`}>
          <Rect width={width} height={height} fill={fill} />
          {below ? <Rect y={tear} width={width} height={height - tear} fill={below} /> : null}
        </G>
        {showPerforation
          ? perforation(width, cutoutRadius, perforationSpacing).map((middle) => (
              <Rect
                key={middle}
                x={middle - perforationWidth / 2}
                y={tear - perforationHeight / 2}
                width={perforationWidth}
                height={perforationHeight}
                rx={perforationHeight / 2}
                fill={holeColor ?? colors.background.tertiary}
              />
            ))
          : null}
      </Svg>
      <View pointerEvents="box-none" style={styles.content}>
        {children}
      </View>
    </View>
  );
});
TicketShape.displayName = 'TicketShape';

const styles = StyleSheet.create({ content: { flex: 1 } });
