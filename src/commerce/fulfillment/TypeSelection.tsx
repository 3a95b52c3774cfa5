/** A button for each way to get the order. */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FulfillmentMethod } from '../bag/methods';
import { getFulfillmentIcon, getFulfillmentLabelKey } from './types';

interface TypeSelectionProps {
  readonly options: readonly FulfillmentMethod[];
  readonly disabled?: boolean;
  readonly onSelect: (option: FulfillmentMethod) => unknown;
}

const MOST_BRANDS = 2;
/** More than these don't fit side by side. */
const MOST_ABREAST = 3;

export function TypeSelection({ options, disabled, onSelect }: TypeSelectionProps) {
  const { t } = useTranslation();
  const { spacing, size, borderRadius, fontSize } = useTheme();
  const scrolls = options.length > MOST_ABREAST || options.some(({ images }) => images?.length);
  const buttons = options.map((option) => {
    const { type, pickupType, images } = option;
    const brands = images?.slice(0, MOST_BRANDS) ?? [];
    return (
      <OrvikButton
        key={`${type}${pickupType ?? ''}`}
        color="secondary"
        size="md"
        title={t(getFulfillmentLabelKey(type))}
        titleStyle={{ fontSize: fontSize.body1 }}
        icon={brands.length > 0 ? undefined : getFulfillmentIcon(type, pickupType)}
        disabled={disabled}
        onPress={() => onSelect(option)}
        style={[styles.button, !scrolls && styles.sharing, { minHeight: size.m72, borderRadius: borderRadius.md }]}
      >
        {brands.length > 0 ? (
          <View style={[styles.row, { gap: spacing.xxs }]}>
            {brands.map((uri) => (
              <CachedImage
                key={uri}
                source={{ uri }}
                resizeMode="contain"
                accessible={false}
                style={{ width: size.m24, height: size.m24 }}
              />
            ))}
          </View>
        ) : null}
      </OrvikButton>
    );
  });
  if (!scrolls) return <View style={[styles.row, { gap: spacing.sm }]}>{buttons}</View>;
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={{ gap: spacing.sm }}>
      {buttons}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  button: { flexDirection: 'column' },
  sharing: { flex: 1 },
});
