import { renderHook } from '@testing-library/react-native';
import { globalEventEmitter } from './bus';
import { useConditionalEventSubscription, useEventEmitter, useEventPattern, useEventSubscription } from './hooks';

it('follows an event with the first handler until its dependencies change, and not after the component has gone', () => {
  const calls: string[] = [];
  const { rerender, unmount } = renderHook(
    ({ name, dependency }: { name: string; dependency: number }) =>
      useEventSubscription('changed', (data: string) => calls.push(`${name}:${data}`), [dependency]),
    { initialProps: { name: 'first', dependency: 1 } },
  );
  rerender({ name: 'second', dependency: 1 });
  globalEventEmitter.emit('changed', 'a');
  rerender({ name: 'third', dependency: 2 });
  globalEventEmitter.emit('changed', 'b');
  unmount();
  globalEventEmitter.emit('changed', 'c');
  expect(calls).toEqual(['first:a', 'third:b']);
});

it('follows only while enabled', () => {
  const handler = jest.fn();
  const { rerender } = renderHook(
    ({ enabled }: { enabled: boolean }) => useConditionalEventSubscription('changed', handler, enabled),
    { initialProps: { enabled: false } },
  );
  globalEventEmitter.emit('changed', 1);
  rerender({ enabled: true });
  globalEventEmitter.emit('changed', 2);
  rerender({ enabled: false });
  globalEventEmitter.emit('changed', 3);
  expect(handler.mock.calls).toEqual([[2]]);
});

it('tells the handler which event of a family came', () => {
  const handler = jest.fn();
  renderHook(() => useEventPattern('ui.toolbar', ['show', 'hide'], handler));
  globalEventEmitter.emit('ui.toolbar.hide', { animated: false });
  globalEventEmitter.emit('ui.toolbar');
  expect(handler.mock.calls).toEqual([['hide', { animated: false }]]);
});

it('asks for an action under the name of its request', () => {
  const [plain, requested] = [jest.fn(), jest.fn()];
  const { result } = renderHook(() => useEventEmitter());
  globalEventEmitter.on('card.add', plain);
  globalEventEmitter.on('card.add.requested', requested);
  result.current.emitAction('card.add', { masterId: 'm' }, 'test');
  expect(requested).toHaveBeenCalledWith({ masterId: 'm' });
  expect(plain).not.toHaveBeenCalled();
});
