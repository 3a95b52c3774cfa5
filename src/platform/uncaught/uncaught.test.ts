import type { RejectionHandler } from './types';

it('passes on to the crash service the rejections whose only follower it was on a phone', () => {
  const notify = jest.fn();
  jest.doMock('../crash', () => ({ crashService: { isStarted: true, notify } }));
  let reject: (id: number, reason: unknown) => void = () => undefined;
  const enablePromiseRejectionTracker = ({ onUnhandled }: { onUnhandled: typeof reject }) => {
    reject = onUnhandled;
  };
  Object.assign(globalThis, { HermesInternal: { enablePromiseRejectionTracker } });
  const { uncaught } = require('./index') as typeof import('./index');

  const former = uncaught.getRejectionHandler();
  const own = jest.fn<void, Parameters<RejectionHandler>>((reason) => former?.(reason));
  uncaught.setRejectionHandler(own);
  reject(1, 'first');
  uncaught.setRejectionHandler(former);
  reject(2, 'second');
  expect(own.mock.calls).toEqual([['first']]);
  expect(notify.mock.calls).toEqual([['first'], ['second']]);
});
