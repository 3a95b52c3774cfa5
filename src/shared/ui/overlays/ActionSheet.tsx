/** A list of choices that rises from the bottom. */
import { ChoiceRows } from '@/shared/ui/lists/ChoiceRows';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { SheetPanel } from '@/shared/ui/modals/SheetPanel';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { NO_CHOICE } from './showDialog';
import { type SheetNavigation, showTransparentModal } from './transparentModal';

interface ActionSheetOption {
  readonly label: string;
  readonly isDestructive?: boolean;
  readonly onPress?: () => void;
}

interface ActionSheetProps {
  readonly title?: string;
  readonly options: readonly ActionSheetOption[];
  readonly onClose: () => void;
}

export function ActionSheet({ title, options, onClose }: ActionSheetProps) {
  return (
    <SheetPanel title={title} onClose={onClose}>
      <ChoiceRows
        rows={options.map(({ label, isDestructive, onPress }) => ({
          title: label,
          titleProps: isDestructive ? { color: 'error' } : undefined,
          onPress: () => {
            onPress?.();
            onClose();
          },
        }))}
      />
    </SheetPanel>
  );
}

interface ActionSheetRequest extends Omit<ActionSheetProps, 'onClose'>, Spoken {
  readonly dismissible?: boolean;
  /** Shows the sheet on a route of this navigator; a tap beside it then always closes it. */
  readonly navigation?: SheetNavigation;
}

/** The sheet draws its own panel, and keeps the bottom edge free itself. */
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
  speaker,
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
      speaker,
      position: 'bottom',
      animationType: 'slide',
      backdropDismiss: dismissible,
      onAfterClose: settle,
    });
  });
}
