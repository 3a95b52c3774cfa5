/** Keeps the reminders that the phone holds in line with the person's records. */
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { getField, getValue, type PlainObject } from '@/core/util/objects';
import { forEachWhenIdle } from '@/core/util/slices';
import { debounce, delay, oneAtATime } from '@/core/util/timing';
import { DatabaseManager } from '@/data/database/manager';
import { type Card, CardQuery } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { WidgetData } from '@/data/records/cards/widgetData';
import { type Message, MessageQuery } from '@/data/records/message';
import type { Offer } from '@/data/records/offers/offer';
import { appState } from '@/platform/appState';
import { permissions } from '@/platform/permissions';
import { withinReach } from '@/widgets/onCards';
import { findChanges } from './reminders/changes';
import { chooseReminders, planCandidates, type ReminderRecords } from './reminders/plan';
import { type Candidate, FOUR_PM, type Preference, TEN_AM, toNotification } from './reminders/reminder';

type Services = Pick<
  PartyServices,
  'bagService' | 'eventEmitter' | 'messageRepository' | 'notificationManager' | 'settingsService'
>;

/** The start of the app has other things to do. */
const FIRST_AFTER_MS = 10_000;
/** Whoever turns through new offers changes one with each page. Leaving the app doesn't wait for it. */
const AFTER_CHANGES_MS = 15_000;
const REMINDED_OF = ['Card', 'CardMaster', 'Offer', 'Message', 'WidgetData', 'UserSettings'];

const log = logger('Reminders');

/** Null and −1 days both say that somebody wants no reminder. */
function readPreference(stored: unknown, otherwise: Preference): Preference {
  const days = getValue(stored, 'days');
  return {
    days: days === null ? -1 : (getField(stored, 'days', 'number') ?? otherwise.days),
    timeOfDay: getField(stored, 'timeOfDay', 'number') ?? otherwise.timeOfDay,
  };
}

export class ReminderService {
  constructor(private readonly services: Services) {}

  begin(): () => void {
    const ended = new AbortController();
    const database = DatabaseManager.getInstance();
    let isDue = true;
    const reconcile = oneAtATime(async () => {
      isDue = false;
      try {
        await this.reconcile(ended.signal);
      } catch (cause) {
        // What could not be read stays as it is scheduled.
        log.warn('Reminders could not be planned', {}, cause);
      }
    });
    const soon = debounce(() => void reconcile(), AFTER_CHANGES_MS);
    const change = (): void => {
      isDue = true;
      soon();
    };
    const follow = (types: ReadonlySet<string>): void => {
      if (REMINDED_OF.some((type) => types.has(type))) change();
    };
    const { eventEmitter: bus } = this.services;
    const stops = [
      // Timers don't run while the app is away.
      appState.watch((phase) => {
        if (phase === 'background' && isDue) void reconcile();
      }),
      bus.on(Events.I18N_LANGUAGE_CHANGED, change),
      bus.on(Events.PERMISSION_STATUS_CHANGED, ({ feature }) => void (feature === 'notifications' && change())),
      () => database.removeChangeListener(follow),
      soon.cancel,
    ];
    void delay(FIRST_AFTER_MS, ended.signal).then(() => {
      if (ended.signal.aborted) return;
      database.addChangeListener(follow);
      void reconcile();
    });
    return () => {
      ended.abort();
      for (const stop of stops) stop();
    };
  }

  private async reconcile(ended: AbortSignal): Promise<void> {
    const { notificationManager: phone, settingsService } = this.services;
    const wishes = settingsService.getUser('reminders');
    const preferences = {
      card: readPreference(getValue(wishes, 'card'), { days: 14, timeOfDay: TEN_AM }),
      offer: readPreference(getValue(wishes, 'offer'), { days: 14, timeOfDay: FOUR_PM }),
    };
    const [scheduled, { status }] = await Promise.all([
      phone.getScheduledNotifications(),
      permissions.checkNotifications(),
    ]);
    const records = await this.readRecords();
    const candidates: Candidate[] = [];
    const plans = planCandidates(records, preferences);
    if (!(await forEachWhenIdle(plans, (candidate) => candidates.push(candidate), ended))) return;
    const now = new Date();
    const { cancel, schedule } = findChanges(scheduled, chooseReminders(candidates, now), now);
    await Promise.all(cancel.map((id) => phone.cancelTriggerNotification(id)));
    if (status !== 'granted' && status !== 'limited') return;
    for (const reminder of schedule) {
      if (ended.aborted) return;
      // One that the phone refuses keeps none of the others away.
      await phone
        .scheduleNotification(toNotification(reminder), reminder.fireAt)
        .catch((cause: unknown) => log.warn('A reminder was refused', { id: reminder.id }, cause));
    }
  }

  private async readRecords(): Promise<ReminderRecords> {
    const { bagService, messageRepository } = this.services;
    const database = DatabaseManager.getInstance();
    const cardIds = database
      .objects<Card>('Card')
      .filtered(CardQuery.effective)
      .filtered(CardQuery.active, new Date())
      .map(({ id }) => id);
    const widgetData = database
      .objects<WidgetData>('WidgetData')
      .filtered('deletedAt == null && cardId IN $0', cardIds);
    const bags = new Map<string, PlainObject>();
    for (const cardId of widgetData.filtered('key == "bag"').map((data) => data.cardId)) {
      const bag = await bagService.getCurrentBag(cardId);
      if (bag) bags.set(cardId, bag.toJSON());
    }
    const ofCards = (await messageRepository.findUnreads()).filter(({ cardId }) => cardIds.includes(cardId ?? ''));
    const ofNoCard = database
      .objects<Message>('Message')
      .filtered(MessageQuery.unseen, new Date())
      .filtered('cardId == null');
    const cards = [...database.objects<Card>('Card').filtered('id IN $0', cardIds)];
    const masterIds = cards.map(({ masterId }) => masterId);
    return {
      cards,
      masters: [...database.objects<CardMaster>('CardMaster').filtered('id IN $0', masterIds)],
      offers: withinReach(database, 'Offer', database.objects<Offer>('Offer').filtered('cardId IN $0', cardIds)),
      messages: [...ofCards, ...ofNoCard],
      bags,
      widgetData: [...widgetData.filtered('key == "localreminder"')],
    };
  }
}

declare module '@/core/services' {
  interface PartyServices {
    reminderService: ReminderService;
  }
}
