/**
 * The screen of a form below a card: its content scrolls away under the card into a fog, the brand's
 * name stands above, and what is to be pressed stays above the keyboard.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FormScrollView } from '@/forms/form/FormScrollView';
import { Fog } from '@/shared/ui/scrolling/Fog';
import { FIXED_BOTTOM_POSITION, FIXED_POSITION, OVER_CONTENT } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import { BrandRow } from '../flow/BrandRow';
import type { JoinLayout } from '../flow/useJoinLayout';
import { useKeyboardRetreat } from '../flow/useKeyboardRetreat';

const MOST_WIDTH = 480;

interface FormFrameProps {
  readonly layout: JoinLayout;
  readonly brandName: string;
  /** Lies at the bottom, over the content. */
  readonly footer: ReactNode;
  readonly children: ReactNode;
}

export function FormFrame({ layout, brandName, footer, children }: FormFrameProps) {
  const { colors, spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { contentTopOffset, header } = layout;
  const retreat = useKeyboardRetreat(contentTopOffset);
  const background = colors.background.tertiary;
  const footerHeight = TOOLBAR_CONSTANTS.HEIGHT + 2 * spacing.md;
  const footerReach = (bottom || spacing.xl) + footerHeight;
  return (
    <View style={[FIXED_POSITION, { backgroundColor: background }]}>
      <Animated.View style={[OVER_CONTENT, styles.untouchable, retreat]}>
        {/* Nothing shows beside the card. */}
        <Fog color={background} height={contentTopOffset + spacing.md} denseHeight={contentTopOffset - spacing.sm} />
        <View style={[styles.header, header]}>
          <BrandRow name={brandName} />
        </View>
      </Animated.View>
      <FormScrollView
        bottomOffset={footerHeight + spacing.md}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{
          paddingTop: contentTopOffset + spacing.md,
          paddingBottom: footerReach + spacing.xxl,
          paddingHorizontal: spacing.xl,
        }}
      >
        <View style={[styles.column, { gap: spacing.xl }]}>{children}</View>
      </FormScrollView>
      <View style={[FIXED_BOTTOM_POSITION, styles.untouchable]}>
        <Fog color={background} isUpward height={footerReach + spacing.xxl} denseHeight={footerReach} />
      </View>
      {footer}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { width: '100%', maxWidth: MOST_WIDTH, alignSelf: 'center' },
  untouchable: { pointerEvents: 'none' },
  header: { position: 'absolute', left: 0, right: 0 },
});
