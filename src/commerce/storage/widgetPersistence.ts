/** Keeps the bags of a card in its record, which is synchronised and carries the count for the card's icon. */
import { getText, isObject, objectsIn } from '@/core/util/objects';
import { type WidgetDataRepositoryService, WidgetDataType } from '@/data/repositories/widgetData';
import { DEFAULT_BAG } from '@/shared/bag/bagService';
import { countBag } from '@/shared/bag/countBag';
import type { BagPersistence } from '../bagRecord';
import { findStoredBag, isExpired } from './storedBags';

const key = WidgetDataType.BAG;

export const createWidgetDataPersistence = (
  repository: Pick<WidgetDataRepositoryService, 'findByKeyAndCardId' | 'save' | 'updateMany'>,
): BagPersistence => ({
  async load(cardId) {
    const data = (await repository.findByKeyAndCardId(key, cardId))?.data;
    return isObject(data) ? { current: getText(data, 'current') ?? DEFAULT_BAG, bags: objectsIn(data.bags) } : null;
  },
  async save(cardId, data, personId, { isWorkedOut = false } = {}) {
    const current = findStoredBag(data, data.current) ?? {};
    const unread = isExpired(current) ? null : countBag(current) || null;
    const known = isWorkedOut ? await repository.findByKeyAndCardId(key, cardId) : null;
    if (known) await repository.updateMany([{ id: known.id, changes: { data, badge: { unread } } }]);
    else await repository.save({ key, cardId, data, personId, badge: { unread }, visible: true });
  },
});
