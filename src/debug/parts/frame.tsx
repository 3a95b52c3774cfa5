/** The frame of every tab: one list, its cards, and the overview at its head. */
import { Children, type ReactElement, type ReactNode, useState } from 'react';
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

interface PanelProps {
  readonly paddingVertical?: number;
  readonly children: ReactNode;
}

function Panel({ paddingVertical, children }: PanelProps) {
  const { colors, spacing, borderRadius } = useTheme();
  return (
    <View
      style={{
        gap: spacing.sm,
        padding: spacing.lg,
        paddingVertical,
        borderRadius: borderRadius.md,
        backgroundColor: colors.background.elevated,
      }}
    >
      {children}
    </View>
  );
}

const PanelTitle = ({ title }: { readonly title: string }) => (
  <OrvikText size="title1" weight="600" style={styles.grow}>
    {title}
  </OrvikText>
);

interface DebugSectionProps {
  readonly title: string;
  readonly badge?: string | number;
  readonly defaultExpanded?: boolean;
  /** Buttons at the title's end. */
  readonly right?: ReactNode;
  readonly children?: ReactNode;
}

/** Opens and closes by its head, if there is anything below it. */
export function DebugSection({ title, badge, defaultExpanded = false, right, children }: DebugSectionProps) {
  const { spacing, size } = useTheme();
  const [isExpanded, setExpanded] = useState(defaultExpanded);
  const isEmpty = Children.toArray(children).length === 0;
  return (
    <Panel paddingVertical={spacing.xs}>
      <View style={[styles.row, { gap: spacing.sm }]}>
        <Pressable
          accessibilityRole="button"
          aria-expanded={isEmpty ? undefined : isExpanded}
          disabled={isEmpty}
          onPress={() => setExpanded(!isExpanded)}
          style={[styles.row, styles.grow, { minHeight: size.minHeight, gap: spacing.sm }]}
        >
          {isEmpty ? null : (
            <OrvikText size="caption2" color="secondary" aria-hidden>
              {isExpanded ? '▼' : '▶'}
            </OrvikText>
          )}
          <PanelTitle title={title} />
          {badge === undefined ? null : <Note text={badge} />}
        </Pressable>
        {right}
      </View>
      {isExpanded && !isEmpty ? <View style={{ gap: spacing.sm, paddingBottom: spacing.md }}>{children}</View> : null}
    </Panel>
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

interface Stat {
  readonly label: string;
  readonly value: string | number | undefined;
  readonly subtitle?: string;
  /** How things stand with it. */
  readonly variant?: 'default' | 'success' | 'warning' | 'error';
}

export function StatRow({ stats }: { readonly stats: readonly Stat[] }) {
  const { spacing } = useTheme();
  return (
    <View style={{ flexDirection: 'row', gap: spacing.xs }}>
      {stats.map((stat) => (
        <StatCard key={stat.label} {...stat} />
      ))}
    </View>
  );
}

function StatCard({ label, value = '…', subtitle, variant = 'default' }: Stat) {
  const { colors, spacing, borderRadius } = useTheme();
  const isMarked = variant !== 'default';
  const backgroundColor = isMarked ? colors.semantic[variant].subtle : colors.background.grouped;
  const { sm: paddingVertical, xs: paddingHorizontal } = spacing;
  return (
    <View style={[styles.grow, { paddingVertical, paddingHorizontal, borderRadius: borderRadius.sm, backgroundColor }]}>
      <OrvikText
        size="title1"
        weight="600"
        color={isMarked ? variant : undefined}
        numberOfLines={1}
        adjustsFontSizeToFit
      >
        {String(value)}
      </OrvikText>
      <Note size="tip2" numberOfLines={1} text={label} />
      {subtitle ? <Note size="tip2" text={subtitle} /> : null}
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
      <Panel>
        <View style={styles.row}>
          <PanelTitle title={title} />
          <Note size="tip2" text="Press for options" />
        </View>
        <StatRow stats={stats} />
      </Panel>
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
