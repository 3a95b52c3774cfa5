import { isDeferredOperationEventData, isNetworkConnectionEventData } from './payloads';

it.each([
  { data: { operationId: 'a', operation: 'push' }, isDeferred: true, isNetwork: false },
  { data: { operationId: 1, operation: 'push', isConnected: 'yes' }, isDeferred: false, isNetwork: false },
  { data: { isConnected: false }, isDeferred: false, isNetwork: true },
  { data: null, isDeferred: false, isNetwork: false },
])('knows what $data tells of', ({ data, isDeferred, isNetwork }) => {
  expect([isDeferredOperationEventData(data), isNetworkConnectionEventData(data)]).toEqual([isDeferred, isNetwork]);
});
