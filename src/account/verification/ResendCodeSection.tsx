/** The way to another code when the first doesn't arrive: after a while, by other channels, or with support's help. */

import { memo } from 'react';
import { Keyboard } from 'react-native';
import { VerificationChannel } from '@/account/oneTimeCode';
import { useTranslation } from '@/core/i18n/useTranslation';
import { addZero } from '@/core/time/hourMinute';
import { capitalized } from '@/core/util/text';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SIZE } from '@/shared/ui/theme/tokens';

/** Apps that a channel needs on the phone. */
const NEEDED_APPS: Readonly<Record<VerificationChannel, readonly string[]>> = {
  [VerificationChannel.SMS]: [],
  [VerificationChannel.WHATSAPP]: ['whatsapp'],
  [VerificationChannel.VOICE]: [],
};

const getOfferedChannels = (detectedApps: readonly string[]): VerificationChannel[] =>
  Object.values(VerificationChannel).filter((channel) =>
    NEEDED_APPS[channel].every((app) => detectedApps.includes(app)),
  );

interface ResendCodeSectionProps {
  readonly countdown: number;
  readonly detectedApps: readonly string[];
  readonly disabled?: boolean;
  /** A new code has been asked for. */
  readonly isSending?: boolean;
  readonly onResendCode: (channel: VerificationChannel) => void;
  readonly onContactSupport: () => void;
}

export const ResendCodeSection = memo(function ResendCodeSection({
  countdown,
  detectedApps,
  disabled = false,
  isSending = false,
  onResendCode,
  onContactSupport,
}: ResendCodeSectionProps) {
  const { t } = useTranslation();
  if (countdown > 0) {
    const time = `${Math.floor(countdown / 60)}:${addZero(countdown % 60)}`;
    return (
      <OrvikText size="caption2" style={{ lineHeight: SIZE.minHeight, fontVariant: ['tabular-nums'] }}>
        {t('reception.phoneVerification.resendCountdown', { time })}
      </OrvikText>
    );
  }
  const ask = () => {
    Keyboard.dismiss();
    const channels = getOfferedChannels(detectedApps).map((channel) => ({
      // The word also stands within a sentence.
      label: capitalized(t(`reception.phoneVerification.${channel}Channel`)),
      onPress: () => onResendCode(channel),
    }));
    const support = { label: t('reception.phoneVerification.contactSupport'), onPress: onContactSupport };
    return showActionSheet({ title: t('reception.phoneVerification.resendVia'), options: [...channels, support] });
  };
  return (
    <OrvikButton
      variant="clear"
      size="sm"
      color="primary"
      title={t('reception.phoneVerification.resendCode')}
      disabled={disabled}
      loading={isSending ? {} : null}
      onPress={ask}
      style={{ minHeight: SIZE.minHeight, paddingHorizontal: 0 }}
    />
  );
});
