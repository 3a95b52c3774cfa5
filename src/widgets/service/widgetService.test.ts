import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { BaseWidget } from '../baseWidget';
import type { WidgetContext, WidgetDefinition } from '../types';
import type { WidgetKind } from '../vocabulary';
import { bootstrapWidgetServices } from './bootstrap';
import type { WidgetService } from './widgetService';

const services = {
  eventEmitter: new OrvikEventEmitter(),
  permissionRepository: { requestPermission: async () => true },
  cardService: { hasMembership: async () => false },
};

class TestWidget extends BaseWidget {
  static alive = new Set<TestWidget>();
  static failing = new Set<string>();
  static gate: Promise<unknown> = Promise.resolve();
  protected open(): void {}
  findSibling(kind: WidgetKind) {
    return this.context.getSiblingWidget?.(kind);
  }
  override async initialize(): Promise<void> {
    TestWidget.alive.add(this);
    await super.initialize();
  }
  override async preload(): Promise<void> {
    await TestWidget.gate;
    if (TestWidget.failing.has(this.key)) throw new Error('broken');
  }
  override async destroy(): Promise<void> {
    TestWidget.alive.delete(this);
    await super.destroy();
  }
}

const contextOf = (
  cardId: string,
  widgets: readonly PlainObject[],
  more: Partial<WidgetContext> = {},
): WidgetContext => ({
  cardId,
  personId: 'anna',
  card: { id: cardId, widgets: [] as unknown } as Card,
  cardMaster: { id: 'm', widgets: widgets.map((widget) => ({ id: widget.key, ...widget })) as unknown } as CardMaster,
  acl: [],
  ...more,
});
const BAG = { key: 'bag', kind: 'bag' };
const PAY = { key: 'pay', kind: 'pay' };
const keysOf = (widgets: readonly BaseWidget[]) => widgets.map(({ key }) => key);
const sessions = { acquireSession: jest.fn(), releaseSession: jest.fn() };

let service: WidgetService;
beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  TestWidget.alive.clear();
  TestWidget.failing.clear();
  TestWidget.gate = Promise.resolve();
  const createWidget = (definition: WidgetDefinition, context: WidgetContext) =>
    new TestWidget(definition, context, services);
  const { eventEmitter } = services;
  service = bootstrapWidgetServices({ createWidget, eventEmitter, spotSessionManager: sessions }).widgetService;
});
afterEach(() => {
  service.dispose();
  jest.useRealTimers();
});

it('gives a card that is opened again at once the same widgets, and others later', async () => {
  const first = await service.getWidgetsForCard('a', contextOf('a', [BAG]));
  service.destroyWidgetsForCard('a');
  await jest.advanceTimersByTimeAsync(4000);
  expect((await service.getWidgetsForCard('a', contextOf('a', [BAG])))[0]).toBe(first[0]);

  service.destroyWidgetsForCard('a');
  await jest.advanceTimersByTimeAsync(6000);
  expect(TestWidget.alive.size).toBe(0);
  expect((await service.getWidgetsForCard('a', contextOf('a', [BAG])))[0]).not.toBe(first[0]);
});

it('tells which widgets live, and ends one or all of them at once', async () => {
  const gone: unknown[] = [];
  const release = services.eventEmitter.on<string>(Events.WIDGET_DESTROYED, (news: unknown) => gone.push(news));
  await service.getWidgetsForCard('a', contextOf('a', [BAG, PAY]));
  await service.getWidgetsForCard('b', contextOf('b', [BAG]));
  await service.destroyWidget('a:bag');
  expect(gone).toEqual([{ id: 'a:bag', kind: 'bag', key: 'bag' }]);
  expect(service.getActiveWidgets().map(({ id }) => id)).toEqual(['a:pay', 'b:bag']);
  service.destroyWidgetsForCard('a');
  expect([service.cancelPendingDestroy('a'), service.cancelPendingDestroy('a')]).toEqual([true, false]);
  await jest.advanceTimersByTimeAsync(6000);
  expect(keysOf(service.getActiveWidgetsForCard('a'))).toEqual(['pay']);
  await service.destroyWidgetsForCardNow('a');
  expect(service.getActiveWidgetsForCard('a')).toEqual([]);
  release();
});

it('keeps two cards of one program apart', async () => {
  await service.getWidgetsForCard('a', contextOf('a', [BAG]));
  service.destroyWidgetsForCard('a');
  const [ofOther] = await service.getWidgetsForCard('b', contextOf('b', [BAG]));
  await jest.advanceTimersByTimeAsync(6000);
  expect([...TestWidget.alive]).toEqual([ofOther]);
});

it('makes a widget anew that its program has changed, and only that one', async () => {
  const before = await service.getWidgetsForCard('a', contextOf('a', [BAG, PAY]));
  const after = await service.getWidgetsForCard('a', contextOf('a', [{ ...BAG, order: 7 }, PAY]));
  expect([after[0]?.order, after[1] === before[1]]).toEqual([7, true]);
  expect([...TestWidget.alive]).toEqual([before[1], after[0]]);
});

it('leaves out what is unknown, unreadable or broken, and nothing of it alive', async () => {
  TestWidget.failing.add('pay');
  const widgets = [{ key: 'new', kind: 'hologram' }, { ...BAG, key: 'old', maxAppVersion: 'soon' }, PAY, BAG];
  expect(keysOf(await service.getWidgetsForCard('a', contextOf('a', widgets)))).toEqual(['bag']);
  expect(TestWidget.alive.size).toBe(1);
});

it('gives everybody who asks during a pass the widgets of the latest context', async () => {
  let open: (value?: unknown) => void = () => undefined;
  TestWidget.gate = new Promise((resolve) => {
    open = resolve;
  });
  const first = service.getWidgetsForCard('a', contextOf('a', [BAG]));
  const second = service.refreshWidgetsForCard('a', contextOf('a', [BAG, PAY]));
  open();
  expect(keysOf(await first)).toEqual(['bag', 'pay']);
  expect(await second).toBe(await first);
});

it('ends widgets that are ready only after the sign-out', async () => {
  let open: (value?: unknown) => void = () => undefined;
  TestWidget.gate = new Promise((resolve) => {
    open = resolve;
  });
  const asked = service.getWidgetsForCard('a', contextOf('a', [BAG]));
  service.dispose();
  open();
  expect(await asked).toEqual([]);
  expect(TestWidget.alive.size).toBe(0);
});

it('holds a check-in while its card shows widgets, and the next one in its place', async () => {
  const at = (sessionId: string) => ({ spot: { sessionId } as WidgetContext['spot'] });
  await service.getWidgetsForCard('a', contextOf('a', [BAG], at('one')));
  await service.refreshWidgetsForCard('a', contextOf('a', [BAG], at('two')));
  expect(sessions.acquireSession.mock.calls).toEqual([['one'], ['two']]);
  expect(sessions.releaseSession.mock.calls).toEqual([['one']]);
});

it('tells how the widgets of a card come along, and of those that fail', async () => {
  const errors: unknown[] = [];
  const release = services.eventEmitter.on<string>(Events.WIDGET_ERROR, (news: unknown) => errors.push(news));
  TestWidget.failing.add('pay');
  const told: unknown[] = [];
  const widgets = [BAG, { ...PAY, order: -1 }];
  const [bag] = await service.getWidgetsForCard('a', contextOf('a', widgets), {
    onDefinitionsProcessed: (...counts) => told.push(counts),
    onWidgetTiming: (key, kind, _time, isBuilt) => told.push([key, kind, isBuilt]),
    onWidgetReady: ({ key }) => told.push(key),
    onWidgetProcessed: (widget, order) => told.push([widget?.key, order]),
  });
  expect(told).toEqual([[1, 1], ['pay', 'pay', false], [undefined, -1], ['bag', 'bag', true], 'bag', ['bag', 0]]);
  expect(errors).toMatchObject([{ id: 'a:pay', key: 'pay', metadata: { phase: 'initialization', error: 'broken' } }]);
  expect(service.registry.getAll().map(({ id }) => id)).toEqual(['a:bag', 'a:pay']);
  expect(bag).toBeDefined();
  release();
});

it('lets widgets of a card find each other, also those that came later', async () => {
  const [bag] = (await service.getWidgetsForCard('a', contextOf('a', [BAG]))) as TestWidget[];
  expect(bag?.findSibling('pay')).toBeUndefined();
  const [, pay] = await service.refreshWidgetsForCard('a', contextOf('a', [BAG, PAY]));
  expect(bag?.findSibling('pay')).toBe(pay);
});

it('lets go of a check-in when no widget of the card is active any more', async () => {
  const spot = { sessionId: 'one' } as WidgetContext['spot'];
  const widgets = await service.getWidgetsForCard('a', contextOf('a', [BAG, PAY], { spot }));
  for (const widget of widgets) {
    expect(sessions.releaseSession).not.toHaveBeenCalled();
    await service.deactivateWidget(widget);
  }
  expect(sessions.releaseSession.mock.calls).toEqual([['one']]);
  expect(service.getActiveWidgetsForCard('a')).toEqual(widgets);
});
