/** Reads where a notification leads: [{card: {id}}, {offer: {id}}], or a screen's name and its parameters. */
import { readAsker } from '@/actions/asker';
import { toCardList } from '@/actions/routes';
import { isObject } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { type Card, isCardUnannounced } from '@/data/records/cards/card';
import type { Offer } from '@/data/records/offers/offer';
import { isOfferUnannounced } from '@/data/records/offers/offerQuery';
import type { Reward } from '@/data/records/rewards/reward';
import { unannouncedStamps } from '@/data/records/rewards/rewardInstance';
import { findMessageId, type NotificationNav, readSubject } from '@/notifications/pushPayload';
import type { NavigationRequest } from '../navigationRequest';
import { extractCardDetailParams } from './cardTarget';

/** Whether a pop-up tells of it first, as it does of all that the phone hasn't got yet. */
function isNews(kind: string, id: string): boolean {
  if (!DatabaseManager.checkIsInitialized()) return true;
  const find = <T>(type: string) => DatabaseManager.getInstance().objectForPrimaryKey<T>(type, id);
  if (kind === 'reward') {
    const reward = find<Reward>('Reward');
    return !reward || unannouncedStamps(reward).length > 0;
  }
  if (kind === 'card') {
    const card = find<Card>('Card');
    return !card || isCardUnannounced(card);
  }
  const offer = find<Offer>('Offer');
  return !offer || isOfferUnannounced(offer, Date.now());
}

export function findNotificationTarget(nav: NotificationNav): NavigationRequest | null {
  const steps: readonly unknown[] = Array.isArray(nav.route) ? nav.route : [];
  const [first, second] = steps;
  const flowType = 'push';
  if (typeof first === 'string') {
    return { route: first, params: isObject(second) ? second : {}, flowType, asker: readAsker({ asker: nav.asker }) };
  }

  const { kind, id, cardId } = readSubject(nav);
  const target = extractCardDetailParams({ nav: steps, morphOnBack: true });
  if (!target) {
    const messageId = findMessageId(nav);
    return messageId ? { route: 'MessageScreen', params: { messageId }, flowType } : null;
  }
  if (kind === 'card' && cardId && !target.widgetKey && isNews(kind, cardId)) {
    return { ...toCardList(), flowType };
  }
  const isTold = (kind === 'offer' || kind === 'reward') && id && isNews(kind, id);
  const { cardId: on, masterId } = target;
  const params = isTold ? { cardId: on, masterId, morphOnBack: true } : target;
  return { route: 'CardDetail', params, flowType };
}
