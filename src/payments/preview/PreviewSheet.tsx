/** What an action wants to be paid, before anybody is asked how. */
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { useReadingTime } from '@/shared/ui/primitives/tapGuard';
import { useBrandMeta, useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { PaymentLine } from '../request';
import { AmountPanel } from '../result/AmountPanel';
import { ItemList } from '../sheet/ItemList';

export interface Preview {
  readonly title?: string;
  /** Whose sign stands over the sum. */
  readonly masterId?: string;
  readonly payee?: string;
  /** The code. */
  readonly currency: string;
  readonly items: readonly PaymentLine[];
  readonly totalPrice: number;
  readonly subtotalPrice?: number;
  readonly shippingPrice?: number;
  readonly totalTax?: number;
  /** The other prices hold the tax already. */
  readonly taxIncluded?: boolean;
}

type PreviewProps = Preview & Asking<true>;

function PreviewContent({ title, masterId, payee, currency, items, totalPrice, ...props }: PreviewProps) {
  const { t, locale } = useTranslation();
  const { spacing, size, borderRadius } = useTheme();
  const logo = useBrandMeta(masterId)?.logo;
  const { subtotalPrice, shippingPrice, totalTax = 0, taxIncluded, onAnswer, onClose, safeAreaBottomInset } = props;
  const format = (value: number): string => formatCurrencyDisplay(value, currency, locale);
  const taxName = t('payment.preview.tax');
  /** They add up to the total. */
  const parts = [
    [t('payment.preview.subtotal'), subtotalPrice === totalPrice ? 0 : subtotalPrice],
    [t('payment.preview.shipping'), shippingPrice],
    [taxName, taxIncluded ? 0 : totalTax],
  ] as const;
  const amount = format(totalPrice);
  const isRead = useReadingTime(true);
  return (
    <SheetContent title={title || t('payment.preview.title')} {...{ onClose, safeAreaBottomInset }}>
      {logo ? (
        <CachedImage
          source={{ uri: logo }}
          resizeMode="contain"
          style={{ width: size.m40, height: size.m40, borderRadius: borderRadius.xs, alignSelf: 'center' }}
        />
      ) : null}
      <AmountPanel payee={payee} amount={totalPrice} currency={currency} />
      {items.length > 0 ? <ItemList items={items} currency={currency} /> : null}
      <View style={{ gap: spacing.xs }}>
        {parts.map(([name, value]) =>
          value ? (
            <View key={name} style={{ flexDirection: 'row', justifyContent: 'space-between' }}>
              <OrvikText color="secondary">{name}</OrvikText>
              <OrvikText color="secondary">{format(value)}</OrvikText>
            </View>
          ) : null,
        )}
        {taxIncluded && totalTax > 0 ? (
          <OrvikText color="secondary" style={{ textAlign: 'right' }}>
            {t('bag.taxIncluded', { amount: format(totalTax), label: taxName })}
          </OrvikText>
        ) : null}
      </View>
      <OrvikButton
        size="lg"
        title={totalPrice > 0 ? t('payment.payAmount', { amount }) : t('payment.confirm')}
        disabled={!isRead}
        disableAutoDisabledStyle
        onPress={() => onAnswer(true)}
      />
    </SheetContent>
  );
}

/** False when the person has closed it. */
export const showPreview = async ({ speaker, ...preview }: Preview & Spoken): Promise<boolean> =>
  (await askInSheet(PreviewContent, preview, { contentScroll: true, speaker })) === true;
