/** Looks into all that the app keeps on the phone. Builds for people have none of it: see the area in `app`. */
import { type ComponentType, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';
import { deviceFacts } from '@/platform/device';
import { Header } from '@/shared/ui/headers/Header';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { chosenColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CommandsTab } from './commands/CommandsTab';
import { RealmTab } from './database/RealmTab';
import { AppletDeviceTab } from './device/AppletDeviceTab';
import { ContextTab } from './device/ContextTab';
import { PrimerTab } from './device/PrimerTab';
import { FilesystemTab } from './files/FilesystemTab';
import { HealthTab } from './health/HealthTab';
import { BadgeTab } from './notifications/BadgeTab';
import { NotificationsTab } from './notifications/NotificationsTab';
import { NotificationTab } from './notifications/NotificationTab';
import { ServicesTab } from './services/ServicesTab';
import { KeychainTab } from './stores/KeychainTab';
import { MMKVTab } from './stores/MMKVTab';
import { ReduxTab } from './stores/ReduxTab';
import { WidgetsTab } from './widgets/WidgetsTab';

const DEBUG_TABS = {
  Realm: RealmTab,
  Commands: CommandsTab,
  Services: ServicesTab,
  Health: HealthTab,
  Widgets: WidgetsTab,
  MMKV: MMKVTab,
  Keychain: KeychainTab,
  Primer: PrimerTab,
  Context: ContextTab,
  Applet: AppletDeviceTab,
  Manager: NotificationsTab,
  Notification: NotificationTab,
  Badge: BadgeTab,
  Filesystem: FilesystemTab,
  Redux: ReduxTab,
} satisfies Readonly<Record<string, ComponentType>>;
type TabLabel = keyof typeof DEBUG_TABS;
const LABELS = Object.keys(DEBUG_TABS) as TabLabel[];

export function DebugDashboard() {
  const { colors } = useTheme();
  const [selected, setSelected] = useState<TabLabel>('Realm');
  const Tab = DEBUG_TABS[selected];
  return (
    <View testID="debug-dashboard" style={{ flex: 1, backgroundColor: colors.background.primary }}>
      <Header kind="deeper" title={`${deviceFacts.appVersion} (v${deviceFacts.buildNumber})`}>
        <ScrollView
          horizontal
          accessibilityRole="tablist"
          showsHorizontalScrollIndicator={false}
          style={{ flexGrow: 0, borderBottomWidth: 1, borderBottomColor: colors.border.primary }}
        >
          {LABELS.map((label) => (
            <TabButton key={label} label={label} isSelected={label === selected} onPress={() => setSelected(label)} />
          ))}
        </ScrollView>
      </Header>
      <Tab />
    </View>
  );
}

interface TabButtonProps {
  readonly label: string;
  readonly isSelected: boolean;
  readonly onPress: () => void;
}

function TabButton({ label, isSelected, onPress }: TabButtonProps) {
  const { colors, spacing, size } = useTheme();
  return (
    <Pressable
      accessibilityRole="tab"
      aria-selected={isSelected}
      onPress={onPress}
      style={{
        minHeight: size.minHeight,
        justifyContent: 'center',
        paddingHorizontal: spacing.lg,
        borderBottomWidth: 3,
        borderBottomColor: isSelected ? chosenColor(colors) : 'transparent',
      }}
    >
      <OrvikText weight={isSelected ? '700' : '600'} color={isSelected ? 'emphasis' : 'secondary'}>
        {label}
      </OrvikText>
    </Pressable>
  );
}
