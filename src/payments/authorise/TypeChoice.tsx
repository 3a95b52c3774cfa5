/** By which means the customer pays at the counter, for the shop's books. */
import { Pressable, StyleSheet, View } from 'react-native';
import { feel } from '@/core/events/feel';
import { translateFromData } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getPaymentMethodIcon, scalePaymentIcon } from '../paymentIcons';

const ICON = scalePaymentIcon(36);

interface TypeChoiceProps {
  readonly types: readonly string[];
  readonly chosen: string;
  readonly onChoose: (type: string) => void;
}

export function TypeChoice({ types, chosen, onChoose }: TypeChoiceProps) {
  const { t } = useTranslation();
  const { spacing, borderRadius, borderWidth, colors } = useTheme();
  return (
    <View
      accessibilityRole="radiogroup"
      accessibilityLabel={t('payment.selectPaymentMethod')}
      style={[styles.row, { gap: spacing.sm }]}
    >
      {types.map((type) => (
        <Pressable
          key={type}
          accessibilityRole="radio"
          accessibilityLabel={translateFromData(`payment.types.${type}`, { defaultValue: type })}
          aria-checked={type === chosen}
          onPress={() => {
            feel('impactLight', 'payment_method_select');
            onChoose(type);
          }}
          style={{
            padding: spacing.xs,
            borderRadius: borderRadius.sm,
            borderWidth: borderWidth.md,
            borderColor: type === chosen ? colors.semantic.info.main : 'transparent',
          }}
        >
          <CachedImage
            source={getPaymentMethodIcon(type)}
            style={[ICON, { borderRadius: borderRadius.xxs, opacity: type === chosen ? 1 : 0.6 }]}
          />
        </Pressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center' } });
