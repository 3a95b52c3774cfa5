/** A button for each way to get the order. */
import { StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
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
/** Four look best as two rows of two. */
const shareOf = (count: number) => (count === 4 ? '40%' : '30%');

export function TypeSelection({ options, disabled, onSelect }: TypeSelectionProps) {
  const { t } = useTranslation();
  const { spacing, size, borderRadius, fontSize } = useTheme();
  const buttons = options.map((option) => {
    const { type, pickupType, images, brands } = option;
    const logos = images?.slice(0, MOST_BRANDS) ?? [];
    return (
      <OrvikButton
        key={`${type}${pickupType ?? ''}`}
        color="secondary"
        size="md"
        title={t(getFulfillmentLabelKey(type))}
        subtitle={brands ? listTexts(...brands) : undefined}
        titleStyle={{ fontSize: fontSize.body1 }}
        icon={logos.length > 0 ? undefined : getFulfillmentIcon(type, pickupType)}
        disabled={disabled}
        onPress={() => onSelect(option)}
        textContainerStyle={[styles.underLogos, { gap: spacing.xxs }]}
        style={[
          styles.button,
          { flexBasis: shareOf(options.length), minHeight: size.m72, borderRadius: borderRadius.md },
          { minWidth: size.m96, paddingHorizontal: spacing.xs, paddingVertical: spacing.sm },
        ]}
      >
        {logos.length > 0 ? (
          <View style={[styles.row, { gap: spacing.xxs }]}>
            {logos.map((uri) => (
              <CachedImage
                key={uri}
                source={{ uri }}
                resizeMode="contain"
                accessible={false}
                style={{ width: size.m24, height: size.m24, borderRadius: borderRadius.xs }}
              />
            ))}
          </View>
        ) : null}
      </OrvikButton>
    );
  });
  return <View style={[styles.ways, { gap: spacing.sm }]}>{buttons}</View>;
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  ways: { flexDirection: 'row', flexWrap: 'wrap' },
  button: { flexDirection: 'column', flexGrow: 1 },
  // As wide as its button, for long words to shrink in it.
  underLogos: { flexDirection: 'column-reverse', alignSelf: 'stretch', alignItems: 'center' },
});
