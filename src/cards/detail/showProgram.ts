import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { releaseMorphSuppression } from '@/shared/ui/morph/chrome';

/** Where a card's program is joined, renewed or upgraded. */
export function showProgram(masterId: string): void {
  releaseMorphSuppression();
  const screen = { screen: 'CardJoinScreen', params: { masterId, source: 'action' } };
  const request = { route: 'MainApp', params: { screen: 'Library', params: screen }, directNav: true };
  globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, request, 'CardDetail');
}
