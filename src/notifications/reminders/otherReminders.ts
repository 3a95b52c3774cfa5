import { markCommands, readAsker, within } from '@/actions/asker';
import { wordOfBrand } from '@/actions/brandActions';
import { translate } from '@/core/i18n/translate';
import { parseValueToDate } from '@/core/time/dateValues';
import { getField, getText, getValue, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import type { WidgetData } from '@/data/records/cards/widgetData';
import { type Message, MessageKind } from '@/data/records/message';
import { type Brand, brandName } from './cardReminders';
import { reminderIds } from './ids';
import { type Candidate, onDay, resolveNotifImagePath, spread, TEN_AM } from './reminder';

export type RemindedMessage = Pick<Message, 'id' | 'cardId' | 'kind' | 'subject' | 'createdAt' | 'purgeTime'> & {
  readonly sender?: { readonly name?: string | null } | null;
  readonly when?: { readonly viewed?: Date | null; readonly received?: Date | null } | null;
};

const UNREAD_AFTER = 2;
/** How many days after something was put into a bag, or taken out. */
const LEFT_IN_BAG_AFTER = [2, 7, 14];

export function planMessage(message: RemindedMessage): Candidate[] {
  const { id: messageId, cardId, kind, subject, when, createdAt, purgeTime, sender } = message;
  const arrived = when?.received ?? createdAt;
  if (when?.viewed || kind === MessageKind.DISCOVER || kind === MessageKind.RECEIPT || !arrived) return [];
  const id = reminderIds.messageUnread(cardId ?? '', messageId);
  const fireAt = spread(onDay(arrived, UNREAD_AFTER, TEN_AM), id);
  if (purgeTime && purgeTime.getTime() > 0 && purgeTime <= fireAt) return [];
  const route = [...(cardId ? [{ card: { id: cardId } }] : []), { message: { id: messageId } }];
  const body = () => subject || translate('reminders.messageUnread');
  const about = { model: 'Message', ids: [messageId], cardId } as const;
  return [{ id, kind: 'messageUnread', fireAt, title: sender?.name ?? '', body, about, nav: { route } }];
}

/** A bag as it is stored. */
export function planBag(cardId: string, bag: PlainObject, master?: Brand): Candidate[] {
  const count = objectsIn(bag.items).reduce((sum, item) => sum + (getField(item, 'quantity', 'number') ?? 0), 0);
  const changed = parseValueToDate(bag.modifiedAt);
  if (count <= 0 || !changed) return [];
  const ends = [bag.endTime, getValue(bag, 'policy.checkout.endTime')].map(parseValueToDate);
  return LEFT_IN_BAG_AFTER.map((days): Candidate => {
    const id = reminderIds.bagCheckout(cardId, days);
    return {
      id,
      kind: 'bagCheckout',
      fireAt: spread(onDay(changed, days, TEN_AM), id),
      title: brandName(master),
      body: () => translate('reminders.bag.checkout', { count }),
      image: resolveNotifImagePath(master?.images?.[0]?.front),
      about: { model: 'WidgetData', ids: [getText(bag, 'id') ?? ''], cardId },
      nav: { route: [{ card: { id: cardId } }, { bag: {} }] },
    };
  }).filter(({ fireAt }) => ends.every((end) => !end || fireAt < end));
}

/**
 * Those that brands' actions and pages have set for a card, each for its own time. Where they lead may bring commands
 * along, which run as the brand's page would.
 */
export function planWidgetData({ cardId, data }: Pick<WidgetData, 'cardId' | 'data'>, masterId = ''): Candidate[] {
  const asker = wordOfBrand(masterId);
  return objectsIn(getValue(data, 'reminders')).flatMap((reminder) => {
    const { fireDate, nav } = reminder;
    const key = getText(reminder, 'key');
    const fireAt = new Date(typeof fireDate === 'number' ? fireDate : NaN);
    if (!cardId || !key || Number.isNaN(fireAt.getTime())) return [];
    return [
      {
        id: reminderIds.widgetReminder(cardId, key),
        kind: 'widget' as const,
        fireAt,
        title: getText(reminder, 'title') ?? '',
        body: () => getText(reminder, 'body') ?? '',
        image: resolveNotifImagePath(getText(reminder, 'image')),
        about: { model: 'WidgetData' as const, ids: [key], cardId },
        nav: isObject(nav)
          ? { ...nav, route: markCommands(asker, nav.route), asker: within(asker, readAsker({ asker: nav.asker })) }
          : { route: [{ card: { id: cardId } }] },
      },
    ];
  });
}
