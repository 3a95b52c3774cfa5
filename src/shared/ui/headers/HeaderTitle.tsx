import { Pressable, StyleSheet, View } from 'react-native';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/**
 * - `tab`: one of the first screens, which the tab bar leads away from
 * - `over`: what has opened over something: its title stands on the left, and closing it on the right
 * - `sheet`: the same in a bottom sheet, which begins below the phone's status bar
 * - `deeper`: what lies behind a row or a sign of the screen before: back on the left, in the middle whose it is
 */
export type HeaderKind = 'tab' | 'over' | 'sheet' | 'deeper';

const SIZES = { tab: 'heading3', over: 'heading2', sheet: 'heading2', deeper: 'title1' } as const;
/** A sheet grows with its title, and many of them ask a question. */
const LINES = { tab: 1, over: 1, sheet: 3, deeper: 1 } as const;
/** In a window with little room beside the buttons. */
const NARROW = { ...SIZES, over: 'title2', lines: 2 } as const;

export interface HeaderTitleProps {
  readonly text: string;
  /** Of the brand that a deeper screen belongs to. */
  readonly logoUrl?: string | null;
  /** How many there are, or as a text where among them the person is, who hears it change; 0 is not worth a badge. */
  readonly badge?: string | number | null;
  /** What is read in place of a badge that says nothing by itself. */
  readonly badgeName?: string;
  readonly onPress?: () => void;
  readonly onLongPress?: () => void;
}

export function HeaderTitle({
  kind,
  text,
  logoUrl,
  badge,
  badgeName,
  onPress,
  onLongPress,
}: HeaderTitleProps & { readonly kind: HeaderKind }) {
  const { spacing, isNarrow } = useTheme();
  const row = isNarrow && kind === 'over' ? styles.stack : [styles.row, { gap: spacing.sm }];
  const count = badge ? <OrvikBadge content={badge} color="tertiary" size="sm" /> : null;
  const title = (
    <>
      {logoUrl && kind === 'deeper' && !isNarrow ? (
        <View aria-hidden>
          <Avatar size="xs" source={logoUrl} />
        </View>
      ) : null}
      <OrvikText
        accessibilityRole="header"
        size={(isNarrow ? NARROW : SIZES)[kind]}
        weight="bold"
        color="emphasis"
        numberOfLines={isNarrow && kind !== 'tab' ? Math.max(NARROW.lines, LINES[kind]) : LINES[kind]}
        adjustsFontSizeToFit
        minimumFontScale={0.6}
        style={styles.text}
      >
        {text}
      </OrvikText>
      {badge && badgeName ? (
        <View accessible role="img" aria-label={badgeName}>
          {count}
        </View>
      ) : typeof badge === 'string' ? (
        <Announced onlyChanges words={badge}>
          {count}
        </Announced>
      ) : (
        count
      )}
    </>
  );
  if (!onPress && !onLongPress) {
    return (
      <View pointerEvents="none" style={row}>
        {title}
      </View>
    );
  }
  // A short cut for fingers: to everybody else the title stays a heading.
  const press = { onPress, onLongPress, accessible: false, tabIndex: -1 } as const;
  return (
    <Pressable {...press} style={row}>
      {title}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%' },
  // In a narrow window a badge beside the title would take its place.
  stack: { alignItems: 'flex-start', maxWidth: '100%' },
  text: { flexShrink: 1 },
});
