import type { NavigationProp, ParamListBase, RouteProp } from '@react-navigation/native';
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';

type Options =
  | NativeStackNavigationOptions
  | ((given: {
      readonly route: RouteProp<ParamListBase>;
      readonly navigation: NavigationProp<ParamListBase>;
    }) => NativeStackNavigationOptions);

/** Options with which a screen of a native stack stays under the app's own dialogs, sheets and notes. */
export type UnderLayers = (options: Options) => Options;
