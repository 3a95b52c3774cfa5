/** The one thing to do on the screen, and above it why it could not be done. */

import { LinearGradient } from 'expo-linear-gradient';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import {
  BOTTOM_INSET_FALLBACK,
  FIXED_BOTTOM_POSITION,
  FIXED_POSITION,
  FIXED_TOP_POSITION,
  getBottomInsetPadding,
} from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface ProgramAction {
  readonly title: string;
  readonly onPress: () => unknown;
  readonly isDisabled?: boolean;
  readonly isBusy?: boolean;
}

export interface ProgramFooterProps {
  readonly action?: ProgramAction;
  readonly message?: string;
  /** The address of what one agrees to. */
  readonly terms?: string;
  /** To the bottom of the window, over what is scrolled. */
  readonly isPinned: boolean;
  readonly onLayout: (event: LayoutChangeEvent) => void;
}

export function ProgramFooter({ action, message, terms, isPinned, onLayout }: ProgramFooterProps) {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const surface = colors.background.primary;
  const paddingBottom = getBottomInsetPadding(bottom, spacing[BOTTOM_INSET_FALLBACK]);
  const paddingTop = isPinned ? spacing.xl : 0;
  const padding = { paddingTop, paddingHorizontal: spacing.xl, paddingBottom, gap: spacing.md };
  return (
    <View pointerEvents="box-none" onLayout={onLayout} style={[isPinned && FIXED_BOTTOM_POSITION, padding]}>
      {isPinned ? (
        <>
          <LinearGradient
            pointerEvents="none"
            colors={[applyOpacity(surface, 0), surface]}
            style={[FIXED_TOP_POSITION, { height: paddingTop }]}
          />
          <View pointerEvents="none" style={[FIXED_POSITION, { top: paddingTop, backgroundColor: surface }]} />
        </>
      ) : null}
      {message ? (
        <Announced role="alert" words={message}>
          <OrvikText color="error" style={styles.message}>
            {message}
          </OrvikText>
        </Announced>
      ) : null}
      {action ? (
        <OrvikButton
          size="lg"
          title={action.title}
          onPress={action.onPress}
          disabled={action.isDisabled}
          loading={action.isBusy ? {} : null}
        />
      ) : null}
      {terms ? (
        <OrvikButton
          variant="clear"
          size="xs"
          color="secondary"
          title={t('legal.terms')}
          onPress={() => emitSystemEvent(Events.NAVIGATION_REQUESTED, { url: terms })}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({ message: { textAlign: 'center' } });
