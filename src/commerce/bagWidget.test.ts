import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import type { PlainObject } from '@/core/util/objects';
import { WidgetDataRepositoryService } from '@/data/repositories/widgetData';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { buildWidget, ON_CARD } from '@/widgets/testing/buildWidget';
import { BagWidget } from './bagWidget';

let stored: WidgetDataRepositoryService;
const bagService = { clearBag: jest.fn(), applyPolicyToBag: jest.fn() };

beforeEach(async () => {
  stored = new WidgetDataRepositoryService(await openTestDatabase(), new OrvikEventEmitter());
  bagService.clearBag.mockReset();
  bagService.applyPolicyToBag.mockReset();
});

const keep = (current: string, bags: PlainObject[]) =>
  stored.save({ key: 'bag', ...ON_CARD, data: JSON.stringify({ current, bags }) });
const build = (param: PlainObject = {}, more: PlainObject = {}) =>
  buildWidget(BagWidget, { kind: 'bag', param, ...more }, { bagService });
const items = (...quantities: number[]) => quantities.map((quantity) => ({ quantity }));

it('counts what is in the bag as it is filled and emptied', async () => {
  const { widget } = await build();
  expect([widget.visible, widget.badge]).toEqual([false, null]);
  await keep('default', [{ name: 'default', items: [...items(2, 3), { kind: 'booking', quantity: 4 }] }]);
  await until(() => widget.visible);
  expect(widget.badge).toMatchObject({ unread: 6 });
  await keep('default', [{ name: 'default', items: [] }]);
  await until(() => !widget.visible);
  expect(widget.badge).toBeNull();
});

const OWN = { bagPolicies: [{ name: 'b' }, { name: 'a' }] };
it.each([
  { why: "the widget's own bag that is in use", param: OWN, current: 'a', shown: 'a' },
  { why: "the widget's first", param: OWN, current: 'x', shown: 'b' },
  { why: 'the one without a name', param: {}, current: 'x', shown: 'default' },
])('opens $why', async ({ param, current, shown }) => {
  await keep(
    current,
    ['a', 'b', 'x', 'default'].map((name) => ({ name, items: items(1) })),
  );
  const { widget, heard } = await build(param);
  await widget.onPress();
  const params = { bagName: shown, initialBag: { name: shown } };
  expect(heard(Events.NAVIGATION_REQUESTED)).toMatchObject([{ route: 'BagScreen', params }]);
});

it('tells of no number for a bag whose time has not come', async () => {
  await keep('default', [{ name: 'default', items: items(1), startTime: new Date(Date.now() + 3_600_000) }]);
  const { widget } = await build();
  expect([widget.visible, widget.badge]).toEqual([true, null]);
});

it('hides a bag whose time is over, and has it emptied', async () => {
  await keep('default', [{ name: 'default', items: items(1), endTime: '2020-01-01T00:00:00Z' }]);
  const { widget } = await build();
  expect(widget.visible).toBe(false);
  await widget.activate();
  await until(() => bagService.clearBag.mock.calls.length > 0);
  expect(bagService.clearBag).toHaveBeenCalledWith('c1', 'default');
});
