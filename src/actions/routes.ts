/** Where actions lead the person: navigation requests as the router takes them. */
import type { PlainObject } from '@/core/util/objects';

type DirectNavigation = {
  route: string;
  params: PlainObject;
  /** There at once, whatever lies in between. */
  directNav: true;
};

const toTab = (tab: 'Wallet' | 'Library', screen: string, params: PlainObject): DirectNavigation => ({
  route: 'MainApp',
  params: { screen: tab, params: { screen, params } },
  directNav: true,
});

/** With what is known of a card whose record may not be there yet. */
export const toCard = (cardId: string, hints?: object): DirectNavigation =>
  toTab('Wallet', 'CardDetail', { cardId, morphOnBack: true, ...hints });

/** A widget of a card, which opens by itself; without a key the card alone. */
export const toWidget = (target: { cardId?: string; masterId?: string; widgetKey?: string }): DirectNavigation =>
  toTab('Wallet', 'CardDetail', target);

export const toCardList = (): DirectNavigation => toTab('Wallet', 'CardsList', { animation: 'none' });

/** The screen that sells a card, or adds one by hand. */
export type LibraryScreen = 'GiftCardScreen' | 'CardJoinScreen' | 'CardAddScreen';

export const toLibrary = (screen: LibraryScreen, masterId: string): DirectNavigation =>
  toTab('Library', screen, { masterId, source: 'action' });
