import { type BottomTabNavigationOptions, createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import type { ComponentType } from 'react';
import { StyleSheet } from 'react-native';
import { LibraryNavigator } from '@/cards/library/LibraryNavigator';
import { CardsNavigator } from '@/cards/list/CardsNavigator';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useDiscoverMessages } from '@/data/hooks/discover';
import { landAtOnce } from '@/shared/ui/morph/orchestrator';
import { keepScreensInPlace } from '@/shared/ui/navigation/ScreenInPlace';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { TAB_BAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import { ComingTab } from '../interim/ComingTab';
import { MeTab } from '../interim/MeTab';

import { FloatingTabBar } from './FloatingTabBar';

const Tab = createBottomTabNavigator();
const { HEIGHT, ICON_SIZE } = TAB_BAR_CONSTANTS;

interface MainTab {
  readonly name: 'Wallet' | 'Discover' | 'Library' | 'Me';
  readonly component: ComponentType;
  readonly icon: string;
}

const TABS: readonly MainTab[] = [
  { name: 'Wallet', component: CardsNavigator, icon: 'card' },
  { name: 'Discover', component: ComingTab, icon: 'orvik-heart' },
  { name: 'Library', component: LibraryNavigator, icon: 'orvik-heart' },
  { name: 'Me', component: MeTab, icon: 'user' },
];

/** The navigator keeps the tab and its screen; only the bar passes it over. */
const noButton = () => null;

export function MainTabs() {
  const { t } = useTranslation();
  const { colors, mode } = useTheme();
  const withoutButton = useDiscoverMessages() ? 'Library' : 'Discover';
  const shared: BottomTabNavigationOptions = {
    headerShown: false,
    tabBarShowLabel: false,
    tabBarLabelPosition: 'beside-icon',
    tabBarHideOnKeyboard: false,
    tabBarActiveTintColor: colors.primary.main,
    tabBarInactiveTintColor: mode === 'dark' ? '#FFFFFF' : '#000000',
    tabBarItemStyle: styles.item,
  };
  return (
    <Tab.Navigator
      screenOptions={shared}
      screenListeners={{ blur: landAtOnce }}
      screenLayout={keepScreensInPlace}
      tabBar={(props) => <FloatingTabBar {...props} />}
    >
      {TABS.map(({ name, component, icon }) => {
        const label = t(`common.tabs.${name}`);
        const isFirst = name === 'Wallet';
        const options: BottomTabNavigationOptions = {
          lazy: !isFirst,
          freezeOnBlur: !isFirst,
          tabBarAccessibilityLabel: label,
          tabBarIcon: ({ focused, color }) => (
            <OrvikIcon
              name={focused ? icon : `${icon}-outline`}
              size={ICON_SIZE}
              color={color}
              allowFontScaling={false}
              accessibilityLabel={label}
            />
          ),
          ...(name === withoutButton && { tabBarButton: noButton }),
        };
        return <Tab.Screen key={name} name={name} component={component} options={options} />;
      })}
    </Tab.Navigator>
  );
}

const styles = StyleSheet.create({
  item: { flex: 1, flexDirection: 'row', height: HEIGHT, alignItems: 'center', backgroundColor: 'transparent' },
});
