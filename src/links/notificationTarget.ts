/** Reads where a notification leads: [{card: {id}}, {offer: {id}}], or a screen's name and its parameters. */
import { toCardList } from '@/actions/routes';
import { getText, isObject, type PlainObject } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import type { Reward } from '@/data/records/rewards/reward';
import { unannouncedStamps } from '@/data/records/rewards/rewardInstance';
import { findMessageId, type NotificationNav } from '@/notifications/pushPayload';
import { extractCardDetailParams } from './cardTarget';
import { findHeldCard, RECORDS_OF } from './heldCards';
import type { NavigationRequest } from './navigationRequest';

interface Told {
  readonly when?: { readonly notified?: Date | null } | null;
}

/** Of a card, an offer or a reward that is new, a pop-up tells first. */
function isKnownToPerson(kind: string, id: string): boolean {
  if (!DatabaseManager.checkIsInitialized()) return false;
  const database = DatabaseManager.getInstance();
  if (kind === 'reward') {
    const reward = database.objectForPrimaryKey<Reward>(RECORDS_OF.reward, id);
    return reward !== null && unannouncedStamps(reward).length === 0;
  }
  const type = kind === 'card' ? 'Card' : RECORDS_OF.offer;
  return Boolean(database.objectForPrimaryKey<Told>(type, id)?.when?.notified);
}

function readEngagement({ engage }: NotificationNav) {
  const kind = getText(engage, 'object')?.toLowerCase() ?? '';
  const entityId = getText(engage, 'param.id') ?? getText(engage, 'param.ids.0');
  return { kind, entityId, cardId: getText(engage, 'param.cardId') ?? entityId };
}

/** Screens of something on a card, by its kind. */
const ENTITY_SCREENS = new Map([
  ['OfferDetail', 'offer'],
  ['TicketDetail', 'ticket'],
  ['RewardDetail', 'reward'],
  ['MessageScreen', 'message'],
]);

/** Such a screen opens over its card, which is the way back. */
function toScreen(route: string, params: PlainObject): NavigationRequest {
  const kind = ENTITY_SCREENS.get(route);
  const target = extractCardDetailParams({ entityId: params.id, ...params, widgetKey: kind, widgetKind: kind });
  const cardId = kind && target?.entityId && findHeldCard(target);
  return cardId ? { route: 'CardDetail', params: { ...target, cardId, morphOnBack: true } } : { route, params };
}

export function findNotificationTarget(nav: NotificationNav): NavigationRequest | null {
  const steps: readonly unknown[] = Array.isArray(nav.route) ? nav.route : [];
  const [first, second] = steps;
  const flowType = 'push';
  if (typeof first === 'string') return { ...toScreen(first, isObject(second) ? second : {}), flowType };

  const { kind, entityId, cardId } = readEngagement(nav);
  const target = extractCardDetailParams({ nav: steps, morphOnBack: true });
  if (!target?.cardId) {
    const messageId = findMessageId(nav);
    return messageId ? { route: 'MessageScreen', params: { messageId }, flowType } : null;
  }
  if (kind === 'card' && cardId && !target.widgetKey && !isKnownToPerson(kind, cardId)) {
    return { ...toCardList(), flowType };
  }
  const isNews = (kind === 'offer' || kind === 'reward') && entityId && !isKnownToPerson(kind, entityId);
  const params = isNews ? { cardId: target.cardId, morphOnBack: true } : target;
  return { route: 'CardDetail', params, flowType };
}
