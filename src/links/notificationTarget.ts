/** Reads where a notification leads: [{card: {id}}, {offer: {id}}], or a screen's name and its parameters. */
import { toCardList } from '@/actions/routes';
import { getText, getValue, isObject, objectsIn } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import type { Reward } from '@/data/records/rewards/reward';
import { extractCardDetailParams } from './cardTarget';
import { RECORDS_OF } from './heldCards';
import type { NavigationRequest } from './navigationRequest';

/** As the server writes it. */
export interface NotificationTarget {
  readonly route?: unknown;
  /** What the notification is about, which may be news to the person: {object, param: {id, ids, cardId}}. */
  readonly engage?: unknown;
}

interface Told {
  readonly when?: { readonly notified?: Date | null } | null;
}

/** Of a card, an offer or a reward that is new, a pop-up tells first. */
function isKnownToPerson(kind: string, id: string): boolean {
  if (!DatabaseManager.checkIsInitialized()) return false;
  const database = DatabaseManager.getInstance();
  if (kind === 'reward') {
    const reward = database.objectForPrimaryKey<Reward>(RECORDS_OF.reward, id);
    return reward?.transactions.every(({ notifiedAt }) => notifiedAt) ?? false;
  }
  const type = kind === 'card' ? 'Card' : RECORDS_OF.offer;
  return Boolean(database.objectForPrimaryKey<Told>(type, id)?.when?.notified);
}

function readEngagement({ engage }: NotificationTarget) {
  const kind = getText(engage, 'object')?.toLowerCase() ?? '';
  const entityId = getText(engage, 'param.id') ?? getText(engage, 'param.ids.0');
  return { kind, entityId, cardId: getText(engage, 'param.cardId') ?? entityId };
}

export function findNotificationTarget(nav: NotificationTarget): NavigationRequest | null {
  const steps: readonly unknown[] = Array.isArray(nav.route) ? nav.route : [];
  const [first, second] = steps;
  const flowType = 'push';
  if (typeof first === 'string') return { route: first, params: isObject(second) ? second : {}, flowType };

  const { kind, entityId, cardId } = readEngagement(nav);
  const target = extractCardDetailParams({ nav: steps, morphOnBack: true });
  if (!target?.cardId) {
    const named = objectsIn(steps).flatMap((step) => Object.entries(step))[0];
    const messageId =
      named?.[0] === 'messageId' ? getText({ id: named[1] }, 'id') : getText(getValue(named, '1'), 'id');
    const isMessage = named && ['message', 'receipt', 'messageId'].includes(named[0]);
    return isMessage && messageId ? { route: 'MessageScreen', params: { messageId }, flowType } : null;
  }
  if (kind === 'card' && cardId && !target.widgetKey && !isKnownToPerson(kind, cardId)) {
    return { ...toCardList(), flowType };
  }
  const isNews = (kind === 'offer' || kind === 'reward') && entityId && !isKnownToPerson(kind, entityId);
  const params = isNews ? { cardId: target.cardId, morphOnBack: true } : target;
  return { route: 'CardDetail', params, flowType };
}
