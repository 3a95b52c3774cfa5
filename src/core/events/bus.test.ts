import { emitSystemEvent, globalEventEmitter, OrvikEventEmitter, offSystemEvent, onSystemEvent } from './bus';
import { Events } from './catalogue';

describe('OrvikEventEmitter', () => {
  it('hands the published data itself to every follower, in their order', () => {
    const bus = new OrvikEventEmitter();
    const seen: unknown[] = [];
    const data = { onResult: () => undefined };
    bus.on('asked', (received: unknown) => seen.push(['first', received]));
    bus.on('asked', (received: unknown) => seen.push(['second', received]));
    bus.emit('asked', data);
    bus.emit('nobody.listens', data);
    expect(seen).toEqual([
      ['first', data],
      ['second', data],
    ]);
    expect((seen[0] as unknown[])[1]).toBe(data);
  });

  it('lets handlers leave, join and publish while an event is delivered', () => {
    const bus = new OrvikEventEmitter();
    const seen: string[] = [];
    const leaver = () => {
      seen.push('leaver');
      bus.off('tick', leaver);
      bus.off('tick', dropped);
      bus.on('tick', () => seen.push('joined'));
      bus.emit('inner');
    };
    const dropped = () => seen.push('dropped');
    bus.on('tick', leaver);
    bus.on('tick', dropped);
    bus.on('tick', () => seen.push('stays'));
    bus.on('inner', () => seen.push('inner'));
    bus.emit('tick');
    expect(seen).toEqual(['leaver', 'inner', 'stays']);
    bus.emit('tick');
    expect(seen.slice(3)).toEqual(['stays', 'joined']);
  });

  it('runs a one-time handler once, even when it publishes the event again, and not at all after off', () => {
    const bus = new OrvikEventEmitter();
    const again = jest.fn(() => bus.emit('done'));
    const cancelled = jest.fn();
    bus.once('done', again);
    bus.once('done', cancelled);
    bus.off('done', cancelled);
    bus.emit('done');
    bus.emit('done');
    expect(again).toHaveBeenCalledTimes(1);
    expect(cancelled).not.toHaveBeenCalled();
  });

  it('keeps the subscription of one owner when another drops the same handler', () => {
    const bus = new OrvikEventEmitter();
    const shared = jest.fn();
    const release = bus.on('changed', shared);
    bus.on('changed', shared);
    release();
    release();
    bus.emit('changed');
    expect(shared).toHaveBeenCalledTimes(1);
  });

  it('shields the publisher and the other handlers from one that fails, now or later', async () => {
    const bus = new OrvikEventEmitter();
    const healthy = jest.fn();
    bus.on('saved', () => {
      throw new Error('broken');
    });
    bus.on('saved', () => Promise.reject(new Error('broken later')));
    bus.on('saved', healthy);
    expect(() => bus.emit('saved')).not.toThrow();
    await Promise.resolve();
    expect(healthy).toHaveBeenCalledTimes(1);
  });
});

describe('system events', () => {
  it('travel on the same bus as all others', () => {
    const followers = [jest.fn(), jest.fn()] as const;
    const release = globalEventEmitter.on(Events.UI_TOAST_SHOW, followers[0]);
    const id = onSystemEvent(Events.UI_TOAST_SHOW, followers[1]);
    emitSystemEvent(Events.UI_TOAST_SHOW, { message: 'a' });
    globalEventEmitter.emit(Events.UI_TOAST_SHOW, { message: 'b' });
    for (const follower of followers) expect(follower.mock.calls).toEqual([[{ message: 'a' }], [{ message: 'b' }]]);
    release();
    offSystemEvent(id);
  });

  it('are left by the id that the follower chose, and registering it again replaces the first', () => {
    const [first, second] = [jest.fn(), jest.fn()];
    onSystemEvent(Events.UI_TOAST_SHOW, first, { id: 'ui_toast_show' });
    expect(onSystemEvent(Events.UI_TOAST_SHOW, second, { id: 'ui_toast_show' })).toBe('ui_toast_show');
    emitSystemEvent(Events.UI_TOAST_SHOW);
    offSystemEvent('ui_toast_show');
    offSystemEvent('ui_toast_show');
    emitSystemEvent(Events.UI_TOAST_SHOW);
    expect(first).not.toHaveBeenCalled();
    expect(second).toHaveBeenCalledTimes(1);
  });
});

it('names every event by its key, since stored events are found by that name', () => {
  const exceptions = Object.entries(Events).filter(([key, name]) => name !== key.toLowerCase().replaceAll('_', '.'));
  expect(exceptions).toEqual([['WIDGET_CONNECT_WIFI', 'widget.wifi.connect']]);
  expect(new Set(Object.values(Events)).size).toBe(Object.keys(Events).length);
});
