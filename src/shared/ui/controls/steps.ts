import type { AccessibilityActionEvent } from 'react-native';
import { onKeys } from './keys';

interface Steps {
  readonly step: number;
  readonly last: number;
  readonly name?: string;
  /** What the step is called. */
  readonly text?: string;
  readonly disabled?: boolean;
  /** Gets steps beyond the ends, too. */
  readonly moveTo: (step: number) => void;
}

const ACTIONS = [{ name: 'increment' }, { name: 'decrement' }] as const;

/** Makes a view one control, which arrow keys and screen readers move from step to step. */
export const stepControl = ({ step, last, name, text, disabled = false, moveTo }: Steps) => ({
  ...onKeys({
    ArrowRight: () => moveTo(step + 1),
    ArrowUp: () => moveTo(step + 1),
    ArrowLeft: () => moveTo(step - 1),
    ArrowDown: () => moveTo(step - 1),
    Home: () => moveTo(0),
    End: () => moveTo(last),
  }),
  accessible: true,
  role: 'slider' as const,
  tabIndex: disabled ? (-1 as const) : (0 as const),
  'aria-label': name,
  'aria-disabled': disabled,
  'aria-valuemin': 0,
  'aria-valuemax': last,
  'aria-valuenow': step,
  'aria-valuetext': text,
  accessibilityActions: ACTIONS,
  onAccessibilityAction: ({ nativeEvent }: AccessibilityActionEvent) =>
    moveTo(nativeEvent.actionName === 'increment' ? step + 1 : step - 1),
});
