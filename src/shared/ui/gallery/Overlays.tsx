/** The gallery's second half: everything that comes over a screen, each behind a button. */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Dialog } from '@/shared/ui/dialogs/Dialog';
import { InputDialog } from '@/shared/ui/dialogs/InputDialog';
import { NetworkRequiredDialog } from '@/shared/ui/dialogs/NetworkRequiredDialog';
import { PermissionDialog } from '@/shared/ui/dialogs/PermissionDialog';
import { UpdateRequiredDialog } from '@/shared/ui/dialogs/UpdateRequiredDialog';
import { cleanupUIEventListeners, initializeUIEventListeners } from '@/shared/ui/listener/uiEventListener';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { showDialog } from '@/shared/ui/overlays/showDialog';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import {
  copyWithToast,
  showErrorToast,
  showQuantityToast,
  showSuccessToast,
  showToast,
} from '@/shared/ui/overlays/toasts';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const TERMS =
  'The reward is yours as soon as you collect twelve stamps. It can be used once, in any store that takes part, until the end of next month. ';

interface StoreListProps extends Pick<GivenToContent, 'onClose' | 'safeAreaBottomInset'> {
  readonly count: number;
}

function StoreList({ count, onClose, safeAreaBottomInset }: StoreListProps) {
  const { spacing, colors, borderWidth } = useTheme();
  return (
    <SheetContent title="Choose a store" onClose={null} safeAreaBottomInset={safeAreaBottomInset}>
      {Array.from({ length: count }, (_, index) => `${index + 1} Harbour Lane`).map((name) => (
        <View
          key={name}
          style={[
            styles.row,
            {
              gap: spacing.md,
              paddingVertical: spacing.md,
              borderBottomWidth: borderWidth.xxs,
              borderColor: colors.border.tertiary,
            },
          ]}
        >
          <OrvikIcon name="storefront" size="heading1" color="secondary" />
          <OrvikText>{name}</OrvikText>
        </View>
      ))}
      <OrvikButton title="Done" onPress={onClose} />
    </SheetContent>
  );
}

const EXAMPLES: Readonly<Record<string, () => unknown>> = {
  Question: () =>
    showDialog({
      title: 'Remove this card?',
      message: 'Its stamps and offers go with it. You can add the card again at any time.',
      buttons: [{ title: 'Keep' }, { title: 'Remove', color: 'error' }],
    }),
  'Icon and long text': () =>
    showDialog({
      icon: { name: 'gift', color: 'brand' },
      title: 'Free coffee',
      message: TERMS.repeat(12),
      buttons: [{ title: 'Use now', color: 'brand' }, { title: 'Remind me' }, { title: 'Not now', variant: 'clear' }],
    }),
  Notice: () => showDialog({ title: 'All set', message: 'Your card is in the wallet.' }),
  'Text entry': () =>
    InputDialog.show({
      title: 'Name this card',
      placeholder: 'For example: office',
      buttons: [{ text: 'Cancel', style: 'cancel' }, { text: 'Save' }],
      properties: { minLength: 3 },
    }),
  Permission: () => PermissionDialog.show('camera', { dismissable: true, mode: 'rationale' }),
  'Update needed': () => UpdateRequiredDialog.show({ minVersion: '7.0.0' }),
  'Network needed': () => NetworkRequiredDialog.show(),
  'System alert': () =>
    showSystemDialog({
      title: 'Sign out?',
      message: 'Your cards stay safe in your account.',
      buttons: [
        { title: 'Cancel', style: 'cancel' },
        { title: 'Sign out', style: 'destructive' },
      ],
    }),
  'Error with contact': () =>
    showErrorDialog({
      message: "The card couldn't be added. Try again in a moment.",
      support: { reason: 'card-session' },
    }),
  'Action sheet': () =>
    showActionSheet({
      title: 'Harbour Roasters',
      options: [{ label: 'Share card' }, { label: 'Change picture' }, { label: 'Remove card', isDestructive: true }],
    }),
  Sheet: () => ModalManager.showBottomSheet({ component: StoreList, props: { count: 4 } }),
  'Tall sheet': () =>
    ModalManager.showBottomSheet({ component: StoreList, props: { count: 24 }, snapPoints: ['50%', '90%'] }),
  'Blurred backdrop': () =>
    ModalManager.showModal({ component: Dialog, props: { title: 'Out of focus', message: TERMS }, backdrop: 'blur' }),
  Toast: () => showToast('Sorted by distance'),
  'Success toast': () => showSuccessToast('Card added', { variant: 'solid' }),
  'Error toast': () => showErrorToast("The code couldn't be read", { variant: 'solid', position: 'bottom' }),
  Quantity: () => showQuantityToast(12),
  Copied: () => copyWithToast('4006381333931'),
  Banner: () => showToast('You are offline', 'warning', { variant: 'solid', position: 'top-full-width' }),
  Loading() {
    OverlayManager.showLoading({ message: 'Adding your card' });
    setTimeout(() => OverlayManager.hideLoading(), 3000);
  },
  'By event': () => emitSystemEvent(Events.UI_DIALOG_SHOW, { title: 'From a service', custom: true }),
};

export function Overlays() {
  const { spacing } = useTheme();
  useEffect(() => {
    initializeUIEventListeners();
    return cleanupUIEventListeners;
  }, []);
  return (
    <View style={{ gap: spacing.md }}>
      <OrvikText size="title2" weight="bold" accessibilityRole="header">
        Over the screen
      </OrvikText>
      <View style={[styles.row, styles.wrap, { gap: spacing.md }]}>
        {Object.entries(EXAMPLES).map(([title, show]) => (
          <OrvikButton key={title} title={title} size="sm" color="secondary" onPress={() => void show()} />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  wrap: { flexWrap: 'wrap' },
});
