/** What the sheets have in common in which people say, one after the other, how they want their order. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import type { Asking } from '@/shared/ui/modals/askInSheet';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** The step before is wanted again. */
export const BACK = Symbol('back');

export interface StepProps<Answer> extends Asking<Answer | typeof BACK> {
  readonly title: string;
  readonly hasBack: boolean;
}

interface StepFrameProps extends Omit<StepProps<never>, 'onAnswer' | 'setFooter'> {
  readonly onAnswer: (answer: typeof BACK) => void;
  readonly children: ReactNode;
  /** None where a choice is an answer by itself. */
  readonly submit?: { readonly title: string; readonly disabled?: boolean; readonly onPress: () => unknown };
}

export function StepFrame({
  title,
  hasBack,
  onAnswer,
  onClose,
  safeAreaBottomInset,
  submit,
  children,
}: StepFrameProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <SheetContent {...{ title, onClose, safeAreaBottomInset }}>
      <View>{children}</View>
      {submit || hasBack ? (
        <View style={[styles.row, { gap: spacing.md }]}>
          {hasBack ? (
            <IconButton
              variant="solid"
              color="secondary"
              size="lg"
              icon={{ name: 'arrow_back_ios_new', type: 'material', size: 'title1' }}
              accessibilityLabel={t('buttons.back')}
              onPress={() => onAnswer(BACK)}
            />
          ) : null}
          {submit ? <OrvikButton size="lg" {...submit} style={styles.fill} /> : null}
        </View>
      ) : null}
    </SheetContent>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
