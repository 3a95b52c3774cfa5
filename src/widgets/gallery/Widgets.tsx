/** The grid under a card with few and with many widgets, and widgets of several cards beside each other. */
import { View } from 'react-native';
import { Section } from '@/shared/ui/gallery/parts';
import { AdaptiveWidgetGrid } from '../grid/AdaptiveWidgetGrid';
import { CardTopWidgets, type CardTopWidgetsProps } from '../grid/CardTopWidgets';
import { useWidgetLayout } from '../grid/useWidgetLayout';
import { WidgetIcon } from '../grid/WidgetIcon';
import type { WidgetIcon as Icon, WidgetBadge } from '../types';

type Shown = CardTopWidgetsProps['widgets'][number];

const icon = (name: string, type?: string): Icon => ({ style: 'icon', props: { name, type } });

const EXAMPLES: ReadonlyArray<[label: string, icon: Icon, badge?: WidgetBadge, value?: number]> = [
  ['Offers', icon('offer'), { unread: 3 }],
  ['Benachrichtigungen', icon('notifications'), { unread: 120 }],
  ['Rewards', icon('reward'), { valid: 2 }],
  ['Order', icon('local_cafe', 'material'), { unread: 0 }],
  ['Treuepunktekonto', { style: 'value', props: {} }, undefined, 12345],
  ['Share', icon('share')],
  ['Kundenkartenverwaltung', icon('card')],
  ['Nearest store', { style: 'both', props: {} }, undefined, 42],
  ['Messages', { style: 'badge', props: { name: 'message' } }],
  ['My table', { style: 'duo', props: { name: 'seat' } }],
];

const widgetsOf = (count: number): Shown[] =>
  Array.from({ length: count }, (_, at) => {
    const [label, iconConfig, badge = null, value] = EXAMPLES[at % EXAMPLES.length] ?? ['', icon('offer')];
    const duoIconConfig = iconConfig.style === 'duo' ? icon('circle', 'material') : undefined;
    const press = async () => undefined;
    const shown = { id: `${count}-${at}`, label, iconConfig, duoIconConfig, badge, value };
    return { ...shown, onPress: press, onLongPress: press };
  });

const NETWORKS = [
  ['Wi-Fi', { isOnline: false, isConnected: false }],
  ['Sign In', { isOnline: true, isConnected: false }],
  ['Connected', { isOnline: true, isConnected: true }],
] as const;
const networks = widgetsOf(NETWORKS.length).map((widget, at): Shown => {
  const [label, connection] = NETWORKS[at] ?? NETWORKS[0];
  return { ...widget, label, connection, badge: null };
});

const grids = [...[1, 4, 9, 20].map((count) => [`${count}`, widgetsOf(count)] as const), ['Wi-Fi', networks] as const];

const SIZE = 96;

function WidgetsOfAllCards() {
  const { columns = 1, spacing, maxItems } = useWidgetLayout('app');
  return (
    <AdaptiveWidgetGrid
      items={widgetsOf(5).slice(0, maxItems)}
      layout={{ columns, columnGap: spacing, widgetWidth: SIZE, needsScroll: false }}
      keyOf={({ id }) => id}
      renderItem={(widget, size) => <WidgetIcon widget={widget} size={size} />}
    />
  );
}

export default function Widgets() {
  return (
    <>
      {grids.map(([title, widgets]) => (
        <Section key={title} title={title}>
          <View style={{ height: 300, marginHorizontal: -16 }}>
            <CardTopWidgets widgets={widgets} />
          </View>
        </Section>
      ))}
      <Section title="All cards">
        <WidgetsOfAllCards />
      </Section>
    </>
  );
}
