/** What an action wants to be paid, before anybody is asked how. */
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Header } from '@/shared/ui/headers/Header';
import { type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { PaymentLine } from '../request';
import { AmountPanel } from '../result/AmountPanel';
import { ItemList } from '../sheet/ItemList';

export interface Preview {
  readonly title?: string;
  readonly payee?: string;
  /** The code. */
  readonly currency: string;
  readonly items: readonly PaymentLine[];
  readonly totalPrice: number;
  readonly subtotalPrice?: number;
  readonly shippingPrice?: number;
  readonly totalTax?: number;
}

type PreviewProps = Preview & Asking<true>;

function PreviewContent({ title, payee, currency, items, totalPrice, ...props }: PreviewProps) {
  const { t, locale } = useTranslation();
  const { spacing } = useTheme();
  const { subtotalPrice, shippingPrice, totalTax, onAnswer, onClose, safeAreaBottomInset } = props;
  const parts = [
    [t('payment.preview.subtotal'), subtotalPrice],
    [t('payment.preview.shipping'), shippingPrice],
    [t('payment.preview.tax'), totalTax],
  ] as const;
  const amount = formatCurrencyDisplay(totalPrice, currency, locale);
  return (
    <View>
      <Header
        variant="bottomSheet"
        largeTitle
        title={title || t('payment.preview.title')}
        leftButton={null}
        rightButton={{ icon: { name: 'close', type: 'material' }, onPress: onClose }}
      />
      <View style={{ gap: spacing.lg, padding: spacing.xl, paddingTop: spacing.sm }}>
        <AmountPanel payee={payee} amount={totalPrice} currency={currency} />
        {items.length > 0 ? <ItemList items={items} currency={currency} /> : null}
        <View style={{ gap: spacing.xs }}>
          {parts.map(([name, value]) =>
            value ? (
              <View key={name} style={{ flexDirection: 'row', justifyContent: 'space-between' }}>
                <OrvikText color="secondary">{name}</OrvikText>
                <OrvikText color="secondary">{formatCurrencyDisplay(value, currency, locale)}</OrvikText>
              </View>
            ) : null,
          )}
        </View>
        <OrvikButton
          size="lg"
          title={totalPrice > 0 ? t('payment.payAmount', { amount }) : t('payment.confirm')}
          onPress={() => onAnswer(true)}
          style={{ marginBottom: safeAreaBottomInset }}
        />
      </View>
    </View>
  );
}

/** False when the person has closed it. */
export const showPreview = async (preview: Preview): Promise<boolean> =>
  (await askInSheet(PreviewContent, preview, { contentScroll: true })) === true;
