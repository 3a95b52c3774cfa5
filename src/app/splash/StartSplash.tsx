/**
 * The splash over a mode that starts, with the way out of a start that failed.
 *
 * Trying again takes the old cover away and puts up a new one, whose logo opens afresh: the
 * person sees that something happens.
 */

import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { globalI18nManager } from '@/core/i18n/manager';
import { english } from '@/core/i18n/tables/en/table';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { ForcedTheme } from '@/shared/ui/theme/ThemeProvider';
import { SPACING } from '@/shared/ui/theme/tokens';
import { SPLASH_ORDER, SplashOverlay, type SplashOverlayProps } from './SplashOverlay';

interface StartSplashProps extends Omit<SplashOverlayProps, 'showSpinner'> {
  readonly hasFailed: boolean;
  readonly onRetry: () => void;
}

export function StartSplash({ hasFailed, onRetry, visible = true, onHideComplete, ...look }: StartSplashProps) {
  const [attempt, setAttempt] = useState(0);
  const [isRetrying, setRetrying] = useState(false);
  const retry = () => {
    setRetrying(false);
    setAttempt((count) => count + 1);
    onRetry();
  };
  const leaving = { visible: false, fadeDuration: 0, onHideComplete: retry };
  return (
    <>
      <SplashOverlay key={attempt} {...look} {...(isRetrying ? leaving : { visible, onHideComplete })} />
      {hasFailed && !isRetrying ? <RetryControl onPress={() => setRetrying(true)} /> : null}
    </>
  );
}

/** Drawn also where the failed start left neither a theme nor translations, which it then loads by itself. */
function RetryControl({ onPress }: { readonly onPress: () => void }) {
  const { bottom } = useSafeAreaInsets();
  const { t } = useTranslation();
  const words = t('err.unknown_generic', { defaultValue: english.err.unknown_generic });
  useEffect(() => {
    globalI18nManager.init().catch(() => undefined);
  }, []);
  return (
    <ForcedTheme mode="light">
      <Announced words={words} style={[styles.control, { bottom: bottom + SPACING.xxl }]}>
        <OrvikText color="#000000" style={styles.message}>
          {words}
        </OrvikText>
        <OrvikButton
          title={t('buttons.retry', { defaultValue: english.buttons.retry })}
          color="primary"
          onPress={onPress}
          testID="retry-start"
        />
      </Announced>
    </ForcedTheme>
  );
}

const styles = StyleSheet.create({
  control: {
    position: 'absolute',
    left: SPACING.xxl,
    right: SPACING.xxl,
    zIndex: SPLASH_ORDER,
    alignItems: 'stretch',
    gap: SPACING.lg,
  },
  message: { textAlign: 'center' },
});
