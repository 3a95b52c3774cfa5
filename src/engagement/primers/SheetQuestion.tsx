/** Asks one thing in a bottom sheet, and says what it is good for. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface Benefit {
  readonly icon: string;
  readonly text: string;
}

export interface Question {
  readonly title: string;
  readonly message?: string;
  readonly benefits?: readonly Benefit[];
  /** The other one says "Not now". */
  readonly button: string;
}

/** Whether the person wants it. `onShown` gets the sheet's id. */
export async function askQuestion(question: Question, onShown?: (id: string) => void): Promise<boolean> {
  const { title } = question;
  const options = { title, hideHandle: false, contentScroll: true, onShown };
  return (await askInSheet(SheetQuestion, question, options)) === true;
}

export function SheetQuestion({
  title,
  message,
  benefits = [],
  button,
  onAnswer,
  onClose,
  safeAreaBottomInset,
}: Question & Asking<true>) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  return (
    <SheetContent {...{ title, message, safeAreaBottomInset }} onClose={null}>
      {benefits.length > 0 ? (
        <View
          style={{
            gap: spacing.lg,
            padding: spacing.lg,
            borderRadius: borderRadius.lg,
            backgroundColor: colors.background.grouped,
          }}
        >
          {benefits.map((benefit) => (
            <View key={benefit.text} style={[styles.row, { gap: spacing.md }]}>
              <OrvikIcon name={benefit.icon} type="material" size="heading3" color="secondary" aria-hidden />
              <OrvikText style={styles.fill}>{benefit.text}</OrvikText>
            </View>
          ))}
        </View>
      ) : null}
      <View style={{ gap: spacing.sm }}>
        <OrvikButton size="lg" title={button} onPress={() => onAnswer(true)} />
        <OrvikButton variant="clear" color="secondary" title={t('engagement.dialogs.notNow')} onPress={onClose} />
      </View>
    </SheetContent>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
