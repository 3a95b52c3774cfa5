import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';

const WITHOUT_MOTION = { animation: 'none' } as const;

/** For a card that flies there by itself. */
export function openCard(cardId: string): void {
  const card = { cardId, morphOnBack: true, options: WITHOUT_MOTION };
  const params = { screen: 'Wallet', params: { screen: 'CardDetail', params: card } };
  globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, { route: 'MainApp', directNav: true, params }, 'useEngagement');
}
