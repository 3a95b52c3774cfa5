/** A row of a section: what was chosen, with a sign or a picture and its price, or what can still be added. */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface SectionRowProps {
  /** None for what can be added: it is quieter than what was chosen. */
  readonly icon?: Pick<IconDescription, 'name' | 'type'>;
  /** In place of the icon. */
  readonly image?: string;
  readonly title: string;
  /** Stands behind the title, quieter. */
  readonly subtitle?: string;
  readonly lines?: ReadonlyArray<string | undefined>;
  /** What the person has said to it. */
  readonly note?: string;
  /** What a press is for, where that isn't plain. */
  readonly invitation?: string;
  readonly warning?: string;
  readonly value?: string;
  readonly valueNote?: string;
  readonly disabled?: boolean;
  /** None where there is only something to read. */
  readonly onPress?: () => unknown;
  /** Below the value, with a press of its own. */
  readonly children?: ReactNode;
}

export function SectionRow({
  icon,
  image,
  title,
  subtitle,
  lines = [],
  note,
  invitation,
  warning,
  value,
  valueNote,
  ...rest
}: SectionRowProps) {
  const { disabled, onPress, children } = rest;
  const { colors, spacing, size, isNarrow } = useTheme();
  const hasSign = Boolean(image || icon);
  // Beside its sign a narrow window would break a title within its words.
  const isStacked = isNarrow && hasSign;
  const press = useGuardedCallback(onPress, { disabled });
  return (
    <View>
      <Pressable
        accessibilityRole={onPress && 'button'}
        tabIndex={onPress ? undefined : -1}
        disabled={disabled || !onPress}
        onPress={press}
        style={({ pressed }) => [
          !isStacked && styles.row,
          { gap: spacing.md, padding: spacing.md, minHeight: hasSign ? size.m64 : size.m48 },
          pressed && styles.pressed,
        ]}
      >
        {hasSign ? (
          <View
            style={[
              styles.badge,
              { width: size.m40, height: size.m40, borderRadius: size.m20 },
              { backgroundColor: colors.background.secondary },
            ]}
          >
            {image ? (
              <CachedImage source={{ uri: image }} resizeMode="contain" accessible={false} style={styles.filling} />
            ) : icon ? (
              <OrvikIcon {...icon} size="title2" color="secondary" />
            ) : null}
          </View>
        ) : null}
        <View style={[!isStacked && styles.fill, { gap: spacing.xxs }]}>
          <OrvikText weight={hasSign ? '600' : 'normal'}>
            {title}
            {subtitle ? (
              <OrvikText nested size="caption1" color="tertiary" weight="normal">
                {`   ${subtitle}`}
              </OrvikText>
            ) : null}
          </OrvikText>
          {lines.filter(Boolean).map((line) => (
            <OrvikText key={line} size="caption1" color="tertiary">
              {line}
            </OrvikText>
          ))}
          {note ? (
            <View style={[styles.row, { gap: spacing.xs }]}>
              <OrvikIcon name="note" type="material" size="caption1" color="tertiary" />
              <OrvikText size="caption1" color="tertiary" style={styles.fill}>
                {note}
              </OrvikText>
            </View>
          ) : null}
          {invitation ? (
            <OrvikText size="caption1" color="secondary">
              {invitation}
            </OrvikText>
          ) : null}
          {warning ? (
            <OrvikText size="caption1" weight="bold" color="error">
              {warning}
            </OrvikText>
          ) : null}
        </View>
        {value ? (
          <View style={styles.end}>
            <OrvikText weight="bold" style={styles.figures}>
              {value}
            </OrvikText>
            {valueNote ? (
              <OrvikText size="tip1" color="tertiary">
                {valueNote}
              </OrvikText>
            ) : null}
          </View>
        ) : onPress && !isStacked ? (
          <OrvikIcon name="chevron_right" type="material" size="title2" color="tertiary" />
        ) : null}
      </Pressable>
      {children ? (
        <View style={[styles.end, { paddingHorizontal: spacing.md, paddingBottom: spacing.md }]}>{children}</View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  pressed: { opacity: 0.7 },
  badge: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  filling: { width: '100%', height: '100%' },
  end: { alignItems: 'flex-end' },
  figures: { fontVariant: ['tabular-nums'] },
});
