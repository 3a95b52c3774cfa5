import { type BottomTabNavigationOptions, createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useDiscoverMessages } from '@/data/hooks/discover';
import { landAtOnce } from '@/shared/ui/morph/orchestrator';
import { keepScreensInPlace } from '@/shared/ui/navigation/ScreenInPlace';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { chosenColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { TAB_BAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import type { TabName } from '../party/areas/area';
import { tabs } from '../party/areas/list';
import { FloatingTabBar } from './FloatingTabBar';

const Tab = createBottomTabNavigator();
const { HEIGHT, ICON_SIZE } = TAB_BAR_CONSTANTS;

const TABS: ReadonlyArray<{ readonly name: TabName; readonly icon: string }> = [
  { name: 'Wallet', icon: 'card' },
  { name: 'Discover', icon: 'orvik-heart' },
  { name: 'Library', icon: 'orvik-heart' },
  { name: 'Me', icon: 'user' },
];

/** The navigator keeps the tab and its screen; only the bar passes it over. */
const noButton = () => null;

/** They share a place in the bar, which doesn't change for somebody who is in one of them. */
const HEARTS: readonly string[] = ['Discover', 'Library'];

export function MainTabs() {
  const { t } = useTranslation();
  const { colors, mode } = useTheme();
  const hasMessages = useDiscoverMessages();
  const [entered, setEntered] = useState<string | null>(null);
  const heart = entered ?? (hasMessages ? 'Discover' : 'Library');
  const shared: BottomTabNavigationOptions = {
    headerShown: false,
    tabBarShowLabel: false,
    tabBarLabelPosition: 'beside-icon',
    tabBarHideOnKeyboard: false,
    tabBarActiveTintColor: chosenColor(colors),
    tabBarInactiveTintColor: mode === 'dark' ? '#FFFFFF' : '#000000',
    tabBarItemStyle: styles.item,
  };
  return (
    <Tab.Navigator
      screenOptions={shared}
      screenListeners={({ route: { name } }) => ({
        blur: landAtOnce,
        focus: () => setEntered(HEARTS.includes(name) ? name : null),
      })}
      screenLayout={keepScreensInPlace}
      tabBar={(props) => <FloatingTabBar {...props} />}
    >
      {TABS.map(({ name, icon }) => {
        const label = t(`common.tabs.${name}`);
        const isFirst = name === 'Wallet';
        const options: BottomTabNavigationOptions = {
          title: label,
          lazy: !isFirst,
          freezeOnBlur: !isFirst,
          tabBarAccessibilityLabel: label,
          tabBarIcon: ({ focused, color }) => (
            <OrvikIcon
              name={focused ? icon : `${icon}-outline`}
              size={ICON_SIZE}
              color={color}
              allowFontScaling={false}
            />
          ),
          ...(HEARTS.includes(name) && name !== heart && { tabBarButton: noButton }),
        };
        return <Tab.Screen key={name} name={name} getComponent={tabs[name]} options={options} />;
      })}
    </Tab.Navigator>
  );
}

const styles = StyleSheet.create({
  item: { flex: 1, flexDirection: 'row', height: HEIGHT, alignItems: 'center', backgroundColor: 'transparent' },
});
