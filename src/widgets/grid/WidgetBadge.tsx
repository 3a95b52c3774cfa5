import { StyleSheet } from 'react-native';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import type { WidgetBadge as Badge } from '../types';

const MOST = 99;

/** What is new in red, or else how many there are in grey; news without a number is a dot. */
export function WidgetBadge({ badge }: { readonly badge: Badge | null }) {
  const isNews = typeof badge?.unread === 'number';
  const count = badge?.unread ?? badge?.valid ?? -1;
  if (count < 0 || (count === 0 && !isNews)) return null;
  if (count === 0) return <OrvikBadge size="xxs" style={styles.dot} />;
  const text = count > MOST ? `${MOST}+` : String(count);
  return <OrvikBadge size="sm" color={isNews ? 'error' : 'secondary'} content={text} style={styles.count} />;
}

const styles = StyleSheet.create({
  dot: { position: 'absolute', top: 2, right: 2 },
  count: { position: 'absolute', top: -4, right: -8 },
});
