/** A row for each way to get the order. */
import { Fragment } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Divider } from '@/shared/ui/controls/Divider';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FulfillmentMethod } from '../bag/methods';
import { getFulfillmentIcon, getFulfillmentLabelKey } from './types';

interface TypeSelectionProps {
  readonly options: readonly FulfillmentMethod[];
  readonly disabled?: boolean;
  readonly onSelect: (option: FulfillmentMethod) => unknown;
}

export function TypeSelection({ options, disabled, onSelect }: TypeSelectionProps) {
  const { spacing } = useTheme();
  return options.map((option, index) => (
    <Fragment key={`${option.type}${option.pickupType ?? ''}`}>
      {index > 0 ? <Divider color="tertiary" style={{ marginHorizontal: spacing.md }} /> : null}
      <Way {...{ option, disabled, onSelect }} />
    </Fragment>
  ));
}

/** Looks like one of several, but a press leads on at once: to screen readers it is a button. */
function Way({ option, disabled, onSelect }: Omit<TypeSelectionProps, 'options'> & { option: FulfillmentMethod }) {
  const { t } = useTranslation();
  const { spacing, size, borderRadius } = useTheme();
  const { type, pickupType, images, brands } = option;
  const press = useGuardedCallback(() => onSelect(option), { disabled });
  const [logo] = images ?? [];
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      onPress={press}
      style={({ pressed }) => [
        styles.row,
        { gap: spacing.md, paddingHorizontal: spacing.md, paddingVertical: spacing.sm, minHeight: size.m48 },
        (pressed || disabled) && styles.faint,
      ]}
    >
      {logo ? (
        <CachedImage
          source={{ uri: logo }}
          resizeMode="contain"
          accessible={false}
          style={{ width: size.m24, height: size.m24, borderRadius: borderRadius.xs }}
        />
      ) : (
        <View style={[styles.sign, { width: size.m24 }]}>
          <OrvikIcon {...getFulfillmentIcon(type, pickupType)} size="title1" color="secondary" />
        </View>
      )}
      <OrvikText style={styles.fill}>
        {t(getFulfillmentLabelKey(type))}
        {brands ? (
          <OrvikText nested size="caption1" color="secondary">
            {`   ${listTexts(...brands)}`}
          </OrvikText>
        ) : null}
      </OrvikText>
      <SelectMark type="radio" disabled={disabled} size="title2" />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  sign: { alignItems: 'center' },
  fill: { flex: 1 },
  faint: { opacity: 0.6 },
});
