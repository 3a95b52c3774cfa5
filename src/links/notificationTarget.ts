/** Reads where a notification leads: [{card: {id}}, {offer: {id}}], or a screen's name and its parameters. */
import { readAsker } from '@/actions/asker';
import { toCardList } from '@/actions/routes';
import { getText, isObject } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import type { Reward } from '@/data/records/rewards/reward';
import { unannouncedStamps } from '@/data/records/rewards/rewardInstance';
import { findMessageId, type NotificationNav } from '@/notifications/pushPayload';
import type { NavigationRequest } from './navigationRequest';
import { extractCardDetailParams } from './target/cardTarget';

interface Told {
  readonly when?: { readonly notified?: Date | null } | null;
}

/** Of a card, an offer or a reward that is new, a pop-up tells first. */
function isKnownToPerson(kind: string, id: string): boolean {
  if (!DatabaseManager.checkIsInitialized()) return false;
  const database = DatabaseManager.getInstance();
  if (kind === 'reward') {
    const reward = database.objectForPrimaryKey<Reward>('Reward', id);
    return reward !== null && unannouncedStamps(reward).length === 0;
  }
  const type = kind === 'card' ? 'Card' : 'Offer';
  return Boolean(database.objectForPrimaryKey<Told>(type, id)?.when?.notified);
}

function readEngagement({ engage }: NotificationNav) {
  const kind = getText(engage, 'object')?.toLowerCase() ?? '';
  const entityId = getText(engage, 'param.id') ?? getText(engage, 'param.ids.0');
  return { kind, entityId, cardId: getText(engage, 'param.cardId') ?? entityId };
}

export function findNotificationTarget(nav: NotificationNav): NavigationRequest | null {
  const steps: readonly unknown[] = Array.isArray(nav.route) ? nav.route : [];
  const [first, second] = steps;
  const flowType = 'push';
  if (typeof first === 'string') {
    return { route: first, params: isObject(second) ? second : {}, flowType, asker: readAsker({ asker: nav.asker }) };
  }

  const { kind, entityId, cardId } = readEngagement(nav);
  const target = extractCardDetailParams({ nav: steps, morphOnBack: true });
  if (!target) {
    const messageId = findMessageId(nav);
    return messageId ? { route: 'MessageScreen', params: { messageId }, flowType } : null;
  }
  if (kind === 'card' && cardId && !target.widgetKey && !isKnownToPerson(kind, cardId)) {
    return { ...toCardList(), flowType };
  }
  const isNews = (kind === 'offer' || kind === 'reward') && entityId && !isKnownToPerson(kind, entityId);
  const { cardId: on, masterId } = target;
  const params = isNews ? { cardId: on, masterId, morphOnBack: true } : target;
  return { route: 'CardDetail', params, flowType };
}
