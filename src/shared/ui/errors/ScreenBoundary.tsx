/** Around a screen: when it can't be drawn, people can try again, go back, or choose another tab. */

import { type NavigationProp, type ParamListBase, useNavigation, useRoute } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTabBar } from '@/shared/ui/tabBar/useTabBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { ErrorBoundary } from './ErrorBoundary';

export function ScreenBoundary({ children }: { readonly children: ReactNode }) {
  const [attempt, setAttempt] = useState(0);
  return (
    <ErrorBoundary key={attempt} fallback={<BrokenScreen onRetry={() => setAttempt((count) => count + 1)} />}>
      {children}
    </ErrorBoundary>
  );
}

function BrokenScreen({ onRetry }: { readonly onRetry: () => void }) {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const { key } = useRoute();
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const isFirst = navigation.getState().routes[0]?.key === key;
  // A first screen has no way back, but the bar under it leads elsewhere.
  useTabBar({ enabled: isFirst });
  return (
    <View
      style={[styles.screen, { gap: spacing.lg, padding: spacing.xxl, backgroundColor: colors.background.primary }]}
    >
      <OrvikIcon name="error_outline" type="material" size="display3" color="secondary" />
      <Announced role="alert" words={t('err.navigation_failed')}>
        <OrvikText size="title1" style={styles.text}>
          {t('err.navigation_failed')}
        </OrvikText>
      </Announced>
      <OrvikButton title={t('buttons.retry')} onPress={onRetry} />
      {!isFirst && <OrvikButton title={t('buttons.back')} variant="clear" onPress={navigation.goBack} />}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
