/** Rows that belong together, on one surface. */
import { Children, type ComponentProps, Fragment, type ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { edge } from '@/platform/ownColors';
import { Divider } from '@/shared/ui/controls/Divider';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** Rows that aren't there are null or false. */
export function Rows({ children, style }: Pick<ViewProps, 'style'> & { readonly children: ReactNode }) {
  const { colors, spacing, borderRadius } = useTheme();
  const rows = Children.toArray(children);
  if (rows.length === 0) return null;
  return (
    <View style={[styles.rows, { borderRadius: borderRadius.xl, backgroundColor: colors.background.grouped }, style]}>
      {rows.map((row, index) => (
        <Fragment key={typeof row === 'object' && 'key' in row ? row.key : index}>
          {index > 0 ? <Divider color="secondary" style={{ marginHorizontal: spacing.lg }} /> : null}
          {row}
        </Fragment>
      ))}
    </View>
  );
}

/** Glyphs differ in width, and the texts beside them stand in line. */
export function Row(props: ComponentProps<typeof ListItem>) {
  const { spacing, size } = useTheme();
  return (
    <ListItem
      leftContainerStyle={[styles.glyph, { width: size.m24 }]}
      {...props}
      containerStyle={[{ paddingHorizontal: spacing.lg }, props.containerStyle]}
    />
  );
}

const styles = StyleSheet.create({ rows: { ...edge, overflow: 'hidden' }, glyph: { alignItems: 'center' } });
