/** The widgets under a card: evenly spread, or in rows that scroll sideways where the room is short. */
import { memo, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { calculateWidgetGrid, findLabelSize, WIDGET_LAYOUT } from './layout';
import { WidgetIcon, type WidgetIconProps } from './WidgetIcon';

export interface CardTopWidgetsProps {
  readonly widgets: ReadonlyArray<WidgetIconProps['widget']>;
  /** Given when they did not load. */
  readonly onRetry?: () => void;
}

/** Fills the room that it is given. */
export const CardTopWidgets = memo(function CardTopWidgets({ widgets, onRetry }: CardTopWidgetsProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [room, setRoom] = useState<{ readonly width: number; readonly height: number } | null>(null);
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
        room && widgets.length > 0 && <Grid widgets={widgets} {...room} />
      )}
    </View>
  );
});
CardTopWidgets.displayName = 'CardTopWidgets';

interface GridProps extends Pick<CardTopWidgetsProps, 'widgets'> {
  readonly width: number;
  readonly height: number;
}

function Grid({ widgets, width, height }: GridProps) {
  const labels = widgets.map(({ label }) => label);
  const layout = calculateWidgetGrid(width, height, labels, getFontScale());
  const { columns, widgetWidth, columnGap, needsScroll } = layout;
  const rowWidth = columns * widgetWidth + (columns - 1) * columnGap + 2 * WIDGET_LAYOUT.PADDING;
  // A name is nearer to its own circle than to the one below it.
  const rowGap = WIDGET_LAYOUT.ROW_GAP + (widgetWidth * (1 - WIDGET_LAYOUT.CIRCLE)) / 2;
  const labelSizes = Array.from({ length: Math.ceil(labels.length / columns) }, (_, row) =>
    findLabelSize(labels.slice(row * columns, (row + 1) * columns), widgetWidth, getFontScale()),
  );
  const rows = (
    <View style={[styles.rows, { width: rowWidth, columnGap, rowGap }, !needsScroll && styles.centred]}>
      {widgets.map((widget, index) => (
        <WidgetIcon
          key={widget.id}
          widget={widget}
          size={widgetWidth}
          labelSize={labelSizes[Math.floor(index / columns)]}
        />
      ))}
    </View>
  );
  if (!needsScroll) return rows;
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false}>
      {rows}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  room: { flex: 1 },
  rows: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    padding: WIDGET_LAYOUT.PADDING,
  },
  centred: { alignSelf: 'center' },
  failure: { alignItems: 'center' },
  reason: { textAlign: 'center' },
});
