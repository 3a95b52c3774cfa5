/** The gallery's page of what frames a screen's content: headers, toolbars, and both while it is scrolled. */
import { NavigationContainer, type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { globalI18nManager } from '@/core/i18n/manager';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Divider } from '@/shared/ui/controls/Divider';
import { ExpandableHeader } from '@/shared/ui/headers/ExpandableHeader';
import { FloatingHeader } from '@/shared/ui/headers/FloatingHeader';
import { Header } from '@/shared/ui/headers/Header';
import { SearchInputHeaderContent } from '@/shared/ui/headers/SearchInputHeaderContent';
import { showActionSheet } from '@/shared/ui/overlays/ActionSheet';
import { TransparentModalScreen } from '@/shared/ui/overlays/TransparentModalScreen';
import { requestIdOf, TRANSPARENT_MODAL_ROUTE } from '@/shared/ui/overlays/transparentModal';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FloatingToolbar } from '@/shared/ui/scrolling/FloatingToolbar';
import { Toolbar, type ToolbarItem } from '@/shared/ui/scrolling/Toolbar';
import { useScrollBehavior } from '@/shared/ui/scrolling/useScrollBehavior';
import type { SearchBarHandle } from '@/shared/ui/search/SearchBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Section } from './parts';

const LONG_TITLE = 'Treueprämienübersicht der Hafenrösterei am Fischmarkt';

export default function Headers() {
  useEffect(() => void globalI18nManager.init(), []);
  return (
    <>
      <Section title="Scrolled">
        <Stage height={560}>
          <Stack.Screen name="Wallet" component={Wallet} />
        </Stage>
      </Section>
      <Section title="Headers">
        <Sample>
          <Header kind="tab" title="Discover" />
        </Sample>
        <Sample>
          <Header kind="over" title="Payment methods" onLeave={ignore} />
        </Sample>
        <Sample>
          <Header kind="over" title={LONG_TITLE} badge="2 / 14" action={SAVE} onLeave={ignore} />
        </Sample>
        <Sample>
          <Header kind="sheet" title={LONG_TITLE} onLeave={ignore} />
        </Sample>
        <Sample>
          <Header kind="deeper" title="Messages" logoUrl="/no-logo" badge={12} onLeave={ignore} divider={<Divider />} />
        </Sample>
        <Sample>
          <Header kind="deeper" title={LONG_TITLE} onLeave={ignore} leaveTitle="Cancel" action={SAVE} />
        </Sample>
        <SearchSample />
      </Section>
      <Section title="Toolbars">
        <Toolbar items={[item('back', 'left'), item('share', 'center'), item('refresh', 'right')]} />
        <Toolbar
          variant="blur"
          items={[
            item('back', 'left'),
            item('home', 'center'),
            item('bag', 'center'),
            item('refresh', 'center'),
            item('hide', 'center'),
            item('search', 'right'),
          ]}
        />
        <Toolbar
          items={[item('back', 'left'), item('share', 'right'), item('search', 'right'), item('hide', 'right')]}
        />
        <Toolbar
          style={styles.spread}
          items={[
            item('back', 'left'),
            { id: 'save', position: 'center', render: () => <OrvikButton title="Save" style={styles.fill} /> },
          ]}
        />
        <Toolbar
          groupStyles={{ center: { scrollable: true, containerStyle: styles.narrow } }}
          items={['home', 'bag', 'refresh', 'share', 'search'].map((name) => item(name, 'center'))}
        />
      </Section>
    </>
  );
}

const ignore = () => undefined;
const SAVE = { title: 'Save', onPress: ignore };

const ICONS: Readonly<Record<string, string>> = {
  back: 'arrow_back_ios_new',
  home: 'storefront',
  bag: 'shopping_bag',
  refresh: 'refresh',
  hide: 'keyboard_double_arrow_down',
  search: 'search',
  share: 'ios_share',
};

const item = (name: string, position: ToolbarItem['position']): ToolbarItem => ({
  id: name,
  position,
  icon: { name: ICONS[name] ?? name, type: 'material' },
  accessibilityLabel: name,
  onPress: ignore,
});

function Sample({ children }: { readonly children: ReactNode }) {
  const { colors } = useTheme();
  return <View style={[styles.sample, { borderColor: colors.border.primary }]}>{children}</View>;
}

function SearchSample() {
  const [isSearching, setSearching] = useState(false);
  const [text, setText] = useState('');
  const field = useRef<SearchBarHandle>(null);
  useEffect(() => {
    if (isSearching) field.current?.focus();
  }, [isSearching]);
  return (
    <Sample>
      <Header
        kind="over"
        title="Stores"
        action={{
          icon: { name: 'search', type: 'material' },
          accessibilityLabel: 'Search stores',
          onPress: () => setSearching(true),
        }}
        overlay={
          <ExpandableHeader isExpanded={isSearching} onCancel={() => setSearching(false)}>
            <SearchInputHeaderContent searchValue={text} onSearchChange={setText} searchInputRef={field} />
          </ExpandableHeader>
        }
      />
    </Sample>
  );
}

const Stack = createNativeStackNavigator();

/** A phone's screen with a navigator of its own. */
function Stage({ height, children }: { readonly height: number; readonly children: ReactNode }) {
  const { colors } = useTheme();
  return (
    <View style={[styles.sample, { height, borderColor: colors.border.primary }]}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <Stack.Navigator screenOptions={{ headerShown: false, contentStyle: { backgroundColor: 'transparent' } }}>
          {children}
          <Stack.Screen name="Page" component={Page} />
          <Stack.Screen
            name={TRANSPARENT_MODAL_ROUTE}
            component={TransparentModalScreen}
            options={{ presentation: 'transparentModal' }}
            getId={({ params }) => requestIdOf(params)}
          />
        </Stack.Navigator>
      </NavigationContainer>
    </View>
  );
}

function Wallet() {
  const { colors, spacing } = useTheme();
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { scrollHandler, scrollY, bottomPadding } = useScrollBehavior({ bottomBarType: 'toolbar' });
  const [top, setTop] = useState(0);
  const choose = () =>
    showActionSheet({
      title: 'On a route',
      options: [{ label: 'Share' }, { label: 'Remove', isDestructive: true }],
      navigation,
    });
  return (
    <View style={[styles.fill, { backgroundColor: colors.background.primary }]}>
      <Animated.ScrollView
        testID="scrolled"
        onScroll={scrollHandler}
        contentContainerStyle={{ padding: spacing.xl, paddingTop: top, paddingBottom: bottomPadding, gap: spacing.sm }}
      >
        <OrvikButton title="Open page" onPress={() => navigation.navigate('Page')} />
        <OrvikButton title="Sheet on a route" color="secondary" onPress={choose} />
        {Array.from({ length: 40 }, (_, index) => `${index + 1} Harbour Lane`).map((name) => (
          <View key={name} style={{ padding: spacing.lg, backgroundColor: colors.background.elevated }}>
            <OrvikText>{name}</OrvikText>
          </View>
        ))}
      </Animated.ScrollView>
      <FloatingHeader
        kind="tab"
        scrollY={scrollY}
        title="Wallet"
        onHeightChange={setTop}
        action={{ icon: { name: 'add', type: 'material' }, accessibilityLabel: 'Add card', onPress: ignore }}
      />
      <FloatingToolbar>
        <Toolbar variant="blur" items={[item('back', 'left'), item('share', 'center'), item('search', 'right')]} />
      </FloatingToolbar>
    </View>
  );
}

function Page() {
  const { colors } = useTheme();
  return (
    <View style={[styles.fill, { backgroundColor: colors.background.secondary }]}>
      <Header kind="deeper" title="Page" fogGradient />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  sample: { borderWidth: StyleSheet.hairlineWidth, overflow: 'hidden' },
  spread: { justifyContent: 'space-between' },
  narrow: { width: 200 },
});
