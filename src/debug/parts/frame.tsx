/** The frame of every tab: one list, its cards, and the overview at its head. */
import type { ReactElement, ReactNode } from 'react';
import { FlatList, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText, type OrvikTextProps } from '@/shared/ui/primitives/OrvikText';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { chooseAction, type DebugAction } from './acts';

/** For ids, paths and data. */
export const MONOSPACE = 'monospace';

interface DebugListProps<Item> {
  readonly items: readonly Item[];
  readonly keyOf: (item: Item) => string;
  readonly renderItem: (item: Item) => ReactElement | null;
  readonly header?: ReactElement;
  readonly empty?: string;
}

function usePageStyle() {
  const { spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  return { padding: spacing.lg, paddingBottom: spacing.lg + bottom, gap: spacing.md };
}

export function DebugList<Item>({ items, keyOf, renderItem, header, empty }: DebugListProps<Item>) {
  return (
    <FlatList
      {...SCROLLVIEW_PROPS}
      data={items}
      keyExtractor={keyOf}
      renderItem={({ item }) => renderItem(item)}
      ListHeaderComponent={header}
      ListEmptyComponent={empty ? <Note text={empty} /> : null}
      style={styles.fill}
      contentContainerStyle={usePageStyle()}
    />
  );
}

/** For what is no list but a few sections. */
export function DebugPage({ children }: { readonly children: ReactNode }) {
  return (
    <ScrollView {...SCROLLVIEW_PROPS} style={styles.fill} contentContainerStyle={usePageStyle()}>
      {children}
    </ScrollView>
  );
}

/** A button takes no further press until its work is done. */
export function ActionRow({ actions }: { readonly actions: readonly DebugAction[] }) {
  const { spacing } = useTheme();
  return (
    <View style={[styles.row, styles.wrapping, { gap: spacing.sm }]}>
      {actions.map(({ label, run }) => (
        <OrvikButton key={label} size="sm" variant="outline" color="secondary" title={label} onPress={run} />
      ))}
    </View>
  );
}

export function Note({ text, ...look }: Omit<OrvikTextProps, 'children'> & { readonly text: string | number }) {
  return (
    <OrvikText size="caption2" color="secondary" {...look}>
      {text}
    </OrvikText>
  );
}

interface InnerHeadProps {
  readonly title: string;
  readonly backLabel: string;
  readonly note?: string | number;
  readonly onClose: () => void;
}

/** Over what was opened inside a tab. */
export function InnerHead({ title, backLabel, note, onClose }: InnerHeadProps) {
  const { spacing } = useTheme();
  return (
    <View style={[styles.row, { gap: spacing.md }]}>
      <IconButton
        icon={{ name: 'arrow_back', type: 'material' }}
        accessibilityLabel={backLabel}
        variant="clear"
        onPress={onClose}
      />
      <OrvikText accessibilityRole="header" size="title2" weight="600" style={styles.grow}>
        {title}
      </OrvikText>
      {note === undefined ? null : <Note text={note} />}
    </View>
  );
}

interface EntryRowProps {
  readonly onPress: () => void;
  /** There is nothing inside. */
  readonly isPlain?: boolean;
  readonly children: ReactNode;
}

/** One of a list that opens. */
export function EntryRow({ onPress, isPlain = false, children }: EntryRowProps) {
  const { colors, spacing, size, borderRadius } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      disabled={isPlain}
      onPress={onPress}
      style={{
        minHeight: size.minHeight,
        paddingHorizontal: spacing.lg,
        paddingVertical: spacing.sm,
        borderRadius: borderRadius.md,
        backgroundColor: isPlain ? undefined : colors.background.elevated,
      }}
    >
      {children}
    </Pressable>
  );
}

interface DebugSectionProps {
  readonly title: string;
  readonly badge?: string | number;
  /** Buttons at the title's end. */
  readonly right?: ReactNode;
  readonly children?: ReactNode;
}

export function DebugSection({ title, badge, right, children }: DebugSectionProps) {
  const { colors, spacing, borderRadius, size } = useTheme();
  return (
    <View
      style={{
        gap: spacing.sm,
        padding: spacing.lg,
        borderRadius: borderRadius.md,
        backgroundColor: colors.background.elevated,
      }}
    >
      <View style={[styles.row, { minHeight: size.m32, gap: spacing.sm }]}>
        <OrvikText accessibilityRole="header" size="title1" weight="600" style={styles.grow}>
          {title}
        </OrvikText>
        {badge === undefined ? null : <Note text={badge} />}
        {right}
      </View>
      {children}
    </View>
  );
}

interface KeyValueRowProps {
  readonly label: string;
  readonly value: unknown;
  readonly monospace?: boolean;
  readonly valueColor?: OrvikTextProps['color'];
}

export function KeyValueRow({ label, value, monospace = false, valueColor }: KeyValueRowProps) {
  const { spacing } = useTheme();
  return (
    <View style={[styles.row, { gap: spacing.md }]}>
      <Note text={label} />
      <OrvikText
        selectable
        size="caption2"
        color={valueColor}
        fontFamily={monospace ? MONOSPACE : undefined}
        style={[styles.grow, styles.atEnd]}
      >
        {String(value)}
      </OrvikText>
    </View>
  );
}

export interface Stat {
  readonly label: string;
  readonly value: string | number | undefined;
  readonly color?: OrvikTextProps['color'];
}

export function StatRow({ stats }: { readonly stats: readonly Stat[] }) {
  const { spacing } = useTheme();
  return (
    <View style={[styles.row, { gap: spacing.md }]}>
      {stats.map(({ label, value = '…', color }) => (
        <View key={label} style={styles.grow}>
          <OrvikText size="heading1" color={color} numberOfLines={1} adjustsFontSizeToFit>
            {String(value)}
          </OrvikText>
          <Note size="tip2" numberOfLines={1} text={label} />
        </View>
      ))}
    </View>
  );
}

interface OverviewProps {
  readonly title: string;
  readonly stats: readonly Stat[];
  readonly actions: readonly DebugAction[];
}

/** Says at a glance what the tab is about; a press, long or short, offers what can be done with all of it. */
export function Overview({ title, stats, actions }: OverviewProps) {
  const offer = () => void chooseAction(title, actions);
  return (
    <Pressable accessibilityRole="button" onPress={offer} onLongPress={offer}>
      <DebugSection title={title} right={<Note size="tip2" text="Press for options" />}>
        <StatRow stats={stats} />
      </DebugSection>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  wrapping: { flexWrap: 'wrap' },
  grow: { flex: 1 },
  atEnd: { textAlign: 'right' },
});
