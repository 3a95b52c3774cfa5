/** Asks one thing in a bottom sheet, and says what it is good for. Whoever doesn't want it closes the sheet. */
import { StyleSheet, View } from 'react-native';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface Benefit {
  readonly icon: string;
  readonly text: string;
}

export interface Question {
  readonly icon: string;
  readonly title: string;
  readonly message?: string;
  readonly benefits?: readonly Benefit[];
  /** The only one: who doesn't want it closes the sheet. */
  readonly button: string;
}

/** Whether the person wants it. `onShown` gets the sheet's id. */
export async function askQuestion(question: Question, onShown?: (id: string) => void): Promise<boolean> {
  const { title } = question;
  const options = { title, hideHandle: false, isClosedByHandle: true, onShown };
  return (await askInSheet(SheetQuestion, question, options)) === true;
}

function SheetQuestion({
  icon,
  title,
  message,
  benefits = [],
  button,
  onAnswer,
  safeAreaBottomInset,
}: Question & Asking<true>) {
  const { colors, spacing, size, borderRadius } = useTheme();
  const disc = size.m80;
  return (
    <View
      style={{
        gap: spacing.xl,
        paddingTop: spacing.xs,
        paddingHorizontal: spacing.xl,
        paddingBottom: getBottomInsetPadding(safeAreaBottomInset, spacing[BOTTOM_INSET_FALLBACK]),
      }}
    >
      <View
        style={[
          styles.disc,
          { width: disc, height: disc, borderRadius: disc / 2, backgroundColor: colors.primary.subtle },
        ]}
      >
        <OrvikIcon name={icon} type="material" size="display3" color="brand" />
      </View>
      <View style={{ gap: spacing.sm }}>
        <OrvikText size="heading2" weight="bold" accessibilityRole="header" style={styles.centred}>
          {title}
        </OrvikText>
        {message ? (
          <OrvikText color="secondary" style={styles.centred}>
            {message}
          </OrvikText>
        ) : null}
      </View>
      {benefits.length > 0 ? (
        <View
          style={{
            gap: spacing.lg,
            padding: spacing.lg,
            borderRadius: borderRadius.lg,
            backgroundColor: colors.background.secondary,
          }}
        >
          {benefits.map((benefit) => (
            <View key={benefit.text} style={[styles.row, { gap: spacing.md }]}>
              <OrvikIcon name={benefit.icon} type="material" size="heading2" color="brand" />
              <OrvikText style={styles.fill}>{benefit.text}</OrvikText>
            </View>
          ))}
        </View>
      ) : null}
      <OrvikButton title={button} onPress={() => onAnswer(true)} />
    </View>
  );
}

const styles = StyleSheet.create({
  disc: { alignSelf: 'center', alignItems: 'center', justifyContent: 'center' },
  centred: { textAlign: 'center' },
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
