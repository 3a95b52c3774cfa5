/** One choice of a list; the rows of a section read as one card. */
import { type ComponentProps, memo } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { SelectionListRowMeta } from './selectionRows';

/** Laid over the row's own, each where that one counts. */
export type SelectionItemStyles = Readonly<
  Partial<Record<'row' | 'firstRow' | 'lastRow' | 'lastSectionRow' | 'selectedRow', StyleProp<ViewStyle>>>
>;

type Shown = 'title' | 'titleProps' | 'subtitle' | 'value' | 'emoji' | 'icon' | 'image';

interface SelectionListItemProps extends Pick<ComponentProps<typeof ListItem>, Shown> {
  readonly meta: SelectionListRowMeta;
  /** Absent where a tap leads on, and nothing stays chosen. */
  readonly isSelected?: boolean;
  readonly onPress: () => void;
  readonly styles?: SelectionItemStyles;
}

export const SelectionListItem = memo(function SelectionListItem({
  meta: { isSectionStart, isSectionEnd, isLastSection },
  isSelected,
  styles: parts = {},
  ...row
}: SelectionListItemProps) {
  const { colors, spacing, borderRadius } = useTheme();
  const isChoice = isSelected !== undefined;
  const corner = borderRadius.xl;
  return (
    <ListItem
      {...row}
      {...(isChoice && { accessibilityRole: 'radio', 'aria-checked': isSelected })}
      chevronIcon={
        isChoice
          ? {
              name: 'check',
              size: 'body1',
              color: 'primary',
              // Its room stays free in the other rows, so that their values stand in one column.
              style: { marginLeft: spacing.sm, marginRight: 0, opacity: isSelected ? 1 : 0 },
            }
          : null
      }
      containerStyle={[
        styles.row,
        { marginHorizontal: spacing.xl, backgroundColor: colors.background.grouped },
        parts.row,
        isSectionStart && [{ borderTopLeftRadius: corner, borderTopRightRadius: corner }, parts.firstRow],
        isSectionEnd && [
          { borderBottomLeftRadius: corner, borderBottomRightRadius: corner, marginBottom: spacing.xl },
          parts.lastRow,
          isLastSection && [styles.last, parts.lastSectionRow],
        ],
        isSelected && [{ backgroundColor: colors.background.elevated }, parts.selectedRow],
      ]}
    />
  );
});
SelectionListItem.displayName = 'SelectionListItem';

const styles = StyleSheet.create({ row: { overflow: 'hidden' }, last: { marginBottom: 0 } });
