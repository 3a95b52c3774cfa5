/**
 * Reminders that an action sets for a card. They lie in the card's widget data, which goes to the
 * server, so they survive a restart and a new phone.
 */
import { logger } from '@/core/log/logger';
import { getField, objectsIn, type PlainObject } from '@/core/util/objects';
import type { WidgetData } from '@/data/records/cards/widgetData';
import { WIDGET_REMINDER_KEY } from '@/data/repositories/widgetData';

/** The id of the reminder's notification. */
export const widgetReminderId = (cardId: string, key: string): string => `widget-reminder::${cardId}::${key}`;

interface WidgetReminder extends PlainObject {
  key: string;
  /** Milliseconds since the epoch. */
  fireDate: number;
}

export interface WidgetDataStore {
  findByKeyAndCardId(key: string, cardId: string): Promise<WidgetData | null>;
  save(data: PlainObject): Promise<unknown>;
}

type Change = (reminders: readonly PlainObject[]) => readonly PlainObject[] | null;

const log = logger('InteractActionCommand');

/** Phones hold few notifications for later, and other cards have something to say, too. */
const MOST_OF_CARD = 10;

/** One change after the other, whichever command makes it: each must find what the one before it left. */
const lastChanges = new WeakMap<WidgetDataStore, Promise<unknown>>();

export class WidgetReminders {
  constructor(private readonly storeOf: () => WidgetDataStore) {}

  /**
   * Takes the place of one with the same key. Those whose time has passed leave at the same time. False where the card
   * has too many.
   */
  add(cardId: string, personId: string, reminder: WidgetReminder): Promise<boolean> {
    const isLeft = ({ key, fireDate }: PlainObject): boolean => key !== reminder.key && Number(fireDate) > Date.now();
    const added = (reminders: readonly PlainObject[]) => {
      const left = reminders.filter(isLeft);
      return left.length < MOST_OF_CARD ? [...left, reminder] : null;
    };
    return this.change(cardId, added, personId);
  }

  /** False when there was none. */
  remove(cardId: string, key: string): Promise<boolean> {
    return this.change(cardId, (reminders) => {
      const left = reminders.filter((reminder) => reminder.key !== key);
      return left.length < reminders.length ? left : null;
    });
  }

  private change(cardId: string, change: Change, personId?: string): Promise<boolean> {
    const store = this.storeOf();
    const turn = Promise.resolve(lastChanges.get(store)).then(() => this.write(store, cardId, change, personId));
    lastChanges.set(store, turn);
    return turn;
  }

  private async write(store: WidgetDataStore, cardId: string, change: Change, personId?: string): Promise<boolean> {
    try {
      const record = await store.findByKeyAndCardId(WIDGET_REMINDER_KEY, cardId);
      const data = getField(record, 'data', 'object') ?? {};
      const reminders = change(objectsIn(data.reminders));
      if (!reminders) return false;
      const owner = personId || record?.personId;
      await store.save({ key: WIDGET_REMINDER_KEY, cardId, personId: owner, data: { ...data, reminders } });
      return true;
    } catch (cause) {
      log.warn('The reminders of a card could not be changed', { cardId }, cause);
      return false;
    }
  }
}
