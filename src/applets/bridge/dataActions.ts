/** What a page stores for its card, and reads again: its widget's data, or what belongs to a message. */
import { getCountry } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { getText, isObject, type PlainObject } from '@/core/util/objects';
import { serializeForSync } from '@/data/records/base/stringified';
import { PlaceSchema } from '@/data/records/places/place';
import { WIDGET_REMINDER_KEY, WidgetDataType } from '@/data/repositories/widgetData';
import type { PageScope } from './pageScope';

const log = logger('AppBridge');
const PLACE_KEY = 'place';
const MESSAGE_KEY = 'message-body-';
/** What a checkout works with. */
const HELD_KEYS: ReadonlySet<string> = new Set([WidgetDataType.BAG, WidgetDataType.ORDER]);

const keyOf = (params: PlainObject, { widgetKey }: PageScope): string => getText(params, 'key') || widgetKey;

function contextOf({ context }: PageScope, purpose: string) {
  if (!context) throw new Error(`No context available for ${purpose}`);
  return context;
}

function requireFree(key: string, cardId: string, { services }: PageScope): void {
  if (HELD_KEYS.has(key) && services.bagService.isLocked(cardId)) throw new Error('Cannot modify bag during checkout');
}

export async function readData(params: PlainObject, scope: PageScope): Promise<unknown> {
  const { cardId } = contextOf(scope, 'widget data');
  const key = keyOf(params, scope);
  const { placeListService, widgetDataRepository } = scope.services;
  if (key === PLACE_KEY) {
    const places = await placeListService.getPlacesForCard(cardId, getCountry());
    return places.map((place) => serializeForSync(place, PlaceSchema.stringified));
  }
  return (await widgetDataRepository.findByKeyAndCardId(key, cardId))?.data ?? {};
}

/** What the page no longer names is gone, but for the message's own bag, which the app keeps there. */
async function saveMessageStates(messageId: string, states: PlainObject, { context, services }: PageScope) {
  const message = await services.messageRepository.findById(messageId);
  if (message && message.cardId !== context?.cardId)
    throw new Error('Pages write nothing into messages of other cards');
  try {
    await services.messageRepository.saveStates(messageId, ({ bag }) => ({ ...states, ...(isObject(bag) && { bag }) }));
  } catch (cause) {
    log.error('$data.save message localStates failed', { messageId }, cause);
    throw cause;
  }
}

export async function saveData(params: PlainObject, scope: PageScope): Promise<void> {
  const { cardId, personId } = contextOf(scope, 'data save');
  const key = keyOf(params, scope);
  const { _badge, key: _key, ...fields } = params;
  if (key.startsWith(MESSAGE_KEY)) return saveMessageStates(key.slice(MESSAGE_KEY.length), fields, scope);
  // Their titles say whose they are, which `interact.notify` sees to.
  if (key === WIDGET_REMINDER_KEY) throw new Error('Pages set reminders by interact.notify');
  requireFree(key, cardId, scope);
  if (Object.keys(fields).length === 0 && !_badge) {
    log.warn('$data.save({}) is a no-op; call $data.delete() to clear the row', { key });
  }
  try {
    const badge = isObject(_badge) ? { badge: _badge } : {};
    await scope.services.widgetDataRepository.addFields({ key, cardId, personId, data: fields, ...badge });
  } catch (cause) {
    log.error('$data.save widget failed', { key }, cause);
    throw cause;
  }
}

export async function deleteData(params: PlainObject, scope: PageScope): Promise<void> {
  const { cardId } = contextOf(scope, 'data delete');
  const key = keyOf(params, scope);
  if (key.startsWith(MESSAGE_KEY)) {
    throw new Error('data.delete is not supported for message-body keys; Message.localStates has its own lifecycle');
  }
  requireFree(key, cardId, scope);
  try {
    const { widgetDataRepository } = scope.services;
    const record = await widgetDataRepository.findByKeyAndCardId(key, cardId);
    if (record) await widgetDataRepository.delete(record.id);
  } catch (cause) {
    log.error('$data.delete widget failed', { key }, cause);
    throw cause;
  }
}
