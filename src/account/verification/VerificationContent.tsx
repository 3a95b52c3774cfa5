/** What a screen that asks for a one-time code shows: where the code went, its boxes, and what to do without one. */
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { VerificationChannel } from '@/account/oneTimeCode';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useLongWait } from '@/core/util/useLongWait';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { ErrorLine } from '../parts/ErrorLine';
import { OTPCodeInput, type OTPCodeInputProps } from './OTPCodeInput';
import { ResendCodeSection } from './ResendCodeSection';

const CHANNEL_SIGNS: Readonly<Record<VerificationChannel, Pick<ComponentProps<typeof OrvikIcon>, 'name' | 'type'>>> = {
  [VerificationChannel.SMS]: { name: 'comment-outline' },
  [VerificationChannel.WHATSAPP]: { name: 'whatsapp' },
  [VerificationChannel.VOICE]: { name: 'call', type: 'material' },
};

/** Whoever waits for longer is told so. */
const UNNOTICED_MS = 1000;

interface VerificationContentProps extends OTPCodeInputProps {
  readonly channel: VerificationChannel;
  /** As people write it. */
  readonly number: string;
  readonly error: string | null;
  /** By itself one that can be read on the amber of the first screens. */
  readonly errorColor?: ComponentProps<typeof OrvikText>['color'];
  readonly resend: ComponentProps<typeof ResendCodeSection>;
  /** Absent while a complete code is submitted by itself. */
  readonly onVerify?: () => void;
  readonly isBusy: boolean;
}

export function VerificationContent({
  channel,
  number,
  error,
  errorColor = '#8A1010',
  resend,
  onVerify,
  isBusy,
  ...boxes
}: VerificationContentProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const isLongWait = useLongWait(isBusy, UNNOTICED_MS);
  return (
    <View style={{ gap: spacing.xl }}>
      <View style={{ gap: spacing.sm }}>
        <OrvikText size="heading4" accessibilityRole="header">
          {t('reception.phoneVerification.title', { channel: t(`reception.phoneVerification.${channel}Channel`) })}
        </OrvikText>
        <View style={[styles.line, { gap: spacing.sm }]}>
          <OrvikIcon {...CHANNEL_SIGNS[channel]} size="title1" color="primary" accessible={false} aria-hidden />
          <OrvikText size="title2" weight="600" selectable>
            {number}
          </OrvikText>
        </View>
      </View>
      <View style={{ gap: spacing.sm }}>
        <OTPCodeInput {...boxes} onSubmitEditing={onVerify} disabled={isBusy} />
        <ErrorLine text={error} color={errorColor} />
      </View>
      {onVerify || isLongWait ? (
        <OrvikButton
          size="lg"
          color="primary"
          title={t('reception.phoneVerification.verify')}
          disabled={boxes.code.length === 0}
          loading={isBusy ? {} : null}
          onPress={onVerify}
        />
      ) : null}
      <View style={styles.resend}>
        <ResendCodeSection {...resend} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center' },
  resend: { alignItems: 'flex-start' },
});
