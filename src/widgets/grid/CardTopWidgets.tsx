/** The widgets under a card: evenly spread, or in rows that scroll sideways where the room is short. */
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { AdaptiveWidgetGrid } from './AdaptiveWidgetGrid';
import { calculateWidgetGrid, findLabelSize } from './layout';
import { WidgetIcon, type WidgetIconProps } from './WidgetIcon';

export interface CardTopWidgetsProps {
  readonly widgets: ReadonlyArray<WidgetIconProps['widget']>;
  /** Given when they did not load. */
  readonly onRetry?: () => void;
  /** In place of what the widget itself offers to a long press. */
  readonly onWidgetLongPress?: WidgetIconProps['onLongPress'];
}

/** Fills the room that it is given. */
export const CardTopWidgets = memo(function CardTopWidgets({
  widgets,
  onRetry,
  onWidgetLongPress,
}: CardTopWidgetsProps) {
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
        room && widgets.length > 0 && <Grid widgets={widgets} onWidgetLongPress={onWidgetLongPress} {...room} />
      )}
    </View>
  );
});
CardTopWidgets.displayName = 'CardTopWidgets';

interface GridProps extends Pick<CardTopWidgetsProps, 'widgets' | 'onWidgetLongPress'> {
  readonly width: number;
  readonly height: number;
}

function Grid({ widgets, onWidgetLongPress, width, height }: GridProps) {
  const labels = widgets.map(({ label }) => label);
  const layout = calculateWidgetGrid(width, height, labels, getFontScale());
  const { columns, widgetWidth } = layout;
  const labelSizes = Array.from({ length: Math.ceil(labels.length / columns) }, (_, row) =>
    findLabelSize(labels.slice(row * columns, (row + 1) * columns), widgetWidth, getFontScale()),
  );
  return (
    <AdaptiveWidgetGrid
      items={widgets}
      layout={layout}
      keyOf={({ id }) => id}
      renderItem={(widget, size, index) => (
        <WidgetIcon
          widget={widget}
          size={size}
          labelSize={labelSizes[Math.floor(index / columns)]}
          onLongPress={onWidgetLongPress}
        />
      )}
    />
  );
}

const styles = StyleSheet.create({
  room: { flex: 1 },
  failure: { alignItems: 'center' },
  reason: { textAlign: 'center' },
});
