import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';

export const navigate = (route: string, params: object = {}): void => {
  globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, { route, params }, 'Account');
};
