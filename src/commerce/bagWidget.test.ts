import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { getText, type PlainObject } from '@/core/util/objects';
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

describe('a checkout through the widget', () => {
  const remoteService = { call: jest.fn() };
  const openOrders = { findByBag: jest.fn() };
  const FULL = [{ name: 'default', items: items(2), totalPrice: 9 }];
  const buildFull = async () => {
    await keep('default', FULL);
    remoteService.call.mockReset();
    openOrders.findByBag.mockReturnValue([]);
    const services = { bagService, openOrders, remoteService, widgetDataRepository: stored };
    return buildWidget(BagWidget, { kind: 'bag', param: { guest: true } }, services);
  };

  it('keeps the widget as it is while somebody holds it, and closed', async () => {
    const { widget, heard } = await buildFull();
    widget.hold();
    await keep('default', []);
    await widget.onPress();
    expect([widget.visible, heard(Events.NAVIGATION_REQUESTED)]).toEqual([true, []]);
    widget.release();
    expect(widget.visible).toBe(false);
    const states = heard(Events.WIDGET_STATE_CHANGED).flatMap((told) => getText(told, 'state') ?? []);
    expect(states).toEqual(['holding', 'released']);
  });

  it('lets a source bring rules of its own', async () => {
    const { widget, heard } = await buildFull();
    const policy = { limit: { quantity: { max: 3 } } };
    await widget.setSource({ key: 'page' }, policy);
    const applied = ['c1', 'default', expect.objectContaining(policy), 'widget', { guest: true }];
    expect(bagService.applyPolicyToBag.mock.calls).toEqual([applied]);
    bagService.applyPolicyToBag.mockRejectedValueOnce(new Error('locked'));
    await widget.setSource({ key: 'page' }, policy);
    await widget.clearSource();
    expect(heard(Events.WIDGET_ERROR)).toMatchObject([{ operation: 'setSource', error: 'locked' }]);
    expect(heard(Events.WIDGET_SOURCE_CHANGED)).toMatchObject([{ hasPolicy: true }, {}, { cleared: true }]);
  });

  it('empties no bag that nobody has ordered', async () => {
    const { widget, heard } = await buildFull();
    await expect(widget.processCheckout('sheet', 'card')).rejects.toMatchObject({ code: 'order_not_found' });
    widget.postCheckout('sheet');
    expect([heard(Events.WIDGET_CHECKOUT), heard(Events.NAVIGATION_REQUESTED)]).toEqual([[], []]);
    openOrders.findByBag.mockReturnValue([{ orderId: 'o1' }]);
    await widget.processCheckout('sheet', 'card');
    expect(heard(Events.WIDGET_CHECKOUT)).toHaveLength(1);
    expect(bagService.clearBag).not.toHaveBeenCalled();
  });

  it.each([
    ['alipay', true, ['sheet']],
    ['card', false, []],
  ])('closes what has shown a bag that was paid with %s', async (method, isAsync, atOnce) => {
    const { widget, heard } = await buildFull();
    const dismissed = () => heard(Events.NAVIGATION_REQUESTED).map((request) => getText(request, 'componentId'));
    widget.postCheckout('sheet');
    await keep('default', [{ name: 'default', items: [] }]);
    await widget.processCheckout('sheet', method);
    const [group, name, rows] = remoteService.call.mock.calls[0];
    expect([group, name, rows]).toMatchObject(['Widget', 'upsert', [{ key: 'bag', cardId: 'c1' }]]);
    expect(rows[0].id).toBeUndefined();
    expect(heard(Events.WIDGET_CHECKOUT)).toEqual([{ cardId: 'c1', bagName: 'default', method, isAsync }]);
    expect(dismissed()).toEqual(atOnce);
    widget.postCheckout('sheet');
    expect(dismissed()).toEqual(['sheet']);
  });

  it('tells what can be done with the bag when it is pressed for long', async () => {
    const { widget, heard } = await buildFull();
    widget.onLongPress();
    expect(heard(Events.WIDGET_LONG_PRESSED)).toMatchObject([{ key: 'bag', itemCount: 1, totalAmount: 9 }]);
  });
});
