/** What brands' pages are told of the phone, as if they lay in one place of the screen or another. */
import { useState } from 'react';
import { Pressable } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { buildAppletDeviceConstants } from '@/applets/constants/deviceConstants';
import { useWindowSize } from '@/platform/windowSize';
import { refreshNfcStatus } from '@/settings/capabilities/nfcStatus';
import { SwitchMark } from '@/shared/ui/controls/SwitchMark';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { copyText, shareText } from '../parts/acts';
import { ActionRow, DebugPage, DebugSection, KeyValueRow } from '../parts/frame';
import { toJsonText } from '../parts/json';
import { useLoaded } from '../parts/useLoaded';

type Constants = ReturnType<typeof buildAppletDeviceConstants>;

const SECTIONS: Readonly<Record<string, readonly (keyof Constants)[]>> = {
  Layout: [
    'STATUS_BAR_HEIGHT',
    'NAV_BAR_HEIGHT',
    'TAB_BAR_HEIGHT',
    'NOTCH_HEIGHT',
    'MIN_TOP_SPACE',
    'TOP_BAR_HEIGHT',
    'MIN_BOTTOM_SPACE',
    'BOTTOM_TABS_HEIGHT',
  ],
  'Notch / Hardware Flags': ['HAS_NOTCH', 'IOS_DYNAMIC_ISLAND'],
  Display: ['WIDTH', 'HEIGHT', 'IS_LONG_SCREEN', 'FONT_SCALE'],
  Identity: [
    'ID',
    'NAME',
    'BRAND',
    'MODEL',
    'OS',
    'IOS',
    'ANDROID',
    'OS_VERSION',
    'IS_IPAD',
    'IS_SIMULATOR',
    'PIXEL_RATIO',
  ],
  App: ['APP', 'ENV', 'SUPPORT_GOOGLE_GEO'],
};
/** They follow the switches. */
const AFFECTED: readonly string[] = ['MIN_TOP_SPACE', 'MIN_BOTTOM_SPACE', 'TOP_BAR_HEIGHT', 'BOTTOM_TABS_HEIGHT'];

export function formatValue(value: unknown): string {
  if (value === undefined || value === null) return '—';
  if (typeof value === 'number' && !Number.isInteger(value)) return value.toFixed(2);
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

export function AppletDeviceTab() {
  const [options, setOptions] = useState({ edgeToEdgeTop: false, edgeToEdgeBottom: false, 'use host insets': true });
  const insets = useSafeAreaInsets();
  // The constants read the window themselves; this draws them anew when it changes.
  useWindowSize();
  const { 'use host insets': hasInsets, ...edges } = options;
  const [nfc] = useLoaded(refreshNfcStatus);
  const constants = buildAppletDeviceConstants({ ...edges, insets: hasInsets ? insets : undefined }, nfc);
  const text = toJsonText(constants);
  return (
    <DebugPage>
      <DebugSection defaultExpanded title="Layout Context">
        {(Object.keys(options) as Array<keyof typeof options>).map((name) => (
          <Switch
            key={name}
            label={name}
            isOn={options[name]}
            onChange={(isOn) => setOptions({ ...options, [name]: isOn })}
          />
        ))}
        <ActionRow
          actions={[
            { label: 'Copy JSON', run: () => copyText(text, 'DEVICE payload copied to clipboard') },
            { label: 'Share', run: () => shareText('applet-device', text, 'payload', 'json') },
          ]}
        />
      </DebugSection>
      {Object.entries(SECTIONS).map(([title, names]) => (
        <DebugSection defaultExpanded key={title} title={title}>
          {names.map((name) => (
            <KeyValueRow
              key={name}
              monospace
              label={name}
              value={formatValue(constants[name])}
              valueColor={AFFECTED.includes(name) ? 'warning' : undefined}
            />
          ))}
        </DebugSection>
      ))}
    </DebugPage>
  );
}

interface SwitchProps {
  readonly label: string;
  readonly isOn: boolean;
  readonly onChange: (isOn: boolean) => void;
}

function Switch({ label, isOn, onChange }: SwitchProps) {
  const { size } = useTheme();
  return (
    <Pressable
      accessibilityRole="switch"
      aria-checked={isOn}
      onPress={() => onChange(!isOn)}
      style={{ flexDirection: 'row', alignItems: 'center', minHeight: size.minHeight }}
    >
      <OrvikText style={{ flex: 1 }}>{label}</OrvikText>
      <SwitchMark isOn={isOn} />
    </Pressable>
  );
}
