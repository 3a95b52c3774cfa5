/** The sheet on which people spend money. To whom and how much stand still from the first moment to the last. */

import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useLongWait } from '@/core/util/useLongWait';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Header } from '@/shared/ui/headers/Header';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getBottomSheetFooterStyles } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { AmountPanel } from '../result/AmountPanel';
import { PATIENCE_MS, PaymentResultContent } from '../result/PaymentResultContent';
import { ItemList } from './ItemList';
import { MethodList } from './MethodList';
import { MethodSummary } from './MethodSummary';
import { PayFooter } from './PayFooter';
import { FOOTER_SIZE } from './PinnedFooter';
import type { Payment } from './payment';
import { usePaymentView } from './usePaymentView';

interface PaymentContentProps extends Omit<GivenToContent, 'visible'> {
  readonly payment: Payment;
  readonly onTopUp?: () => void;
}

export function PaymentContent({ payment, onTopUp, onClose, setFooter, safeAreaBottomInset }: PaymentContentProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { spacing, colors, borderRadius, size } = theme;
  const { top } = useSafeAreaInsets();
  const screenHeight = useWindowSize().height;
  const view = usePaymentView(payment);
  const { stage, choice, problem, isElsewhere, isOffline } = view;
  const isSlow = useLongWait(stage === 'paying', PATIENCE_MS);
  const [height, setHeight] = useState(0);

  useEffect(() => payment.begin(), [payment]);
  useEffect(() => {
    const topUp = () => {
      onClose();
      onTopUp?.();
    };
    setFooter(<PayFooter payment={payment} onTopUp={onTopUp && topUp} />);
    return () => setFooter(null);
  }, [payment, onTopUp, onClose, setFooter]);
  useEffect(() => {
    if (stage === 'over') onClose();
  }, [stage, onClose]);

  const isChoosing = stage === 'items' || stage === 'choice' || stage === 'asking';
  const mayClose = isChoosing || (stage === 'paying' && (isElsewhere || isSlow || isOffline));
  const { payee } = payment;
  const running = isOffline ? t('payment.offline') : isElsewhere ? t('payment.request.payElsewhere') : undefined;
  const title = stage === 'items' ? t('payment.request.yourOrder') : t('payment.selectPayment');
  const { footerReserve } = getBottomSheetFooterStyles(theme, safeAreaBottomInset, FOOTER_SIZE);
  const below = isChoosing || isElsewhere ? footerReserve : safeAreaBottomInset + spacing.lg;
  /** The result takes as much room as the choice, so that the sheet doesn't jump, but no more than can be seen. */
  const room = screenHeight - (top || spacing.xl) - size.headerBar - spacing.xl - below;
  const minHeight = Math.min(height + footerReserve - below, room);
  return (
    <View style={{ paddingBottom: below }}>
      <Header
        kind="sheet"
        title={isChoosing || choice.payments.length === 0 ? title : <MethodSummary payments={choice.payments} />}
        onLeave={mayClose ? onClose : null}
      />
      <View style={{ paddingHorizontal: spacing.xl, paddingTop: spacing.sm }}>
        {isChoosing ? (
          <View style={{ gap: spacing.lg }} onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
            <AmountPanel payee={payee} amount={choice.due} currency={payment.currency} />
            {problem ? (
              <Announced
                role="alert"
                words={listTexts(problem, payment.hasFailed && t('payment.nothingTaken'))}
                style={{
                  padding: spacing.md,
                  borderRadius: borderRadius.md,
                  backgroundColor: colors.background.elevated,
                }}
              >
                <OrvikText color="error">{problem}</OrvikText>
                {payment.hasFailed ? <OrvikText size="caption1">{t('payment.nothingTaken')}</OrvikText> : null}
              </Announced>
            ) : null}
            {stage === 'items' ? (
              <ItemList
                items={payment.items}
                currency={payment.currency}
                brandName={payment.request.context.brandName}
              />
            ) : choice.total > 0 ? (
              <MethodList payment={payment} view={view} />
            ) : null}
            {choice.waste > 0 ? (
              <OrvikText size="caption1" color="secondary">
                {t('payment.selection.waste')}
              </OrvikText>
            ) : null}
          </View>
        ) : (
          <View style={{ minHeight }}>
            <PaymentResultContent
              payee={payee}
              selectedPayments={choice.payments}
              totalPrice={choice.due}
              currency={payment.currency}
              // Until the sheet has gone, too: for a moment, what was refused would look paid.
              resultStatus={problem ? 'fail' : stage === 'paying' || payment.atCounter ? undefined : 'success'}
              explanation={problem ?? (stage === 'paying' ? running : undefined)}
            />
            {payment.findPage() ? (
              <OrvikButton
                variant="clear"
                color="secondary"
                title={t('payment.request.payOtherwise')}
                onPress={payment.giveUp}
              />
            ) : null}
          </View>
        )}
      </View>
    </View>
  );
}
