/** Screens that a card's widget opens: the widget may say how they come up and what lies behind them. */
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { ColorMode } from '@/shared/ui/theme/colors';
import type { Look, RouteOptions } from '../party/areas/area';

type Presentation = NativeStackNavigationOptions['presentation'];
type Chosen = Pick<NativeStackNavigationOptions, 'animation' | 'gestureEnabled' | 'fullScreenGestureEnabled'>;

/** What widgets and actions hand to the routes of applets and web pages. */
interface WidgetScreenParams {
  readonly options?: Chosen & { readonly presentation?: Presentation; readonly headless?: boolean };
  readonly style?: Readonly<Partial<Record<ColorMode, { readonly background?: string }>>>;
}

/** A value, or one that depends on how the screen comes up. */
type Default<Value> = Value | ((presentation: Presentation) => Value);

type WidgetScreenDefaults = { readonly [Name in keyof Chosen]-?: Default<Chosen[Name]> } & {
  readonly presentation: Presentation;
  readonly backgroundColor: string;
};

export function buildWidgetScreenOptions(
  { options = {}, style }: WidgetScreenParams = {},
  mode: ColorMode,
  defaults: WidgetScreenDefaults,
): NativeStackNavigationOptions {
  const presentation = options.presentation ?? defaults.presentation;
  const choose = <Value extends string | boolean | undefined>(own: Value, otherwise: Default<Value>): Value =>
    own ?? (typeof otherwise === 'function' ? otherwise(presentation) : otherwise);
  return {
    headerShown: false,
    presentation,
    animation: choose(options.animation, defaults.animation),
    gestureEnabled: choose(options.gestureEnabled, defaults.gestureEnabled),
    fullScreenGestureEnabled: choose(options.fullScreenGestureEnabled, defaults.fullScreenGestureEnabled),
    contentStyle: { backgroundColor: style?.[mode]?.background ?? defaults.backgroundColor },
  };
}

export const widgetScreen =
  ({ theme }: Look, defaultsOf: (params: WidgetScreenParams) => WidgetScreenDefaults): RouteOptions =>
  ({ route }) => {
    const params: WidgetScreenParams = route.params ?? {};
    return buildWidgetScreenOptions(params, theme.mode, defaultsOf(params));
  };
