/**
 * The routes above the tabs, and how each comes up. An area that is built puts its screen in the
 * place of `ComingScreen`, loaded when the route is first shown.
 */
import type { ParamListBase, RouteProp } from '@react-navigation/native';
import { createNativeStackNavigator, type NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { type ComponentType, useMemo } from 'react';
import AppletScreen from '@/applets/screen/AppletScreen';
import { app } from '@/core/device/deviceFacts';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { useTranslation } from '@/core/i18n/useTranslation';
import { followStackTransitions } from '@/platform/stackTransitions';
import BrowserScreen from '@/shared/ui/browser/BrowserScreen';
import { createNavigationOptions, type ModalHeaderSettings } from '@/shared/ui/navigation/headerOptions';
import { keepScreensFocus } from '@/shared/ui/navigation/ScreenInPlace';
import { TransparentModalScreen } from '@/shared/ui/overlays/TransparentModalScreen';
import { requestIdOf, TRANSPARENT_MODAL_ROUTE } from '@/shared/ui/overlays/transparentModal';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { ComingScreen } from '../interim/ComingScreen';
import { MainTabs } from './MainTabs';
import { buildWidgetScreenOptions, type WidgetScreenParams } from './screenOptions';

const Stack = createNativeStackNavigator();

type Options =
  NativeStackNavigationOptions | ((given: { route: RouteProp<ParamListBase> }) => NativeStackNavigationOptions);

interface RootRoute {
  readonly name: string;
  readonly component: ComponentType;
  readonly options: Options;
  /** Routes with different answers are different screens; others replace one of the same name in front. */
  readonly getId?: (given: { readonly params?: object }) => string | undefined;
}

const DEFAULTS: NativeStackNavigationOptions = {
  headerShown: false,
  gestureEnabled: false,
  animationDuration: DURATION_STANDARD,
  freezeOnBlur: true,
};

const seeThrough = { contentStyle: { backgroundColor: 'transparent' } };

/** A page that is swiped away from its edge. */
const page = (animation: NativeStackNavigationOptions['animation']): NativeStackNavigationOptions => ({
  presentation: 'card',
  animation,
  gestureEnabled: true,
  fullScreenGestureEnabled: false,
});

export function RootStack({ onTransitionEnd }: { readonly onTransitionEnd: () => void }) {
  const routes = useRoutes();
  const listeners = useMemo(() => followStackTransitions(onTransitionEnd), [onTransitionEnd]);
  return (
    <Stack.Navigator screenOptions={DEFAULTS} screenListeners={listeners} screenLayout={keepScreensFocus}>
      {routes.map((route) => (
        <Stack.Screen key={route.name} {...route} />
      ))}
    </Stack.Navigator>
  );
}

function useRoutes(): readonly RootRoute[] {
  const theme = useTheme();
  const { t } = useTranslation();
  return useMemo(() => {
    const { modalScreenOptions } = createNavigationOptions(theme);
    const modal = (title: TranslationKey, settings?: ModalHeaderSettings) =>
      modalScreenOptions({ title: t(title), largeTitle: true, backButtonPosition: 'right', ...settings });
    const paramsOf = ({ params }: RouteProp<ParamListBase>) => params as WidgetScreenParams | undefined;

    const mainApp: Options = ({ route }) => ({
      animation: (route.params as NativeStackNavigationOptions | undefined)?.animation ?? 'fade',
      freezeOnBlur: false,
    });
    const applet: Options = ({ route }) => {
      const params = paramsOf(route);
      const isHeadless = params?.options?.headless === true;
      return buildWidgetScreenOptions(params, theme.mode, {
        presentation: isHeadless ? 'transparentModal' : 'card',
        animation: isHeadless ? 'none' : 'slide_from_bottom',
        gestureEnabled: !isHeadless,
        fullScreenGestureEnabled: false,
        backgroundColor: isHeadless ? 'transparent' : theme.colors.background.primary,
      });
    };
    const browser: Options = ({ route }) =>
      buildWidgetScreenOptions(paramsOf(route), theme.mode, {
        presentation: 'card',
        animation: (presentation) => (presentation === 'modal' ? 'slide_from_bottom' : 'slide_from_right'),
        gestureEnabled: (presentation) => presentation !== 'modal',
        fullScreenGestureEnabled: (presentation) => presentation !== 'modal',
        backgroundColor: 'transparent',
      });

    const coming: Readonly<Record<string, NativeStackNavigationOptions>> = {
      ...(!app.isProduction && { DebugDashboard: page('slide_from_right') }),
      MeProfile: { presentation: 'card', animation: 'slide_from_right' },
      Account: modal('account.title', { fogGradient: true }),
      DiscoverRegions: modal('discover.title', { fogGradient: true }),
      SearchRegion: modal('regions.add'),
      ChangeMobile: modal('auth.updateMobile'),
      DeleteAccount: modal('account.delete'),
      PaymentManagement: modal('payment.management.title', { fogGradient: true }),
      MessageList: { ...page('slide_from_right'), freezeOnBlur: false },
      MessageScreen: { presentation: 'transparentModal', animation: 'none', ...seeThrough },
      OfferDetail: page('slide_from_bottom'),
      TicketDetail: page('slide_from_bottom'),
      RewardsList: page('slide_from_bottom'),
      RewardDetail: page('slide_from_bottom'),
      PlaceMap: page('slide_from_right'),
      PlaceEdit: page('slide_from_right'),
      NotAvailable: page('slide_from_right'),
      OpeningHours: { ...page('slide_from_right'), headerShown: true },
    };
    return [
      { name: 'MainApp', component: MainTabs, options: mainApp },
      {
        name: TRANSPARENT_MODAL_ROUTE,
        component: TransparentModalScreen,
        options: { presentation: 'transparentModal', animation: 'fade', ...seeThrough },
        getId: ({ params }) => requestIdOf(params),
      },
      { name: 'BrowserScreen', component: BrowserScreen, options: browser },
      { name: 'AppletScreen', component: AppletScreen, options: applet },
      // What isn't there yet has nothing under a title, and its own way back.
      ...Object.entries(coming).map(([name, options]) => ({
        name,
        options: { ...options, headerShown: false },
        component: ComingScreen,
      })),
    ];
  }, [theme, t]);
}
