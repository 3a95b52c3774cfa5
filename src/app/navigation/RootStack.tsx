/** The routes above the tabs: those of the areas, and the few that are nobody's. A screen is loaded when it is first shown. */
import { createNativeStackNavigator, type NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { useMemo } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { underLayers } from '@/platform/screenLayers';
import { followStackTransitions } from '@/platform/stackTransitions';
import { BrowserScreen } from '@/shared/ui/browser/BrowserScreen';
import { keepScreensFocus } from '@/shared/ui/navigation/ScreenInPlace';
import { TransparentModalScreen } from '@/shared/ui/overlays/TransparentModalScreen';
import { requestIdOf, TRANSPARENT_MODAL_ROUTE } from '@/shared/ui/overlays/transparentModal';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Look, Route } from '../party/areas/area';
import { routes } from '../party/areas/list';
import { MainTabs } from './MainTabs';
import { seeThrough } from './routeOptions';
import { widgetScreen } from './screenOptions';

const Stack = createNativeStackNavigator();

const DEFAULTS: NativeStackNavigationOptions = {
  headerShown: false,
  gestureEnabled: false,
  animationDuration: DURATION_STANDARD,
  freezeOnBlur: true,
};

const OWN_ROUTES: Readonly<Record<string, Route>> = {
  MainApp: {
    screen: () => MainTabs,
    options:
      () =>
      ({ route }) => ({
        animation: (route.params as NativeStackNavigationOptions | undefined)?.animation ?? 'fade',
        freezeOnBlur: false,
      }),
  },
  [TRANSPARENT_MODAL_ROUTE]: {
    screen: () => TransparentModalScreen,
    options: () => ({ presentation: 'transparentModal', animation: 'fade', ...seeThrough }),
    getId: ({ params }) => requestIdOf(params),
  },
  BrowserScreen: {
    screen: () => BrowserScreen,
    options: (look) =>
      widgetScreen(look, () => ({
        presentation: 'card',
        animation: (presentation) => (presentation === 'modal' ? 'slide_from_bottom' : 'slide_from_right'),
        gestureEnabled: (presentation) => presentation !== 'modal',
        fullScreenGestureEnabled: (presentation) => presentation !== 'modal',
        backgroundColor: 'transparent',
      })),
  },
};
const ROUTES = Object.entries({ ...OWN_ROUTES, ...routes });

export function RootStack({ onTransitionEnd }: { readonly onTransitionEnd: () => void }) {
  const theme = useTheme();
  const { t } = useTranslation();
  const listeners = useMemo(() => followStackTransitions(onTransitionEnd), [onTransitionEnd]);
  const screens = useMemo(() => ROUTES.map(([name, route]) => screenOf(name, route, { theme, t })), [theme, t]);
  return (
    <Stack.Navigator screenOptions={DEFAULTS} screenListeners={listeners} screenLayout={keepScreensFocus}>
      {screens}
    </Stack.Navigator>
  );
}

const screenOf = (name: string, { screen, options, getId }: Route, look: Look) => (
  <Stack.Screen key={name} name={name} getId={getId} getComponent={screen} options={underLayers(options(look))} />
);
