/** What stands in the place of a web page that is still coming, or doesn't come. */
import { useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** A page that comes at once needs no sign that it is coming. */
const PATIENCE_MS = 200;

/** Lies over the page's place. */
export function PageComing() {
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return isSlow ? (
    <View style={[StyleSheet.absoluteFill, styles.middle]} pointerEvents="none">
      <OrvikLoading size="sm" />
    </View>
  ) : null;
}

interface PageFailedProps {
  /** What the page is called. */
  readonly title?: string;
  readonly style?: StyleProp<ViewStyle>;
  readonly onRetry: () => unknown;
}

export function PageFailed({ title, style, onRetry }: PageFailedProps) {
  const { t } = useTranslation();
  const { spacing, colors } = useTheme();
  const look = { gap: spacing.md, padding: spacing.xxl, backgroundColor: colors.background.primary };
  return (
    <View style={[styles.page, styles.middle, look, style]}>
      <OrvikIcon name="cloud_off" type="material" size="display1" color="tertiary" />
      <OrvikText size="title2" weight="bold" style={styles.centred} accessibilityRole="header">
        {t('browser.loadError')}
      </OrvikText>
      {title ? (
        <OrvikText color="secondary" style={styles.centred}>
          {title}
        </OrvikText>
      ) : null}
      <OrvikButton title={t('buttons.retry')} style={styles.retry} onPress={onRetry} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  middle: { alignItems: 'center', justifyContent: 'center' },
  centred: { textAlign: 'center' },
  retry: { minWidth: 120 },
});
