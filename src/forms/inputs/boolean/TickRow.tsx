/**
 * A box to tick beside its label. The label can hold links, so the box alone is the control for
 * screen readers and the keyboard; fingers may take the text, too.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { InputStyles } from '@/forms/inputs/kit/contract';
import { type MarkColor, SelectMark } from '@/shared/ui/controls/SelectMark';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface TickRowProps {
  readonly isTicked: boolean;
  readonly disabled: boolean;
  readonly isLocked: boolean;
  readonly color?: MarkColor;
  /** What a screen reader calls the box. */
  readonly name?: string;
  readonly labelPosition?: string;
  readonly label: ReactNode;
  readonly onPress: () => void;
  readonly styles?: InputStyles;
}

/** Brings the mark onto the first line of the text. */
const offsetOf = (fontSize?: number): number => (fontSize ? Math.round(fontSize / 10) : 2);

export function TickRow({
  isTicked,
  disabled,
  isLocked,
  color,
  name,
  labelPosition = 'right',
  label,
  onPress,
  styles: parts,
}: TickRowProps) {
  const { spacing } = useTheme();
  const { fontSize } = StyleSheet.flatten([parts?.inputText, parts?.label]) ?? {};
  return (
    <View style={[styles.row, { gap: spacing.sm }, parts?.inputContainer]}>
      {labelPosition === 'left' ? label : null}
      <Pressable
        role="checkbox"
        aria-label={name}
        aria-checked={isTicked}
        disabled={isLocked}
        hitSlop={spacing.md}
        onPress={onPress}
        style={{ top: offsetOf(fontSize) }}
      >
        <SelectMark
          type="checkbox"
          isSelected={isTicked}
          disabled={disabled}
          color={color}
          size={fontSize}
          style={parts?.checkbox}
        />
      </Pressable>
      {labelPosition === 'right' ? label : null}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'flex-start', flexShrink: 1 } });
