/** How each screen of the Library tab comes up: one that a card flies to has no motion of its own. */
import type { RouteProp } from '@react-navigation/native';
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { hiddenScreens } from '@/platform/stackTransitions';
import type { LibraryRoutes } from './routes';

type Options<Name extends keyof LibraryRoutes> = (given: {
  readonly route: RouteProp<LibraryRoutes, Name>;
}) => NativeStackNavigationOptions;

export const libraryOptions: Options<'CardLibrary'> = ({ route }) => ({
  presentation: 'card',
  // As a page it has a swipe back of its own.
  gestureEnabled: route.params?.presentation !== 'default',
  fullScreenGestureEnabled: false,
});

export const categoryOptions: NativeStackNavigationOptions = {
  ...hiddenScreens.covering,
  animation: 'slide_from_right',
};

export const addOptions: Options<'CardAddScreen'> = ({ route: { params } }) => ({
  ...hiddenScreens.covering,
  ...(params.morphOnBack ? { animation: 'none', animationDuration: 120 } : { animation: 'slide_from_right' }),
  // The screen has a way back of its own, which asks about what was entered.
  gestureEnabled: false,
  fullScreenGestureEnabled: false,
  freezeOnBlur: false,
});

export const purchaseOptions: Options<'CardJoinScreen' | 'GiftCardScreen'> = ({ route: { params } }) => ({
  ...hiddenScreens.covering,
  ...(params.morphOnBack
    ? { animation: 'none', animationDuration: 150 }
    : { animation: 'fade_from_bottom', animationDuration: 250 }),
  gestureEnabled: true,
  fullScreenGestureEnabled: false,
});
