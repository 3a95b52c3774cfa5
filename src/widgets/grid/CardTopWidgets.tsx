/** The widgets under a card: evenly spread, or in rows that scroll sideways where the room is short. */
import { memo, type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { AdaptiveWidgetGrid } from './AdaptiveWidgetGrid';
import { calculateWidgetGrid, findLabelSize, getLabelWidth, WIDGET_LAYOUT, type WidgetGridLayout } from './layout';
import { WidgetIcon, type WidgetIconProps } from './WidgetIcon';

export interface CardTopWidgetsProps {
  readonly widgets: ReadonlyArray<WidgetIconProps['widget']>;
  /** Given when they did not load. */
  readonly onRetry?: () => void;
  /** In place of what the widget itself offers to a long press. */
  readonly onWidgetLongPress?: WidgetIconProps['onLongPress'];
  /** Stands at the end of the room, and gives its own up where widgets would scroll away for it. */
  readonly below?: { readonly leastHeight: number; readonly content: ReactNode };
}

/** Fills the room that it is given. */
export const CardTopWidgets = memo(function CardTopWidgets({
  widgets,
  onRetry,
  onWidgetLongPress,
  below,
}: CardTopWidgetsProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [room, setRoom] = useState<{ readonly width: number; readonly height: number } | null>(null);
  const [belowHeight, setBelowHeight] = useState(0);
  const labels = widgets.map(({ label }) => label);
  const layOut = (height: number) => room && calculateWidgetGrid(room.width, height, labels, getFontScale());
  const left = room && below ? room.height - Math.max(below.leastHeight, belowHeight) : 0;
  const beside = left >= WIDGET_LAYOUT.LEAST_HEIGHT ? layOut(left) : null;
  const alone = !beside || beside.needsScroll ? layOut(room?.height ?? 0) : null;
  const isCrowded = !beside || (beside.needsScroll && !alone?.needsScroll);
  const layout = isCrowded ? alone : (beside ?? alone);
  return (
    <View
      style={styles.room}
      // Under another screen a browser gives it none; the widgets stay as they are.
      onLayout={({ nativeEvent: { layout } }) => layout.width > 0 && setRoom(layout)}
    >
      {onRetry && widgets.length === 0 ? (
        <View style={[styles.failure, { gap: spacing.md, paddingHorizontal: spacing.xl, paddingTop: spacing.md }]}>
          <OrvikText size="body2" color="secondary" style={styles.reason}>
            {t('widgets.loadFailed')}
          </OrvikText>
          <OrvikButton variant="outline" title={t('buttons.retry')} onPress={onRetry} />
        </View>
      ) : (
        layout && widgets.length > 0 && <Grid {...{ widgets, labels, layout, onWidgetLongPress }} />
      )}
      {below && !isCrowded ? (
        <View
          onLayout={({ nativeEvent }) => setBelowHeight(nativeEvent.layout.height)}
          style={[styles.below, { minHeight: below.leastHeight, paddingBottom: spacing.md }]}
        >
          {below.content}
        </View>
      ) : null}
    </View>
  );
});
CardTopWidgets.displayName = 'CardTopWidgets';

interface GridProps extends Pick<CardTopWidgetsProps, 'widgets' | 'onWidgetLongPress'> {
  readonly labels: readonly string[];
  readonly layout: WidgetGridLayout;
}

function Grid({ widgets, labels, layout, onWidgetLongPress }: GridProps) {
  const labelWidth = getLabelWidth(layout);
  const labelSize = findLabelSize(labels, labelWidth, getFontScale(), layout.labelLines);
  return (
    <AdaptiveWidgetGrid
      items={widgets}
      layout={layout}
      keyOf={({ id }) => id}
      renderItem={(widget, size) => (
        <WidgetIcon widget={widget} onLongPress={onWidgetLongPress} {...{ size, labelWidth, labelSize }} />
      )}
    />
  );
}

const styles = StyleSheet.create({
  room: { flex: 1 },
  below: { position: 'absolute', bottom: 0, left: 0, right: 0, justifyContent: 'center' },
  failure: { alignItems: 'center' },
  reason: { textAlign: 'center' },
});
