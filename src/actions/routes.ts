/** Where actions lead the person: navigation requests as the router takes them. */
import type { PlainObject } from '@/core/util/objects';

export type NavigationRequest = {
  route: string;
  params: PlainObject;
  /** There at once, whatever lies in between. */
  directNav: true;
};

const toTab = (tab: 'Wallet' | 'Library', screen: string, params: PlainObject): NavigationRequest => ({
  route: 'MainApp',
  params: { screen: tab, params: { screen, params } },
  directNav: true,
});

export const toCard = (cardId: string): NavigationRequest =>
  toTab('Wallet', 'CardDetail', { cardId, morphOnBack: true });

export const toCardList = (): NavigationRequest => toTab('Wallet', 'CardsList', { animation: 'none' });

/** The screen that sells a card, or adds one by hand. */
export type LibraryScreen = 'GiftCardScreen' | 'CardJoinScreen' | 'CardAddScreen';

export const toLibrary = (screen: LibraryScreen, masterId: string): NavigationRequest =>
  toTab('Library', screen, { masterId, source: 'action' });
