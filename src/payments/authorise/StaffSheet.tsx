/** On a staff member's phone: the amount to be taken, then a code that agrees to it for a few seconds at a time. */
import { useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { formatCurrencyDisplay, getPrecision } from '@/core/money/money';
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import { BarcodeRenderer } from '@/scanning/BarcodeRenderer';
import type { OrvikCodeService } from '@/scanning/ownCodeService';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Header } from '@/shared/ui/headers/Header';
import { type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { TypeChoice } from './TypeChoice';

export interface StaffCodeRequest {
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

const CODE_SIZE = 240;
/** Of a phone that lies on its side: the whole code has to be seen at once. */
const CODE_SHARE = 0.42;
const MOST_DIGITS = 10;
/** Whoever scans at the last moment still has time to pay. */
const GRACE_S = 3;

const log = logger('StaffSheet');

function useStaffCode(request: StaffCodeRequest, type: string, totalPrice: number | undefined): string | undefined {
  const [id] = useState(generateId);
  const [code, setCode] = useState<string>();
  useEffect(() => {
    if (!totalPrice) return;
    const { codes, currency, cardMasterIds, merchantIds, staffId, ttl } = request;
    const intent = request.intent ?? { type, referenceId: id };
    const data = { id, currency, totalPrice, cardMasterIds, merchantIds, auth: { staffId, intent } };
    const issue = () => {
      const endTime = new Date(Date.now() + (ttl + GRACE_S) * 1000);
      codes
        .encode({ object: 'pay', action: 'authorize', data, endTime }, id)
        .then(setCode)
        .catch((cause) => log.error('Failed to generate QR code', {}, cause));
    };
    issue();
    const timer = setInterval(issue, ttl * 1000);
    return () => clearInterval(timer);
  }, [request, type, totalPrice, id]);
  return code;
}

function StaffContent({
  request,
  onClose,
  safeAreaBottomInset,
}: { readonly request: StaffCodeRequest } & Asking<true>) {
  const { currency, staffId, types, intent } = request;
  const { t, locale } = useTranslation();
  const { spacing, colors, borderRadius, fontSize } = useTheme();
  const [digits, setDigits] = useState('');
  const [total, setTotal] = useState<number>();
  const [type, setType] = useState(types[0] ?? PaymentMethodType.MANUAL);
  const code = useStaffCode(request, type, total);
  const side = Math.min(CODE_SIZE, useWindowDimensions().height * CODE_SHARE);
  const precision = getPrecision(currency);
  // Digits come in from the right, as on a till.
  const amount = Number(digits || 0) / 10 ** precision;
  return (
    <View>
      <Header
        variant="bottomSheet"
        largeTitle
        title={t('payment.authorize.title')}
        leftButton={null}
        rightButton={{ icon: { name: 'close', type: 'material' }, onPress: onClose }}
      />
      <View style={[styles.content, { gap: spacing.lg, padding: spacing.xl, paddingTop: spacing.sm }]}>
        <OrvikText size="display2" weight="bold" numberOfLines={1} adjustsFontSizeToFit>
          {formatCurrencyDisplay(total ?? amount, currency, locale)}
        </OrvikText>
        {staffId ? null : <OrvikText color="error">{t('payment.authorize.noStaff')}</OrvikText>}
        {total === undefined && !intent && types.length > 1 ? (
          <TypeChoice types={types} chosen={type} onChoose={setType} />
        ) : null}
        {total === undefined ? (
          <AdaptiveTextInput
            autoFocus
            value={digits}
            editable={Boolean(staffId)}
            onChangeText={(text) =>
              setDigits(
                text
                  .replace(/\D/g, '')
                  .replace(/^0+/, '')
                  .slice(0, MOST_DIGITS + precision),
              )
            }
            keyboardType="number-pad"
            accessibilityLabel={t('payment.authorize.amount', { currency })}
            style={[
              styles.entry,
              { color: colors.text.primary, fontSize: fontSize.heading1, padding: spacing.md },
              { backgroundColor: colors.background.elevated, borderRadius: borderRadius.lg },
            ]}
          />
        ) : (
          <>
            {code ? (
              <BarcodeRenderer barcode={{ type: 'QRCODE', value: code }} fixedSize={{ width: side, height: side }} />
            ) : null}
            <OrvikText color="secondary" style={styles.text}>
              {t('payment.authorize.customerScans')}
            </OrvikText>
          </>
        )}
        <OrvikButton
          size="lg"
          title={total === undefined ? t('payment.authorize.generateQrCode') : t('buttons.done')}
          disabled={amount <= 0 || !staffId}
          onPress={() => (total === undefined ? setTotal(amount) : onClose())}
          style={[styles.wide, { marginBottom: safeAreaBottomInset }]}
        />
      </View>
    </View>
  );
}

/** Resolves once it has closed. */
export const showStaffCode = (request: StaffCodeRequest): Promise<unknown> =>
  askInSheet(StaffContent, { request }, { contentScroll: true });

const styles = StyleSheet.create({
  content: { alignItems: 'center' },
  wide: { alignSelf: 'stretch' },
  entry: { alignSelf: 'stretch', textAlign: 'center' },
  text: { textAlign: 'center' },
});
