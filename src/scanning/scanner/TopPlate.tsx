/** What the scanner says above the picture. */

import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { Speaker } from '@/shared/ui/primitives/Speaker';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { DURATION_FAST, DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { ScanPreviewAction } from './useBarcodeDetection';

/** Most codes are known at once: a sign of work would only flash. */
const WORK_SHOWN_AFTER_MS = 600;

/** A code that counts once the person taps it. */
export function ScanPreviewTooltip({ action }: { readonly action: ScanPreviewAction }) {
  const { t } = useTranslation();
  const { codeValue } = action.data;
  return (
    <Animated.View entering={FadeIn.duration(DURATION_STANDARD)} exiting={FadeOut.duration(DURATION_FAST)}>
      <OrvikButton
        size="xl"
        subtitle={t('scan.detected')}
        title={codeValue}
        accessibilityLabel={`${t('scan.detected')} ${codeValue ?? ''}`}
        onPress={action.onConfirm}
      />
    </Animated.View>
  );
}

/** What to do, and whether something is under way. */
export function TopPlate({ text, isBusy }: { readonly text: string; readonly isBusy: boolean }) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    if (!isBusy) return setSlow(false);
    const timer = setTimeout(() => setSlow(true), WORK_SHOWN_AFTER_MS);
    return () => clearTimeout(timer);
  }, [isBusy]);
  const words = isSlow ? t('scan.reading') : text;
  const background = applyOpacity(colors.background.primary, 0.7);
  const place = { gap: spacing.sm, paddingHorizontal: spacing.lg, paddingVertical: spacing.md };
  return (
    <View style={[styles.plate, place, { backgroundColor: background, borderRadius: borderRadius.lg }]}>
      {isSlow ? <OrvikLoading size="xxs" /> : null}
      <View style={styles.words}>
        <Speaker style={{ paddingTop: 0, marginBottom: spacing.sm }} />
        <AnnouncedText size="body2" color="primary" style={styles.text}>
          {words}
        </AnnouncedText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  plate: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', maxWidth: 480 },
  words: { flexShrink: 1 },
  text: { textAlign: 'center' },
});
