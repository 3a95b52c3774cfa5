/** A list of choices that rises from the bottom, with the way out apart from it. */
import { useState } from 'react';
import { Pressable, ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useWindowSize } from '@/platform/windowSize';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { OrvikText, type OrvikTextProps } from '@/shared/ui/primitives/OrvikText';
import { useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { NO_CHOICE } from './showDialog';
import { type SheetNavigation, showTransparentModal } from './transparentModal';

interface ActionSheetOption {
  readonly label: string;
  readonly isDestructive?: boolean;
  readonly onPress?: () => void;
}

interface ActionSheetProps {
  readonly title?: string;
  readonly titleProps?: OrvikTextProps;
  readonly options: readonly ActionSheetOption[];
  readonly onClose: () => void;
}

export function ActionSheet({ title, titleProps, options, onClose }: ActionSheetProps) {
  const { t } = useTranslation();
  const { colors, spacing, size, borderRadius } = useTheme();
  const insets = useSafeAreaInsets();
  const window = useWindowSize();
  const panel = { backgroundColor: colors.background.elevated, borderRadius: borderRadius.lg };
  const line = { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.border.secondary };
  const cancelHeight = size.m56;

  return (
    <View style={{ gap: spacing.sm, paddingHorizontal: spacing.sm, paddingBottom: insets.bottom || spacing.xl }}>
      <ScrollView
        bounces={false}
        stickyHeaderIndices={title ? [0] : undefined}
        style={[
          panel,
          styles.list,
          { maxHeight: window.height - insets.top - size.headerBar - insets.bottom - cancelHeight },
        ]}
      >
        {title ? (
          <View style={[styles.row, { padding: spacing.md, backgroundColor: colors.background.elevated }]}>
            <OrvikText
              accessibilityRole="header"
              size="caption2"
              color="tertiary"
              numberOfLines={2}
              ellipsizeMode="middle"
              style={styles.label}
              {...titleProps}
            >
              {title}
            </OrvikText>
          </View>
        ) : null}
        {Object.entries(options).map(([place, { label, isDestructive, onPress }]) => (
          <Row
            key={place}
            label={label}
            color={isDestructive ? 'error' : 'system'}
            style={title || place !== '0' ? line : undefined}
            onPress={() => {
              onPress?.();
              onClose();
            }}
          />
        ))}
      </ScrollView>
      <Row label={t('buttons.cancel')} color="system" weight="600" style={panel} onPress={onClose} />
    </View>
  );
}

interface RowProps {
  readonly label: string;
  readonly color: 'system' | 'error';
  readonly weight?: '600';
  readonly style?: StyleProp<ViewStyle>;
  readonly onPress: () => void;
}

function Row({ label, color, weight, style, onPress }: RowProps) {
  const { colors, spacing, size } = useTheme();
  const [isPressed, setPressed] = useState(false);
  return (
    <Pressable
      accessibilityRole="button"
      onPress={useGuardedCallback(onPress)}
      onPressIn={() => setPressed(true)}
      onPressOut={() => setPressed(false)}
      style={[
        styles.row,
        { minHeight: size.m56, padding: spacing.md },
        style,
        isPressed && { backgroundColor: colors.background.grouped },
      ]}
    >
      <OrvikText size="body2" color={color} weight={weight} style={styles.label}>
        {label}
      </OrvikText>
    </Pressable>
  );
}

interface ActionSheetRequest extends Omit<ActionSheetProps, 'onClose'> {
  /** What the choices are about, for screen readers, where no title says it. */
  readonly 'aria-label'?: string;
  readonly dismissible?: boolean;
  /** Shows the sheet on a route of this navigator; a tap beside it then always closes it. */
  readonly navigation?: SheetNavigation;
}

/** The sheet draws its own panels, and keeps the bottom edge free itself. */
const ON_ROUTE = {
  hideHandle: true,
  edgeToEdgeBottom: true,
  backdropOpacity: 0,
  backgroundStyle: { backgroundColor: 'transparent' },
} as const;

/**
 * Resolves with the index of the chosen option, or with -1: once the sheet has slid away or, on a
 * route, as soon as an option is pressed.
 */
export function showActionSheet({
  options,
  dismissible = true,
  navigation,
  ...heading
}: ActionSheetRequest): Promise<number> {
  return new Promise((resolve) => {
    let chosen = NO_CHOICE;
    const choosing = options.map(({ onPress, ...option }, index) => ({
      ...option,
      onPress() {
        chosen = index;
        onPress?.();
        if (navigation) resolve(index);
      },
    }));
    const content = { component: ActionSheet, props: { ...heading, options: choosing } };
    const settle = () => resolve(chosen);
    if (navigation) {
      showTransparentModal(navigation, { ...content, ...ON_ROUTE, onClose: settle });
      return;
    }
    void ModalManager.showModal({
      ...content,
      position: 'bottom',
      animationType: 'slide',
      backdropDismiss: dismissible,
      onAfterClose: settle,
    });
  });
}

const styles = StyleSheet.create({
  list: { flexGrow: 0 },
  row: { alignItems: 'center', justifyContent: 'center' },
  label: { textAlign: 'center' },
});
