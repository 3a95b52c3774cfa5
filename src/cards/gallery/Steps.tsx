/** What cards ask of their holders. */
import { ScrollView } from 'react-native';
import { ShareOrUseStep } from '@/cards/detail/steps/ShareOrUseStep';
import { ApprovalStep, ExpiredStep, RegisterStep, UpdateStep } from '@/cards/detail/steps/simpleSteps';
import { PaymentStep } from '@/cards/purchase/PaymentStep';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const nothing = (): void => undefined;

export default function Steps() {
  const { spacing } = useTheme();
  return (
    <ScrollView contentContainerStyle={{ padding: spacing.xl, gap: spacing.xl }}>
      <RegisterStep onAccept={nothing} onDecline={nothing} onRegister={nothing} />
      <ExpiredStep expiredOn={new Date(2026, 5, 1)} onJoin={nothing} />
      <PaymentStep totalPrice={1_234_567.89} currency="SGD" onPayment={nothing} />
      <ShareOrUseStep onShare={nothing} onUse={nothing} />
      <ApprovalStep />
      <UpdateStep minVersion="99.0.0" />
    </ScrollView>
  );
}
