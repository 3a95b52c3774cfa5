/** What is paid for, line by line. */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { type Currency, formatCurrencyDisplay } from '@/core/money/money';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { PaymentLine } from '../request';

const FIRST_SHOWN = 5;
const PICTURE = { width: 56, height: 36 };

type ShownLine = Pick<PaymentLine, 'title' | 'quantity' | 'price' | 'images'>;

interface ItemListProps {
  readonly items: readonly ShownLine[];
  readonly currency: Currency;
  /** Whose they are. */
  readonly brandName?: string;
}

export function ItemList({ items, currency, brandName }: ItemListProps) {
  const { t, locale } = useTranslation();
  const { spacing, borderRadius } = useTheme();
  const [isWhole, setWhole] = useState(false);
  const shown = isWhole ? items : items.slice(0, FIRST_SHOWN);
  return (
    <View style={{ gap: spacing.md }}>
      {shown.map(({ title, quantity, price, images = [] }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the lines never change, and two may be alike
        <View key={`${index}-${title}`} style={[styles.row, { gap: spacing.md }]}>
          {images[0] ? (
            <CachedImage source={{ uri: images[0] }} style={[PICTURE, { borderRadius: borderRadius.xxs }]} />
          ) : null}
          <View style={styles.title}>
            {brandName ? (
              <OrvikText size="caption1" color="secondary" numberOfLines={1}>
                {brandName}
              </OrvikText>
            ) : null}
            <OrvikText>{quantity > 1 ? `${quantity} × ${title}` : title}</OrvikText>
          </View>
          <OrvikText weight="600" style={styles.figures}>
            {formatCurrencyDisplay(price * quantity, currency, locale)}
          </OrvikText>
        </View>
      ))}
      {items.length > FIRST_SHOWN ? (
        <OrvikButton
          variant="clear"
          size="sm"
          color="secondary"
          title={t(isWhole ? 'payment.selection.showLess' : 'payment.selection.showAll')}
          onPress={() => setWhole(!isWhole)}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
  figures: { fontVariant: ['tabular-nums'] },
});
