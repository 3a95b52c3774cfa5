/** Which of a few pages is in front. Whoever can't swipe turns them here, by arrow keys or with a screen reader. */
import { StyleSheet, View } from 'react-native';
import { stepControl } from '../controls/steps';
import { useTheme } from '../theme/ThemeProvider';

interface PageDotsProps {
  readonly count: number;
  readonly index: number;
  /** What the pages show. */
  readonly name?: string;
  /** What people hear of the page in front; by itself where it stands. */
  readonly text?: string;
  readonly color: string;
  readonly onTurn: (index: number) => void;
}

export function PageDots({ count, index, name, text = `${index + 1} / ${count}`, color, onTurn }: PageDotsProps) {
  const { spacing } = useTheme();
  if (count < 2) return null;
  const moveTo = (page: number): void => {
    if (page >= 0 && page < count) onTurn(page);
  };
  return (
    <View
      {...stepControl({ step: index, last: count - 1, name, text, moveTo })}
      style={[styles.dots, { gap: spacing.xs, marginTop: spacing.xs, padding: spacing.sm }]}
    >
      {Array.from({ length: count }, (_, page) => `page ${page}`).map((page, place) => (
        <View key={page} style={[styles.dot, { backgroundColor: color }, place === index && styles.here]} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  dots: { alignSelf: 'center', flexDirection: 'row' },
  dot: { width: 6, height: 6, borderRadius: 3, opacity: 0.5 },
  here: { width: 32, opacity: 1 },
});
