import type { InputStyles } from '@/forms/inputs/kit/contract';
import type { InputOption } from '@/forms/inputs/kit/inputConfigs';
import { OrvikChip } from '@/shared/ui/controls/OrvikChip';
import type { ColorName } from '@/shared/ui/theme/roles';

interface OptionChipProps {
  readonly option: InputOption;
  readonly selected: boolean;
  readonly disabled: boolean;
  readonly color: ColorName;
  readonly role?: 'checkbox' | 'radio';
  readonly onPress: () => void;
  readonly styles?: InputStyles;
}

/** An option as a chip, which is felt by itself. */
export function OptionChip({
  option: { label, tip, icon, unavailable = false },
  selected,
  disabled,
  color,
  role = 'checkbox',
  onPress,
  styles: parts,
}: OptionChipProps) {
  const isBlocked = disabled || unavailable;
  return (
    <OrvikChip
      {...{ label, tip, icon, selected, color, onPress }}
      accessibilityRole={role}
      compact={false}
      disabled={isBlocked}
      textSize="body1"
      style={[parts?.optionContainer, parts?.optionLabel]}
      tipStyle={parts?.optionTip}
    />
  );
}
