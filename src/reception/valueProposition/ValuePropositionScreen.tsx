/** Shows a newcomer whom no brand has sent a card yet what waits behind the last step. */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useMemo, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeInDown, useReducedMotion } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getReceptionServices } from '@/core/services';
import { useRealm } from '@/data/hooks/live';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { AppLogo } from '@/shared/ui/logo/AppLogo';
import type { MorphView } from '@/shared/ui/morph/context';
import { GroundedView } from '@/shared/ui/morph/GroundedView';
import { activateForwardMorph } from '@/shared/ui/morph/orchestrator';
import { useSharedElementSource } from '@/shared/ui/morph/useSharedElementSource';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useOnboardingHost } from '../host';
import type { ReceptionNavigation } from '../navigation/routes';
import { getProfileLogoPlace, LOGO_FLIGHT } from '../start/logoFlight';
import { useSmallWindow } from '../start/useSmallWindow';
import { ReceptionStep } from '../state/steps';
import { CardWall } from './CardWall';
import { getWelcomeCardImagesForLocale } from './welcomeCards';

const SOURCE = 'ValuePropositionScreen';

const VALUES: ReadonlyArray<{ readonly icon: string; readonly label: TranslationKey }> = [
  { icon: 'card-outline', label: 'reception.values.card' },
  { icon: 'orvik-heart-outline', label: 'reception.values.discover' },
  { icon: 'shopping-bag', label: 'reception.values.shopping' },
];

/** The logo has drawn itself by then; words and tiles follow each other. */
const ENTRANCE_MS = { logo: 100, headline: 1200, subheadline: 1300, values: 1400, button: 1600 };
const fadeAt = (delay: number) => FadeIn.delay(delay).duration(600);

export function ValuePropositionScreen() {
  const { t } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { isLow } = useSmallWindow();
  const database = useRealm();
  const images = useMemo(() => getWelcomeCardImagesForLocale(database), [database]);
  const ref = useSharedElementSource(LOGO_FLIGHT);
  const goOn = useWayOn(ref);
  const isButtonShown = useTimeHasCome(ENTRANCE_MS.button);
  useFreshCards();
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.secondary }]}>
      <CardWall images={images} />
      <ScrollView contentContainerStyle={[styles.content, { paddingTop: top + spacing.xl, padding: spacing.xl }]}>
        <View style={[styles.column, { gap: spacing.xl }]}>
          <Animated.View entering={FadeInDown.delay(ENTRANCE_MS.logo).duration(500)} style={styles.centre} aria-hidden>
            <Animated.View ref={ref} collapsable={false}>
              <GroundedView id={LOGO_FLIGHT}>
                <AppLogo
                  animated
                  variant="solid"
                  size={isLow ? size.m100 : size.m144}
                  strokeColor={colors.background.secondary}
                />
              </GroundedView>
            </Animated.View>
          </Animated.View>
          <View style={{ gap: spacing.sm }}>
            <Animated.View entering={fadeAt(ENTRANCE_MS.headline)}>
              <OrvikText size="display1" accessibilityRole="header" style={styles.text}>
                {t('reception.valueProp.headline')}
              </OrvikText>
            </Animated.View>
            <Animated.View entering={fadeAt(ENTRANCE_MS.subheadline)}>
              <OrvikText size="title1" color="secondary" style={styles.text}>
                {t('reception.valueProp.subheadline')}
              </OrvikText>
            </Animated.View>
          </View>
          <Animated.View entering={fadeAt(ENTRANCE_MS.values)} style={[styles.values, { gap: spacing.md }]}>
            {VALUES.map((value) => (
              <ValueTile key={value.icon} {...value} />
            ))}
          </Animated.View>
        </View>
      </ScrollView>
      <Animated.View
        {...unreachable(!isButtonShown)}
        entering={FadeInDown.delay(ENTRANCE_MS.button).duration(400)}
        style={[
          { pointerEvents: isButtonShown ? 'auto' : 'none' },
          styles.footer,
          { padding: spacing.xl, paddingTop: 0, paddingBottom: (bottom || spacing.md) + spacing.md },
        ]}
      >
        <OrvikButton
          size="lg"
          title={t('reception.valueProp.cta')}
          accessibilityHint={t('reception.valueProp.ctaHint')}
          icon={{ name: 'arrow_forward', type: 'material', position: 'right' }}
          onPress={goOn}
          style={styles.column}
        />
      </Animated.View>
    </View>
  );
}

function ValueTile({ icon, label }: (typeof VALUES)[number]) {
  const { t } = useTranslation();
  const { colors, size, spacing, borderRadius, borderWidth } = useTheme();
  const { isNarrow } = useSmallWindow();
  const brand = colors.background.brand;
  return (
    <View
      style={[
        styles.tile,
        { height: size.m120, gap: spacing.sm, borderRadius: borderRadius.lg, borderWidth: borderWidth.md },
        { borderColor: brand, backgroundColor: colors.background.secondary },
      ]}
    >
      <View style={[StyleSheet.absoluteFill, { backgroundColor: applyOpacity(brand, 0.06) }]} />
      <OrvikIcon name={icon} size={size.m40} color={brand} accessible={false} aria-hidden />
      <OrvikText
        size={isNarrow ? 'caption2' : 'body2'}
        weight="400"
        numberOfLines={1}
        adjustsFontSizeToFit
        style={styles.text}
      >
        {t(label)}
      </OrvikText>
    </View>
  );
}

/** What fades in later must not take touches before. */
function useTimeHasCome(delay: number): boolean {
  const isStill = useReducedMotion();
  const [hasCome, setCome] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setCome(true), delay);
    return () => clearTimeout(timer);
  }, [delay]);
  return isStill || hasCome;
}

/** The logo goes ahead to the next screen. */
function useWayOn(logo: MorphView) {
  const navigation = useNavigation<ReceptionNavigation>();
  const { width } = useWindowSize();
  const { top } = useSafeAreaInsets();
  const isLeaving = useRef(false);
  return () => {
    if (isLeaving.current) return;
    getReceptionServices().receptionService.transitionToStep(ReceptionStep.PROFILE_SETUP);
    isLeaving.current = true;
    feel('selection', 'value_proposition_accepted');
    const targetRect = getProfileLogoPlace(width, top);
    activateForwardMorph({
      id: LOGO_FLIGHT,
      element: { elementType: 'logo' },
      source: logo,
      borderRadius: targetRect.borderRadius,
      targetRect,
      navigate: () => navigation.replace('ProfileSetup'),
    });
  };
}

/** Brings what the brands have changed since the app was made, before the wallet offers their cards. */
function useFreshCards(): void {
  const { startParty } = useOnboardingHost();
  useEffect(() => {
    void startParty().then(() =>
      emitSystemEvent(Events.SYNC_MODEL_REQUESTED, { models: 'CardMaster' }, undefined, SOURCE),
    );
  }, [startParty]);
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  column: { width: '100%', maxWidth: 480 },
  centre: { alignItems: 'center' },
  text: { textAlign: 'center' },
  values: { flexDirection: 'row' },
  tile: { flex: 1, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  footer: { alignItems: 'center' },
});
