/** How most screens come up. */
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { createNavigationOptions, type ModalHeaderSettings } from '@/shared/ui/navigation/headerOptions';
import type { Look } from '../party/areas/area';

export const seeThrough = { contentStyle: { backgroundColor: 'transparent' } };

/** A page that is swiped away from its edge. */
export const page = (animation: NativeStackNavigationOptions['animation']): NativeStackNavigationOptions => ({
  presentation: 'card',
  animation,
  gestureEnabled: true,
  fullScreenGestureEnabled: false,
});

export const modal = (
  { theme, t }: Look,
  title: TranslationKey,
  settings?: ModalHeaderSettings,
): NativeStackNavigationOptions =>
  createNavigationOptions(theme).modalScreenOptions({
    title: t(title),
    largeTitle: true,
    backButtonPosition: 'right',
    ...settings,
  });
