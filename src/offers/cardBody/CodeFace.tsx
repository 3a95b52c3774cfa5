/** The code for the staff, black on white with air around it. A small dot moves, so that nobody takes it for a picture. */

import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  FadeOut,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { isSquareBarcode, normalizeBarcodeTypeEnum } from '@/core/barcodes/barcodeTypes';
import { feel } from '@/core/events/feel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { clipboard } from '@/platform/clipboard';
import { BarcodeRenderer } from '@/scanning/BarcodeRenderer';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { DURATION_FAST, DURATION_QUICK, EASING_LOOP, ESSENTIAL_MOTION, SPRING_HUD } from '@/shared/ui/theme/motion';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FaceTitle } from './FaceTitle';
import type { ShownCode } from './useCodeFace';

const SQUARE_SIDE = 160;
const BAR_HEIGHT = 80;
const COPIED_MS = 1500;

interface CodeFaceProps {
  readonly title: string;
  readonly code: ShownCode;
  readonly width: number;
  readonly height: number;
  readonly onDone: () => void;
}

/** The smallest phones leave a card less. Then everything makes room for the code. */
const LOW = 480;

function codeSize(type: string, room: number): { width: number; height: number } {
  const side = Math.min(SQUARE_SIDE, room);
  return isSquareBarcode(type) ? { width: side, height: side } : { width: room, height: BAR_HEIGHT };
}

export function CodeFace({ title, code: { barcode, barcodeType }, width, height, onDone }: CodeFaceProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const size = codeSize(barcodeType, width - 2 * spacing.xl);
  const isLow = height < LOW;
  const [edge, gap] = isLow ? [spacing.lg, spacing.md] : [spacing.xl, spacing.lg];
  return (
    <View style={[styles.face, { paddingVertical: edge, gap }]}>
      <View style={{ paddingHorizontal: spacing.xl }}>
        <FaceTitle text={title} lines={isLow ? 1 : undefined} />
      </View>
      {barcode ? (
        <View style={[styles.middle, { gap }]}>
          <View style={[styles.paper, { paddingVertical: isLow ? 0 : edge }]}>
            <BarcodeRenderer
              barcode={{ value: barcode, type: normalizeBarcodeTypeEnum(barcodeType) }}
              fixedSize={size}
            />
          </View>
          <LiveDot />
          <CodeText code={barcode} />
        </View>
      ) : (
        <View style={[styles.middle, { paddingHorizontal: spacing.xl }]}>
          <OrvikText size="body2" color="secondary" style={styles.centred}>
            {t('offer.barcode.noBarcode')}
          </OrvikText>
        </View>
      )}
      <OrvikButton
        color="secondary"
        title={t('buttons.done')}
        accessibilityLabel={t('offer.a11y.doneViewingBarcode')}
        onPress={onDone}
        style={{ marginHorizontal: spacing.xl }}
      />
    </View>
  );
}

function LiveDot() {
  const { colors } = useTheme();
  const opacity = useSharedValue(0.4);
  const shift = useSharedValue(0);
  useEffect(() => {
    const pulse = { duration: 1200, easing: EASING_LOOP, reduceMotion: ESSENTIAL_MOTION };
    opacity.value = withRepeat(withTiming(1, pulse), -1, true, undefined, ESSENTIAL_MOTION);
    shift.value = withRepeat(withTiming(20, { duration: 2400, easing: EASING_LOOP }), -1, true);
  }, [opacity, shift]);
  const style = useAnimatedStyle(() => ({ opacity: opacity.value, transform: [{ translateX: shift.value }] }));
  return <Animated.View style={[styles.dot, { backgroundColor: colors.text.primary }, style]} />;
}

function CodeText({ code }: { readonly code: string }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  /** How often it was copied; the note goes some time after the first. */
  const [isCopied, setCopied] = useState(false);
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [isCopied]);
  const copy = async () => {
    await clipboard.write(code);
    feel('impactLight');
    setCopied(true);
  };
  return (
    <View>
      {isCopied ? <CopiedNote /> : null}
      <OrvikButton
        variant="clear"
        size="sm"
        color={colors.text.primary}
        title={code}
        titleStyle={styles.code}
        icon={{ name: 'content_copy', type: 'material', position: 'right' }}
        accessibilityLabel={t('offer.a11y.code', { code })}
        onPress={copy}
      />
    </View>
  );
}

function CopiedNote() {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius, shadow } = useTheme();
  const scale = useSharedValue(0.8);
  const opacity = useSharedValue(0);
  useEffect(() => {
    scale.value = withSpring(1, SPRING_HUD);
    opacity.value = withTiming(1, { duration: DURATION_FAST });
  }, [scale, opacity]);
  const style = useAnimatedStyle(() => ({ opacity: opacity.value, transform: [{ scale: scale.value }] }));
  const look = {
    gap: spacing.xs,
    top: -spacing.xxl,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.xxs,
    borderRadius: borderRadius.xl,
    backgroundColor: colors.background.tertiary,
  };
  return (
    <Animated.View
      pointerEvents="none"
      exiting={FadeOut.duration(DURATION_QUICK)}
      style={[FLEX_ROW_CENTER, styles.note, look, shadowStyle(shadow.secondary), style]}
    >
      <OrvikIcon name="check_circle" type="material" size="caption2" color="success" accessible={false} />
      <AnnouncedText size="caption1">{t('offer.barcode.copied')}</AnnouncedText>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  face: { flex: 1 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  paper: { alignSelf: 'stretch', alignItems: 'center', backgroundColor: '#FFFFFF' },
  centred: { textAlign: 'center' },
  dot: { width: 6, height: 6, borderRadius: 3, marginLeft: -20 },
  code: { letterSpacing: 2 },
  note: { position: 'absolute', alignSelf: 'center' },
});
