import { type EventBus, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { NetworkMonitor } from './networkMonitor';

/** Whether the server can be asked now. When it can't, the person is told so. */
export function requireNetwork(bus: Pick<EventBus, 'emit'> = globalEventEmitter): boolean {
  if (NetworkMonitor.isNetworkAvailable()) return true;
  bus.emit(Events.UI_NETWORK_REQUIRED, {}, 'Network');
  return false;
}
