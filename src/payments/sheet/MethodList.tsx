/** The ways to pay: vouchers and balances, which pay what they can, and below them who pays the rest. */
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { edge } from '@/platform/ownColors';
import { Divider } from '@/shared/ui/controls/Divider';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { PaymentMethod } from '../methods';
import { isPart } from '../selection/choice';
import { getKnownName } from '../selection/displayLabel';
import { MethodRow } from './MethodRow';
import type { Payment, PaymentView } from './payment';

interface MethodListProps {
  readonly payment: Payment;
  readonly view: PaymentView;
}

export function MethodList({ payment, view }: MethodListProps) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const { methods, choice, settingUp } = view;
  const isAsking = view.stage !== 'choice';
  const isShared = choice.payments.length > 1;
  const sorted = [...methods].sort(payment.inOrder);
  const groups = [sorted.filter(isPart), sorted.filter((method) => !isPart(method))].filter(({ length }) => length > 0);

  const row = (method: PaymentMethod) => {
    const { key, requiresSetup } = method;
    const amount = choice.find(key)?.amount;
    const isChosen = amount !== undefined;
    const isOfUse = isChosen || requiresSetup || choice.selectMethodSmart(method) !== choice;
    const drawn = (
      <MethodRow
        {...{ method, amount, isShared }}
        disabled={isAsking || !isOfUse || (settingUp !== undefined && settingUp !== key)}
        isBusy={settingUp === key}
        onPress={() => (isChosen && isPart(method) ? payment.drop(key) : payment.choose(method))}
        adjustBy={(delta) =>
          isAsking || choice.adjust(key, delta) === choice ? undefined : () => payment.adjust(key, delta)
        }
      />
    );
    if (!isPart(method)) return drawn;
    return (
      <SwipeableRow
        name={getKnownName(method)}
        isInPlace={!isChosen || isAsking}
        // The row stays, to be chosen anew.
        collapseOnDelete={false}
        enableFullSwipeDelete={false}
        onDelete={() => payment.drop(key)}
      >
        {drawn}
      </SwipeableRow>
    );
  };
  if (groups.length === 0) {
    return (
      <OrvikText color="secondary" style={{ textAlign: 'center', paddingVertical: spacing.xl }}>
        {t('payment.selection.empty')}
      </OrvikText>
    );
  }
  return (
    <View style={{ gap: spacing.md }}>
      {groups.map((group) => (
        <View
          key={group[0]?.key}
          style={{
            ...edge,
            backgroundColor: colors.background.elevated,
            borderRadius: borderRadius.lg,
            overflow: 'hidden',
          }}
        >
          {group.map((method, index) => (
            <View key={method.key}>
              {index > 0 ? <Divider color="secondary" style={{ marginLeft: spacing.lg }} /> : null}
              {row(method)}
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}
