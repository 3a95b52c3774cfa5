import { memo, type ReactNode, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { ClipPath, Defs, G, LinearGradient, Path, Rect, Stop } from 'react-native-svg';
import { darken, getContrastColor } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { OFFER_BORDER_RADIUS_KEY } from '../cardMeasures';
import { perforation, TICKET_CUTOUT_RADIUS, ticketPath } from './ticketPath';

interface TicketShapeProps {
  readonly width: number;
  readonly height: number;
  /** From the bottom to the tear line. */
  readonly stub: number;
  readonly fill: string;
  /** Shades the part that is torn off. */
  readonly hasShade?: boolean;
  readonly children?: ReactNode;
}

const DASH = { width: 6, height: 3, spacing: 12 };

/** Whatever lies behind the ticket shows through its notches. */
export const TicketShape = memo(function TicketShape({
  width,
  height,
  stub,
  fill,
  hasShade,
  children,
}: TicketShapeProps) {
  const { colors, borderRadius } = useTheme();
  const id = useId();
  const tear = height - stub;
  const outline = ticketPath({
    width,
    height,
    borderRadius: borderRadius[OFFER_BORDER_RADIUS_KEY],
    cutoutRadius: TICKET_CUTOUT_RADIUS,
    tear,
  });
  const shade = getContrastColor(fill) === '#000000' ? darken(fill, 0.65) : '#000000';
  return (
    <View style={{ width, height }}>
      <Svg width={width} height={height} style={FIXED_POSITION}>
        <Defs>
          <ClipPath id={`${id}-outline`}>
            <Path d={outline} />
          </ClipPath>
          <LinearGradient id={`${id}-shade`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor={shade} stopOpacity={0} />
            <Stop offset="0.4" stopColor={shade} stopOpacity={0.1} />
            <Stop offset="1" stopColor={shade} stopOpacity={0.25} />
          </LinearGradient>
        </Defs>
        <Path d={outline} fill={fill} />
        {hasShade ? (
          <G clipPath={`url(#${id}-outline)`}>
            <Rect x={0} y={tear} width={width} height={stub} fill={`url(#${id}-shade)`} />
          </G>
        ) : null}
        {perforation(width, TICKET_CUTOUT_RADIUS, DASH.spacing).map((middle) => (
          <Rect
            key={middle}
            x={middle - DASH.width / 2}
            y={tear - DASH.height / 2}
            width={DASH.width}
            height={DASH.height}
            rx={DASH.height / 2}
            fill={colors.background.tertiary}
          />
        ))}
      </Svg>
      <View pointerEvents="box-none" style={styles.content}>
        {children}
      </View>
    </View>
  );
});
TicketShape.displayName = 'TicketShape';

const styles = StyleSheet.create({ content: { flex: 1 } });
