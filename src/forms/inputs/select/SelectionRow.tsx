/** One choice of a list; the rows of a section read as one card. */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import type { PlainObject } from '@/core/util/objects';
import type { SelectConfig } from '@/forms/inputs/kit/inputConfigs';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { iconOf } from './iconOf';
import { fieldText, labelField } from './listItems';

/**
 * Whether the row is first or last refers to its section, and onSelect receives the item itself,
 * not its value.
 */
interface SelectionRowProps {
  readonly item: PlainObject;
  readonly config: SelectConfig;
  readonly isSelected: boolean;
  readonly isFirst: boolean;
  readonly isLast: boolean;
  readonly onSelect: (item: PlainObject) => void;
}

/**
 * Turns the names in the item mapping into what ListItem shows; a field that isn't mapped or holds
 * neither text nor number comes out as an empty text. The check mark takes the place of the
 * chevron. Being memoized, the row skips a render only if its parent passes the same item, config
 * and onSelect as before.
 */
export const SelectionRow = memo(function SelectionRow({
  item,
  config,
  isSelected,
  isFirst,
  isLast,
  onSelect,
}: SelectionRowProps) {
  const translateLabel = useLabelTranslator();
  const { colors, spacing, borderRadius } = useTheme();
  const { sublabel, value, emoji, icon, image } = config.itemMapping ?? {};
  // Only the outer corners of a section are rounded. Of three rows, the first is round at the top,
  // the second not at all and the third at the bottom; a single row is both first and last and so
  // is round on all four corners.
  const top = isFirst ? borderRadius.xl : 0;
  const bottom = isLast ? borderRadius.xl : 0;
  return (
    <ListItem
      item={item}
      onPress={() => onSelect(item)}
      title={translateLabel(fieldText(item, labelField(config)))}
      subtitle={fieldText(item, sublabel)}
      value={fieldText(item, value)}
      emoji={fieldText(item, emoji)}
      icon={icon ? iconOf(item[icon]) : undefined}
      image={fieldText(item, image)}
      chevronIcon={{
        name: 'check',
        size: 'body1',
        color: 'primary',
        // Its room stays free in the other rows, so that their values stand in one column.
        style: { marginLeft: spacing.sm, marginRight: 0, opacity: isSelected ? 1 : 0 },
      }}
      accessibilityRole="radio"
      accessibilityState={{ checked: isSelected }}
      aria-checked={isSelected}
      containerStyle={[
        styles.row,
        { marginHorizontal: spacing.lg, backgroundColor: colors.background[isSelected ? 'tertiary' : 'secondary'] },
        {
          borderTopLeftRadius: top,
          borderTopRightRadius: top,
          borderBottomLeftRadius: bottom,
          borderBottomRightRadius: bottom,
        },
      ]}
    />
  );
});

/**
 * Cuts off at the rounded corners whatever is drawn inside the row.
 */
const styles = StyleSheet.create({ row: { overflow: 'hidden' } });
