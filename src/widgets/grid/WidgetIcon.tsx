/** One widget: its circle, its badge and its name. A tap runs it. */
import { memo, useReducer } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useTouchFeedback } from '@/shared/ui/motion/useTouchFeedback';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import type { ColorName } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FONT_SIZE } from '@/shared/ui/theme/tokens';
import type { BaseWidget } from '../baseWidget';
import type { WifiConnection } from '../wifi/wifiWidget';
import { IconFace } from './IconFace';
import { formatIconValue } from './iconValue';
import { countLabelLines, WIDGET_LAYOUT } from './layout';
import { WidgetBadge } from './WidgetBadge';
import { WifiFace } from './WifiFace';

export interface WidgetIconProps {
  readonly widget: Pick<
    BaseWidget,
    'id' | 'label' | 'iconConfig' | 'duoIconConfig' | 'value' | 'badge' | 'onPress' | 'onLongPress'
  > & { readonly kind?: string; readonly hasOptions?: boolean; readonly connection?: WifiConnection };
  readonly size?: number;
  /** Those of all names beside it. */
  readonly labelWidth?: number;
  readonly labelSize?: number;
  readonly color?: ColorName;
  /** In a toolbar an icon stands alone on its pill. */
  readonly variant?: 'default' | 'toolbar';
  /** Screen readers hear the name in any case. */
  readonly showLabel?: boolean;
  /** In place of what the widget itself offers. */
  readonly onLongPress?: (widget: WidgetIconProps['widget']) => void;
}

const NO_ICON = { props: {} };

export const WidgetIcon = memo(function WidgetIcon({
  widget,
  size = WIDGET_LAYOUT.SIZE_MIN,
  labelWidth = size,
  labelSize = FONT_SIZE.caption2,
  color,
  variant = 'default',
  showLabel = variant === 'default',
  onLongPress,
}: WidgetIconProps) {
  const { colors } = useTheme();
  const { label, badge } = widget;
  const name = useName(widget);
  useChanges(widget.id);

  const touch = useTouchFeedback({ onPress: () => void widget.onPress(), enableFrameMeasurement: false });
  const handleLongPress = () => {
    if (onLongPress) {
      onLongPress(widget);
      return;
    }
    void widget.onLongPress();
    // Somebody's finger is slow, and wants what a tap brings.
    if (!widget.hasOptions) touch.handlePress();
  };
  const isInToolbar = variant === 'toolbar';
  const diameter = isInToolbar ? size : Math.round(size * WIDGET_LAYOUT.CIRCLE);
  const backgroundColor = isInToolbar ? 'transparent' : colors.background.elevated;
  return (
    <View style={{ width: size }}>
      {/* The button lies over what it shows: its name says the same in an order that can be listened to. */}
      <View pointerEvents="none" aria-hidden style={[styles.cell, { gap: showLabel ? (size - diameter) / 2 : 0 }]}>
        <Animated.View style={touch.animatedStyle}>
          <View
            style={[styles.circle, { width: diameter, height: diameter, borderRadius: diameter / 2, backgroundColor }]}
          >
            {widget.connection ? (
              <WifiFace {...widget.connection} color={color} diameter={diameter} />
            ) : (
              <IconFace
                icon={widget.iconConfig ?? NO_ICON}
                duoIcon={widget.duoIconConfig}
                value={widget.value}
                color={color}
                diameter={diameter}
              />
            )}
          </View>
          <WidgetBadge badge={badge} />
        </Animated.View>
        {showLabel && (
          <OrvikText
            size={labelSize}
            numberOfLines={countLabelLines(label, labelWidth, getFontScale())}
            adjustsFontSizeToFit
            minimumFontScale={WIDGET_LAYOUT.LEAST_LABEL / labelSize}
            // A browser would hold a single line to the width of its circle.
            style={[styles.label, { width: labelWidth, maxWidth: labelWidth }]}
          >
            {label}
          </OrvikText>
        )}
      </View>
      <Pressable
        onPressIn={touch.handlePressIn}
        onPressOut={touch.handlePressOut}
        onPress={touch.handlePress}
        onLongPress={handleLongPress}
        accessibilityRole="button"
        accessibilityLabel={name}
        style={FIXED_POSITION}
      />
    </View>
  );
});
WidgetIcon.displayName = 'WidgetIcon';

/** It says what the badge shows, too. */
function useName({ kind, label, value, badge }: WidgetIconProps['widget']): string {
  const { t } = useTranslation();
  const title = value === undefined ? label : listTexts(label, `${formatIconValue(value)}`);
  const unread = badge?.unread;
  if (unread === 0) return t('widgets.somethingNew', { label: title });
  const count = unread ?? badge?.valid;
  if (!count) return title;
  // What lies in a bag, the person has put there.
  return unread && kind !== 'bag' ? t('widgets.unread', { label: title, count }) : listTexts(title, `${count}`);
}

/** The widget stays the same object while its badge, its value and its name change. */
function useChanges(widgetId: string): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const handle = (change: { readonly widgetId: string }) => {
    if (change.widgetId === widgetId) redraw();
  };
  useEventSubscription(Events.WIDGET_BADGE_UPDATED, handle, [widgetId]);
  useEventSubscription(Events.WIDGET_STATE_CHANGED, handle, [widgetId]);
}

const styles = StyleSheet.create({
  cell: { alignItems: 'center' },
  circle: { alignItems: 'center', justifyContent: 'center' },
  label: { textAlign: 'center' },
});
