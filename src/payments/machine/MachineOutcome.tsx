/** What has become of the door, with a sign that is seen before the words are read. */

import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { DURATION_ENTRANCE, DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { HoldView } from './hold';
import { MachineSuccessIcon } from './MachineSuccessIcon';
import { presentMachineError } from './presentMachineError';

interface SignProps {
  readonly sign: ReactNode;
  readonly title: string;
  readonly text: string;
}

function Sign({ sign, title, text }: SignProps) {
  const { spacing } = useTheme();
  return (
    <View style={[styles.centred, { gap: spacing.xl, paddingVertical: spacing.xl }]}>
      {sign}
      <Animated.View entering={FadeIn.delay(DURATION_STANDARD).duration(DURATION_ENTRANCE)}>
        <Announced words={listTexts(title, text)} style={{ gap: spacing.xs }}>
          <OrvikText size="heading1" weight="bold" accessibilityRole="header" style={styles.text}>
            {title}
          </OrvikText>
          <OrvikText color="secondary" style={styles.text}>
            {text}
          </OrvikText>
        </Announced>
      </Animated.View>
    </View>
  );
}

export function MachineOutcome({ phase, error }: Pick<HoldView, 'phase' | 'error'>) {
  const { t, locale } = useTranslation();
  const { size } = useTheme();
  if (phase === 'offline') {
    const sign = <OrvikIcon name="wifi-off" type="material" size={size.m48} color="secondary" />;
    return <Sign sign={sign} title={t('err.network_required')} text={t('machine.error.checkConnection')} />;
  }
  if (phase === 'online') {
    const sign = <OrvikIcon name="wifi" type="material" size={size.m48} color="success" />;
    return <Sign sign={sign} title={t('machine.network.restored')} text={t('machine.network.readyToContinue')} />;
  }
  if (error) {
    const { titleKey, subtext } = presentMachineError(error, t, locale);
    const sign = <OrvikLoading size={size.m100} status="error" playSoundEffect playHaptic />;
    return <Sign sign={sign} title={t(titleKey)} text={subtext} />;
  }
  const sign = <MachineSuccessIcon size={size.m120} />;
  return <Sign sign={sign} title={t('machine.success.doorUnlocked')} text={t('machine.success.takeWhatYouNeed')} />;
}

const styles = StyleSheet.create({
  centred: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
