/** What surrounds an order: how it reaches the person, and what stands on its receipt. */
import { useEffect } from 'react';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { resolveTextColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { createSectionStyles } from '../bagScreen/frame';
import type { SavingsSettings } from '../bagScreen/items/Savings';
import { ReceiptRow } from '../bagScreen/sections/ReceiptRow';
import { canHaveReceipt } from '../bagScreen/sections/receipt';
import type { SectionProps } from '../bagScreen/sections/section';
import { isTimeWindowExpired } from '../policy/obstacles';
import { FulfillmentRow } from './FulfillmentRow';

const SHAKE_AFTER_MS = 500;
const SHAKE = [6, -6, 6, -6, 0];
const STEP = { duration: 60 };

/** Draws the eye to a time that has passed. */
function useShake(isExpired: boolean) {
  const x = useSharedValue(0);
  useEffect(() => {
    if (isExpired) x.value = withDelay(SHAKE_AFTER_MS, withSequence(...SHAKE.map((to) => withTiming(to, STEP))));
  }, [isExpired, x]);
  return useAnimatedStyle(() => ({ transform: [{ translateX: x.value }] }));
}

interface ContextSectionProps extends SectionProps {
  readonly savings: SavingsSettings;
}

export function ContextSection({ savings, ...section }: ContextSectionProps) {
  const { bag } = section;
  const { t } = useTranslation();
  const theme = useTheme();
  const frame = createSectionStyles(theme);
  const { fulfillment, fulfillmentMode, policy } = bag;
  const isOffered = policy?.options?.fulfillment !== false;
  const showsFulfillment =
    isOffered && (fulfillment !== undefined || fulfillmentMode === 'select' || fulfillmentMode === 'nomatch');
  const isReceiptDue = !showsFulfillment || fulfillment !== undefined || bag.receiptAutoLoaded === true;
  const showsReceipt =
    Boolean(policy?.receipt) && (Boolean(bag.receipt?.taxId) || (isReceiptDue && canHaveReceipt(bag)));
  const isExpired = fulfillment !== undefined && isTimeWindowExpired(fulfillment);
  const shake = useShake(isExpired);
  if (!showsFulfillment && !showsReceipt) return null;
  const border = {
    // In place of the edge that surfaces have.
    outlineWidth: 0,
    borderWidth: theme.borderWidth.xxs,
    borderColor: isExpired ? resolveTextColor(theme.colors, 'error') : 'transparent',
  };
  return (
    <Animated.View style={[frame.container, shake]}>
      {showsFulfillment && !fulfillment && fulfillmentMode === 'select' ? (
        <OrvikText accessibilityRole="header" size="caption1" color="secondary" style={frame.heading}>
          {t('bag.steps.fulfillment')}
        </OrvikText>
      ) : null}
      <Animated.View style={[frame.content, border]}>
        {showsFulfillment ? <FulfillmentRow {...section} savings={savings} /> : null}
        {showsFulfillment && showsReceipt ? (
          <Divider color="secondary" style={{ marginHorizontal: theme.spacing.md }} />
        ) : null}
        {showsReceipt ? <ReceiptRow {...section} /> : null}
      </Animated.View>
    </Animated.View>
  );
}
