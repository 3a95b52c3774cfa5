import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { standIns } from '@/platform/standIns';
import type { WidgetServices } from '@/widgets/services';
import type { WidgetContext, WidgetDefinition } from '@/widgets/types';
import { WebWidget } from './webWidget';

afterEach(() => standIns.reset());

it.each([
  { uriMode: 'native', hasTabs: true, expected: ['closed'] },
  { uriMode: 'native', hasTabs: false, expected: ['outside', 'closed'] },
  { uriMode: 'browser', hasTabs: true, expected: ['outside', 'closed'] },
  { uriMode: 'web', hasTabs: true, expected: ['inside'] },
])('opens a page in the place that $uriMode names, with tabs: $hasTabs', async ({ uriMode, hasTabs, expected }) => {
  if (!hasTabs) standIns.withoutBrowserTabs();
  const bus = new OrvikEventEmitter();
  const seen: string[] = [];
  bus.on(Events.WIDGET_BROWSER_OPENED, () => seen.push('outside'));
  bus.on(Events.WIDGET_CLOSED, () => seen.push('closed'));
  bus.on(Events.NAVIGATION_REQUESTED, () => seen.push('inside'));
  const requires = { network: false, permissions: [], cardMasterIds: [], acl: false, activeMembership: false };
  const param = { uri: 'https://brand.test/a b', uriMode };
  const definition = { id: 'c1:web', kind: 'web', key: 'web', label: 'Web', param, requires };
  const widget = new WebWidget(
    definition as unknown as WidgetDefinition,
    { cardId: 'c1', card: { id: 'c1' }, cardMaster: { id: 'm1' }, acl: [] } as unknown as WidgetContext,
    { eventEmitter: bus } as unknown as WidgetServices,
  );
  await widget.onPress();
  expect(seen).toEqual(expected);
  expect(standIns.openedLinks).toEqual(uriMode === 'web' ? [] : ['https://brand.test/a%20b']);
  await widget.destroy();
});
