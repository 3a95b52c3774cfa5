import { measure } from 'react-native-reanimated';
import type { MorphRect, MorphView } from './context';

/** Where a view stands in the window; nothing for one that is not laid out. On the UI thread only. */
export function measureView(view: MorphView): Omit<MorphRect, 'borderRadius'> | null {
  'worklet';
  const measured = measure(view);
  if (!measured || !(measured.width > 0 && measured.height > 0)) return null;
  return { x: measured.pageX, y: measured.pageY, width: measured.width, height: measured.height };
}
