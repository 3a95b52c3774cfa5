/** On a staff member's phone: the amount to be taken, then a code that agrees to it for a few seconds at a time. */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { formatCurrencyDisplay, precisionOf } from '@/core/money/money';
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import { useWindowSize } from '@/platform/windowSize';
import { BarcodeRenderer } from '@/scanning/BarcodeRenderer';
import type { OrvikCodeService } from '@/scanning/ownCodeService';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getPaymentMethodIcon, scalePaymentIcon } from '../paymentIcons';
import { AmountEntry } from '../topUp/AmountEntry';
import { TypeChoice } from './TypeChoice';

interface StaffCodeRequest {
  /** The code. */
  readonly currency: string;
  readonly cardMasterIds: readonly string[];
  readonly merchantIds?: readonly string[];
  readonly staffId?: string;
  readonly intent?: PlainObject;
  /** The means that the shop takes at its counter; the first is the usual one. */
  readonly types: readonly string[];
  /** Seconds after which there is a new code. */
  readonly ttl: number;
  readonly codes: Pick<OrvikCodeService, 'encode'>;
}

const ICON = scalePaymentIcon(32);
const CODE_SIZE = 240;
/** Of a phone that lies on its side: the whole code has to be seen at once. */
const CODE_SHARE = 0.38;
/** Of whole units. */
const MOST_DIGITS = 10;
/** Whoever scans at the last moment still has time to pay. */
const GRACE_S = 3;

const log = logger('StaffSheet');

interface StaffCode {
  readonly value?: string;
  /** Seconds until there is a new one. */
  readonly countdown: number;
}

function useStaffCode(request: StaffCodeRequest, type: string, totalPrice: number | undefined): StaffCode {
  const { ttl } = request;
  const [id] = useState(generateId);
  const [code, setCode] = useState<StaffCode>({ countdown: ttl });
  useEffect(() => {
    if (!totalPrice) return;
    const { codes, currency, cardMasterIds, merchantIds, staffId } = request;
    const intent = request.intent ?? { type, referenceId: id };
    const data = { id, currency, totalPrice, cardMasterIds, merchantIds, auth: { staffId, intent } };
    const issue = () => {
      const endTime = new Date(Date.now() + (ttl + GRACE_S) * 1000);
      codes
        .encode({ object: 'pay', action: 'authorize', data, endTime }, id)
        .then((value) => setCode({ value, countdown: ttl }))
        .catch((cause) => log.error('Failed to generate QR code', {}, cause));
    };
    issue();
    const timers = [
      setInterval(issue, ttl * 1000),
      setInterval(
        () => setCode(({ value, countdown }) => ({ value, countdown: countdown > 0 ? countdown - 1 : ttl })),
        1000,
      ),
    ];
    return () => timers.forEach(clearInterval);
  }, [request, type, totalPrice, id, ttl]);
  return code;
}

function StaffContent({
  request,
  onClose,
  safeAreaBottomInset,
}: { readonly request: StaffCodeRequest } & Asking<true>) {
  const { currency, staffId, types, intent } = request;
  const { t, locale } = useTranslation();
  const { spacing, borderRadius } = useTheme();
  const [digits, setDigits] = useState('');
  const [total, setTotal] = useState<number>();
  const [type, setType] = useState(types[0] ?? PaymentMethodType.MANUAL);
  const { value: code, countdown } = useStaffCode(request, type, total);
  const side = Math.min(CODE_SIZE, useWindowSize().height * CODE_SHARE);
  const precision = precisionOf(currency);
  // Digits come in from the right, as on a till.
  const amount = Number(digits || 0) / 10 ** precision;
  const shownAmount = formatCurrencyDisplay(total ?? amount, currency, locale);
  return (
    <SheetContent title={t('payment.authorize.title')} {...{ onClose, safeAreaBottomInset }}>
      {staffId ? null : (
        <OrvikText color="error" style={styles.text}>
          {t('payment.authorize.noStaff')}
        </OrvikText>
      )}
      {total === undefined ? (
        <AmountEntry
          label={t('payment.authorize.amount', { currency })}
          amount={shownAmount}
          digits={digits}
          precision={precision}
          mostDigits={MOST_DIGITS + precision}
          onChange={setDigits}
          editable={Boolean(staffId)}
        >
          {!intent && types.length > 1 ? <TypeChoice types={types} chosen={type} onChoose={setType} /> : null}
        </AmountEntry>
      ) : (
        <View style={[styles.centred, { gap: spacing.lg }]}>
          <View style={[styles.sum, { gap: spacing.sm }]}>
            <CachedImage source={getPaymentMethodIcon(type)} style={[ICON, { borderRadius: borderRadius.xxs }]} />
            <OrvikText size="display2" weight="bold" numberOfLines={1} adjustsFontSizeToFit>
              {shownAmount}
            </OrvikText>
          </View>
          {code ? (
            <BarcodeRenderer barcode={{ type: 'QRCODE', value: code }} fixedSize={{ width: side, height: side }} />
          ) : (
            <OrvikLoading size="lg" />
          )}
          <View style={{ gap: spacing.xxs }}>
            <OrvikText color="secondary" style={styles.text}>
              {t('payment.authorize.customerScans')}
            </OrvikText>
            <OrvikText size="caption1" color="secondary" style={styles.text}>
              {t('payment.authorize.refreshesIn', { countdown })}
            </OrvikText>
          </View>
        </View>
      )}
      <View style={{ gap: spacing.sm }}>
        <OrvikButton
          size="lg"
          title={total === undefined ? t('payment.authorize.generateQrCode') : t('buttons.done')}
          disabled={amount <= 0 || !staffId}
          onPress={() => (total === undefined ? setTotal(amount) : onClose())}
        />
        {total === undefined ? (
          <OrvikButton
            variant="clear"
            color="secondary"
            title={t('payment.authorize.clear')}
            disabled={digits === ''}
            onPress={() => setDigits('')}
          />
        ) : null}
      </View>
    </SheetContent>
  );
}

/** Resolves once it has closed, which whoever has its handle can do, too. */
export const showStaffCode = (request: StaffCodeRequest, onShown?: (handle: string) => void): Promise<unknown> =>
  askInSheet(StaffContent, { request }, { contentScroll: true, onShown });

const styles = StyleSheet.create({
  centred: { alignItems: 'center' },
  sum: { flexDirection: 'row', alignItems: 'center' },
  text: { textAlign: 'center', fontVariant: ['tabular-nums'] },
});
