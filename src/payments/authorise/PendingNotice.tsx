/** Tells whoever pays at the counter that the shop is still waiting for its money, and where. */
import { StyleSheet, View } from 'react-native';
import type { OrderFulfillment } from '@/commerce/orders';
import { listTexts, translate } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { type Currency, formatCurrencyDisplay } from '@/core/money/money';
import { getField, getText, getValue, objectsIn } from '@/core/util/objects';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';

interface PendingNotice {
  readonly amount: number;
  readonly currency: Currency;
  readonly fulfillment?: OrderFulfillment;
}

/** A table by its position, else the shop. */
export function describePlace(fulfillment: OrderFulfillment | undefined): string {
  const destination = fulfillment?.destination;
  const position = objectsIn(getField(destination, 'position', 'list'));
  const parts = position.map(
    (entry) => `${getText(entry, 'label') ?? getText(entry, 'key') ?? ''} ${getValue(entry, 'value')}`,
  );
  return (
    listTexts(...parts) ||
    getText(destination, 'name') ||
    getText(destination, 'formatted') ||
    translate('payment.pending.storeFallback')
  );
}

type NoticeProps = PendingNotice & Pick<GivenToContent, 'onClose' | 'safeAreaBottomInset'>;

function Notice({ amount, currency, fulfillment, onClose, safeAreaBottomInset }: NoticeProps) {
  const { t, locale } = useTranslation();
  return (
    <SheetContent
      title={t('payment.pending.title')}
      message={t('payment.pending.message')}
      safeAreaBottomInset={safeAreaBottomInset}
      onClose={null}
    >
      <View>
        <OrvikText size="display1" weight="bold" numberOfLines={1} adjustsFontSizeToFit style={styles.text}>
          {formatCurrencyDisplay(amount, currency, locale)}
        </OrvikText>
        <OrvikText color="secondary" style={styles.text}>
          {describePlace(fulfillment)}
        </OrvikText>
      </View>
      <OrvikButton size="lg" title={t('buttons.ok')} onPress={onClose} />
    </SheetContent>
  );
}

/** Resolves once it has closed. */
export function showPendingNotice(notice: PendingNotice): Promise<void> {
  return new Promise((resolve, reject) => {
    ModalManager.showBottomSheet({
      component: Notice,
      props: notice,
      contentScroll: false,
      hideHandle: true,
      backdropPressBehavior: 'none',
      onClose: resolve,
    }).catch(reject);
  });
}

const styles = StyleSheet.create({ text: { textAlign: 'center', fontVariant: ['tabular-nums'] } });
