/** A row of segments, one of which is chosen. The caller keeps the choice. */
import { Fragment } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { feel } from '@/core/events/feel';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { toReadablePair } from '@/shared/ui/theme/colors';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { type ControlColor, resolveColorVariant } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FontSizeKey } from '@/shared/ui/theme/tokens';
import { Divider } from './Divider';

interface SegmentOption<Id> {
  readonly id: Id;
  readonly label?: string;
  readonly icon?: { readonly name: string; readonly type?: string; readonly position?: 'left' | 'right' };
}

interface OrvikSegmentedControlProps<Id> {
  readonly options: readonly SegmentOption<Id>[];
  readonly value?: Id;
  readonly onChange?: (id: Id) => void;
  readonly disabled?: boolean;
  readonly color?: ControlColor;
  readonly textSize?: FontSizeKey;
  readonly style?: StyleProp<ViewStyle>;
  readonly segmentStyle?: StyleProp<ViewStyle>;
  readonly selectedSegmentStyle?: StyleProp<ViewStyle>;
  readonly dividerStyle?: StyleProp<ViewStyle>;
  readonly testID?: string;
}

export function OrvikSegmentedControl<Id>({
  options,
  value,
  onChange,
  disabled = false,
  color = 'primary',
  textSize = 'body1',
  style,
  segmentStyle,
  selectedSegmentStyle,
  dividerStyle,
  testID,
}: OrvikSegmentedControlProps<Id>) {
  const { colors, spacing, size, borderRadius } = useTheme();
  const { fill, onFill } = resolveColorVariant(colors, color);
  const selected = toReadablePair(fill, onFill);
  const chosen = options.findIndex(({ id }) => id === value);

  const choose = (id: Id) => {
    if (id === value) return;
    feel('impactLight');
    onChange?.(id);
  };

  return (
    <View
      accessibilityRole="radiogroup"
      testID={testID}
      style={[
        styles.strip,
        {
          backgroundColor: colors.background.secondary,
          borderColor: colors.border.primary,
          borderRadius: borderRadius.xs,
        },
        style,
      ]}
    >
      {options.map(({ id, label, icon }, index) => {
        const isSelected = index === chosen;
        const ink = isSelected ? selected.onFill : 'secondary';
        const glyph = icon ? <OrvikIcon name={icon.name} type={icon.type} size={textSize} color={ink} /> : null;
        return (
          <Fragment key={String(id)}>
            {index > 0 ? (
              <Divider
                direction="vertical"
                color={isSelected || index - 1 === chosen ? 'transparent' : 'secondary'}
                style={dividerStyle}
              />
            ) : null}
            <Pressable
              accessibilityRole="radio"
              accessibilityLabel={label || icon?.name}
              aria-checked={isSelected}
              disabled={disabled}
              onPress={() => choose(id)}
              testID={testID && `${testID}-${id}`}
              style={[
                FLEX_ROW_CENTER,
                styles.segment,
                {
                  gap: spacing.xs,
                  minWidth: size.minHeight,
                  minHeight: size.minHeight,
                  paddingVertical: spacing.sm,
                  paddingHorizontal: spacing.md,
                },
                segmentStyle,
                isSelected && [{ backgroundColor: selected.fill }, selectedSegmentStyle],
                disabled && styles.disabled,
              ]}
            >
              {icon?.position === 'right' ? null : glyph}
              {label ? (
                <OrvikText
                  size={textSize}
                  color={ink}
                  numberOfLines={1}
                  adjustsFontSizeToFit
                  minimumFontScale={0.7}
                  style={styles.label}
                >
                  {label}
                </OrvikText>
              ) : null}
              {icon?.position === 'right' ? glyph : null}
            </Pressable>
          </Fragment>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { flexDirection: 'row', alignItems: 'stretch', borderWidth: 1, overflow: 'hidden' },
  segment: { flex: 1 },
  label: { flexShrink: 1 },
  disabled: { opacity: 0.5 },
});
