/** The first screen before sign-in, until onboarding is built: what Orvik is for, and cards to look forward to. */
import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { app } from '@/core/device/deviceFacts';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useRealmQuery } from '@/data/hooks/live';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import AppLogo from '@/shared/ui/logo/AppLogo';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { SPLASH_COLOR } from '../splash/SplashOverlay';
import { SignInForm } from './SignInForm';

const LOGO_SIZE = 80;
const SHOWN_CARDS = 4;
const CARD_RATIO = 1012 / 638;
const IN_LIBRARY = 'state == "active" && visible == true && deletedAt == null && discover.enabled == true';
/** White does not stand out enough from the amber to be read. */
const INK = '#2B1D00';

export function WelcomeScreen() {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.screen, { paddingTop: top + spacing.xxl }]}>
      <View style={[styles.column, { paddingHorizontal: spacing.xxl, gap: spacing.xl }]}>
        <View style={styles.logo}>
          <AppLogo variant="white" size={LOGO_SIZE} />
        </View>
        <OrvikText size="display1" color={INK} accessibilityRole="header">
          {t('auth.value')}
        </OrvikText>
        {__DEV__ || !app.isProduction ? <SignInForm /> : null}
        <Cards />
      </View>
    </View>
  );
}

function Cards() {
  const { borderRadius, shadow } = useTheme();
  const masters = useRealmQuery<CardMaster>('CardMaster', (all) =>
    all.filtered(IN_LIBRARY).sorted('priority', true),
  ).slice(0, SHOWN_CARDS);
  return (
    <View style={styles.stack}>
      {masters.map(({ id, images, brand }, index) => (
        <Image
          key={id}
          source={images[0]?.front}
          accessibilityLabel={brand?.short ?? undefined}
          transition={150}
          style={[
            { borderRadius: borderRadius.lg, backgroundColor: brand?.color ?? INK },
            index > 0 ? styles.card : styles.firstCard,
            shadowStyle(shadow.primary),
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', backgroundColor: SPLASH_COLOR, overflow: 'hidden' },
  column: { flex: 1, width: '100%', maxWidth: 480 },
  /** The drawing has air around it; its outline belongs in line with the text. */
  logo: { marginLeft: -LOGO_SIZE / 8 },
  /** The last card leaves the screen at its lower edge. */
  stack: { flex: 1, marginBottom: -40 },
  firstCard: { aspectRatio: CARD_RATIO, marginTop: 'auto' },
  card: { aspectRatio: CARD_RATIO, marginTop: '-44%' },
});
