/** How most screens come up. */
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import type { Look } from '../party/areas/area';

export const seeThrough = { contentStyle: { backgroundColor: 'transparent' } };

/** A page that is swiped away from its edge. */
export const page = (animation: NativeStackNavigationOptions['animation']): NativeStackNavigationOptions => ({
  presentation: 'card',
  animation,
  gestureEnabled: true,
  fullScreenGestureEnabled: false,
});

/** Comes up over the others; the title is what a browser calls it. */
export const modal = ({ t }: Look, title: TranslationKey): NativeStackNavigationOptions => ({
  presentation: 'modal',
  animation: 'slide_from_bottom',
  title: t(title),
});
