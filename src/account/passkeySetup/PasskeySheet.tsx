/** What a passkey is good for, and the button that makes one. */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { BiometricService } from '@/data/secure/biometrics';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { setUpPasskey } from './passkeySetup';

const VARIANTS = {
  default: { title: 'passkey.titleDefault', text: 'passkey.descriptionDefault', button: 'buttons.continue' },
  logout: { title: 'passkey.titleLogout', text: 'passkey.descriptionLogout', button: 'passkey.setupAndLogout' },
} as const;
type Variant = keyof typeof VARIANTS;

/** Of the sensors that people know by a name of their own. */
const GLYPHS: Readonly<Partial<Record<string, string>>> = { FaceID: 'face', TouchID: 'fingerprint' };

/** With everything on it, in points, while texts have their usual size. */
const LOWEST = 640;

const BENEFITS = [
  { glyph: 'lock_open', label: 'passkey.benefitSimpleLabel', text: 'passkey.benefitSimpleDesc' },
  { glyph: 'verified_user', label: 'passkey.benefitSecureLabel', text: 'passkey.benefitSecureDesc' },
  { glyph: 'electric_bolt', label: 'passkey.benefitSpeedyLabel', text: 'passkey.benefitSpeedyDesc' },
] as const;

interface PasskeySheetProps extends Asking<true> {
  readonly variant: Variant;
  readonly accountId: string;
}

export function PasskeySheet({ variant, accountId, onAnswer, onClose, safeAreaBottomInset }: PasskeySheetProps) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const [sensor, setSensor] = useState<string>();
  const [isBusy, setBusy] = useState(false);
  const { height } = useWindowSize();
  // Without it the buttons matter more than what speaks for them.
  const hasRoom = height >= LOWEST * getFontScale();
  useEffect(() => {
    let isGone = false;
    void BiometricService.isAvailable().then(({ biometryType }) => {
      if (!isGone) setSensor(biometryType);
    });
    return () => {
      isGone = true;
    };
  }, []);

  const ownGlyph = GLYPHS[sensor ?? ''];
  const biometric = ownGlyph ? BiometricService.getBiometryDisplayName(sensor) : t('passkey.biometricGeneric');
  const { title, text, button } = VARIANTS[variant];
  const setUp = async () => {
    setBusy(true);
    const isDone = await setUpPasskey(accountId);
    setBusy(false);
    if (isDone) onAnswer(true);
  };
  return (
    <SheetContent title={t(title)} message={t(text, { biometric })} {...{ onClose, safeAreaBottomInset }}>
      {hasRoom ? (
        <View
          style={{
            gap: spacing.lg,
            padding: spacing.lg,
            borderRadius: borderRadius.xl,
            backgroundColor: colors.background.grouped,
          }}
        >
          {BENEFITS.map(({ glyph, label, text: benefit }, index) => (
            <View key={label} style={[styles.row, { gap: spacing.lg }]}>
              <OrvikIcon
                name={(index === 0 && ownGlyph) || glyph}
                type="material"
                size="heading3"
                color="secondary"
                aria-hidden
              />
              <View style={styles.fill}>
                <OrvikText weight="600">{t(label)}</OrvikText>
                <OrvikText size="caption2" color="secondary">
                  {t(benefit, { biometric })}
                </OrvikText>
              </View>
            </View>
          ))}
        </View>
      ) : null}
      <View style={{ gap: spacing.sm }}>
        <OrvikButton size="lg" title={t(button)} loading={isBusy ? {} : null} onPress={setUp} />
        {variant === 'logout' ? (
          <OrvikButton
            variant="clear"
            color="secondary"
            title={t('passkey.justLogout')}
            disabled={isBusy}
            onPress={() => onAnswer(true)}
          />
        ) : null}
      </View>
    </SheetContent>
  );
}

/** True when there is a passkey afterwards, or when somebody who signs out wants to go without one. */
export const offerPasskey = async (
  accountId: string,
  variant: Variant = 'default',
  title = '',
  /** Gets the handle by which `ModalManager` takes the sheet away. */
  onShown?: (handle: string) => void,
): Promise<boolean> =>
  (await askInSheet(
    PasskeySheet,
    { accountId, variant },
    { title, onShown, backdropPressBehavior: 'close', contentScroll: true },
  )) === true;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
