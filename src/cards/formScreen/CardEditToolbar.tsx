/** The bottom bar of the screens that fill in or change a card: back, the main action, delete. */

import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import { feel } from '@/core/events/feel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FloatingToolbar } from '@/shared/ui/scrolling/FloatingToolbar';
import { Toolbar, type ToolbarItem } from '@/shared/ui/scrolling/Toolbar';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';

export interface CardEditToolbarProps {
  readonly primaryButtonLabel: string;
  readonly onPrimaryPress: () => unknown;
  readonly onBackPress: () => unknown;
  readonly showDeleteButton?: boolean;
  readonly onDeletePress?: () => unknown;
  readonly isPrimaryLoading?: boolean;
  /** Shows a tick in place of the title. */
  readonly isPrimarySuccess?: boolean;
  readonly isPrimaryDisabled?: boolean;
  /** Said once loading takes too long; from then on the person may leave. */
  readonly longWaitNote?: string;
  /** Of the layer that the bar lies on; it may be an animated one. */
  readonly style?: ComponentProps<typeof Animated.View>['style'];
}

const BACK_ICON_SIZE = 20;

export function CardEditToolbar({
  primaryButtonLabel,
  onPrimaryPress,
  onBackPress,
  showDeleteButton = false,
  onDeletePress,
  isPrimaryLoading = false,
  isPrimarySuccess = false,
  isPrimaryDisabled = false,
  longWaitNote,
  style,
}: CardEditToolbarProps) {
  const { t } = useTranslation();
  const { spacing, isNarrow } = useTheme();
  const isBusy = isPrimaryLoading || isPrimarySuccess;
  const items: ToolbarItem[] = [
    {
      id: 'back',
      position: 'left',
      icon: { name: 'arrow_back_ios_new', type: 'material', size: BACK_ICON_SIZE },
      color: 'tertiary',
      accessibilityLabel: t('buttons.back'),
      disabled: isBusy && !longWaitNote,
      onPress: () => {
        feel('impactLight', 'card_edit_back');
        return onBackPress();
      },
      testID: 'card-edit-back',
    },
    {
      id: 'primary',
      position: 'center',
      render: () => (
        <OrvikButton
          key="primary"
          title={isPrimarySuccess ? '' : primaryButtonLabel}
          accessibilityLabel={primaryButtonLabel}
          icon={isPrimarySuccess ? { name: 'check', type: 'material' } : undefined}
          loading={isPrimaryLoading && !isPrimarySuccess ? {} : null}
          // While it loads it takes no presses, and keeps the focus.
          disabled={isPrimaryDisabled || isPrimarySuccess}
          disableAutoDisabledStyle={isPrimarySuccess}
          onPress={() => {
            feel('impactMedium', 'card_edit_primary');
            return onPrimaryPress();
          }}
          style={[styles.primary, isNarrow && { paddingHorizontal: spacing.xs }]}
          testID="card-edit-primary"
        />
      ),
    },
    {
      id: 'delete',
      position: 'right',
      visible: showDeleteButton,
      icon: { name: 'trash-o' },
      color: 'error',
      accessibilityLabel: t('buttons.delete'),
      onPress: () => {
        feel('impactHeavy', 'card_edit_delete');
        return onDeletePress?.();
      },
      testID: 'card-edit-delete',
    },
  ];
  return (
    <Animated.View pointerEvents="box-none" style={[FIXED_POSITION, style]}>
      <FloatingToolbar>
        <Announced words={longWaitNote}>
          {longWaitNote ? (
            <OrvikText size="caption1" style={[styles.note, { padding: spacing.md, paddingHorizontal: spacing.xl }]}>
              {longWaitNote}
            </OrvikText>
          ) : null}
        </Announced>
        <Toolbar items={items} style={styles.spread} />
      </FloatingToolbar>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  note: { textAlign: 'center' },
  spread: { justifyContent: 'space-between' },
  primary: { flex: 1, height: TOOLBAR_CONSTANTS.HEIGHT },
});
