import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { AnimatedStyle } from 'react-native-reanimated';
import type { CardViewMode } from '@/cards/presentation/useCardViewModePersistence';
import { useTranslation } from '@/core/i18n/useTranslation';
import { NavButton } from '@/shared/ui/buttons/NavButton';
import { FloatingHeader } from '@/shared/ui/headers/FloatingHeader';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const ICON_SIZE = 24;

export interface CardListHeaderProps {
  readonly viewMode: CardViewMode;
  /** Without it there is no choice between the views. */
  readonly onViewModeToggle?: () => void;
  readonly onAddCardPress: () => void;
  readonly onScannerPress?: () => void;
  readonly onTitlePress?: () => void;
  readonly onTitleLongPress?: () => void;
  readonly onHeaderLayout: (height: number) => void;
  readonly backdropStyle: StyleProp<AnimatedStyle<ViewStyle>>;
  readonly backdropExtendBy: number;
}

export function CardListHeader({
  viewMode,
  onViewModeToggle,
  onAddCardPress,
  onScannerPress,
  onTitlePress,
  onTitleLongPress,
  onHeaderLayout,
  backdropStyle,
  backdropExtendBy,
}: CardListHeaderProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const isBig = viewMode === 'big';
  return (
    <FloatingHeader
      kind="tab"
      title={t('card.wallet')}
      onTitlePress={onTitlePress}
      onTitleLongPress={onTitleLongPress}
      onHeightChange={onHeaderLayout}
      backdropAnimatedStyleOverride={backdropStyle}
      backdropExtendBy={backdropExtendBy}
      action={
        <View style={[styles.buttons, { gap: spacing.sm }]}>
          {onScannerPress && (
            <NavButton
              icon={{ name: 'scan-anything', size: ICON_SIZE }}
              accessibilityLabel={t('card.list.scan')}
              onPress={onScannerPress}
            />
          )}
          {onViewModeToggle && (
            <NavButton
              icon={{ name: isBig ? 'list-small-card' : 'list-big-card', size: ICON_SIZE }}
              accessibilityLabel={t(isBig ? 'card.list.showSmall' : 'card.list.showBig')}
              onPress={onViewModeToggle}
            />
          )}
          <NavButton
            variant="solid"
            icon={{ name: 'add', type: 'material' }}
            accessibilityLabel={t('card.add')}
            onPress={onAddCardPress}
          />
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({ buttons: { flexDirection: 'row', alignItems: 'center' } });
