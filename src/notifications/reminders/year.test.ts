/**
 * A year with a phone: records come, change and go at random, the plan is made anew each time, and whatever the phone
 * shows in between has to be true at that very moment.
 */
import { globalI18nManager } from '@/core/i18n/manager';
import { findChanges } from './changes';
import { chooseReminders, planCandidates, type ReminderRecords } from './plan';
import { FOUR_PM, type Reminder, TEN_AM } from './reminder';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const START = new Date(2026, 0, 1, 9).getTime();
const seed = Number(process.env.SEED) || Math.floor(Math.random() * 2 ** 31);

type Fate = 'open' | 'used' | 'given' | 'hidden' | 'deleted';

/** What is true of a thing, said apart from the fields that the plan reads. */
interface Thing {
  readonly id: string;
  readonly cardId: string;
  readonly isTicket: boolean;
  readonly starts: number;
  readonly ends: number;
  fate: Fate;
}

const FIELDS: Record<Fate, object> = {
  open: {},
  used: { when: { redeemed: new Date(START) }, redemption: { remain: 0, limit: 1 } },
  given: { state: 'transferred' },
  hidden: { visible: false },
  deleted: { deletedAt: new Date(START) },
};

class Year {
  private now = START;
  private state: number;
  private readonly things: Thing[] = [];
  private readonly cards = new Set(Array.from({ length: 12 }, (_, at) => `c${at}`));
  private readonly unread = new Map<string, number>();
  private readonly phone = new Map<string, Reminder>();
  /** By id and day: nothing is told twice. */
  private readonly told = new Set<string>();

  constructor(given: number) {
    this.state = given;
  }

  private random(count: number): number {
    this.state = (Math.imul(this.state, 1_103_515_245) + 12_345) >>> 0;
    return Math.floor((this.state / 2 ** 32) * count);
  }

  private happen(): void {
    const starts = this.now + this.random(60 * 24) * HOUR;
    const cardId = `c${this.random(12)}`;
    if (this.random(2)) {
      const ends = starts + (1 + this.random(40 * 24)) * HOUR;
      this.things.push({
        id: `o${this.things.length}`,
        cardId,
        isTicket: this.random(3) === 0,
        starts,
        ends,
        fate: 'open',
      });
    }
    const thing = this.things[this.random(this.things.length)];
    if (thing && this.random(2))
      thing.fate = (['used', 'given', 'hidden', 'deleted'] as const)[this.random(4)] ?? 'used';
    if (this.random(40) === 0) this.cards.delete(cardId);
    if (this.random(3) === 0) this.unread.set(`m${this.now}`, this.now);
    else if (this.random(2)) this.unread.delete([...this.unread.keys()].at(-1) ?? '');
  }

  private records(): ReminderRecords {
    const offers = this.things
      .filter(({ cardId }) => this.cards.has(cardId))
      .map(({ id, cardId, isTicket, starts, ends, fate }) => ({
        id,
        cardId,
        masterId: 'm',
        kind: isTicket ? ('ticket' as const) : ('voucher' as const),
        state: 'active',
        brand: 'Brand',
        name: '',
        title: id,
        visible: true,
        deletedAt: null,
        purgeTime: null,
        startTime: new Date(starts),
        endTime: new Date(ends),
        ...FIELDS[fate],
      }));
    const messages = [...this.unread].map(([id, at]) => ({
      id,
      cardId: null,
      kind: 'message' as const,
      subject: id,
      createdAt: new Date(at),
      purgeTime: null,
    }));
    return { cards: [], masters: [], offers, messages, bags: new Map(), widgetData: [] };
  }

  private reconcile(): void {
    const preferences = { card: { days: 14, timeOfDay: TEN_AM }, offer: { days: 7, timeOfDay: FOUR_PM } };
    const now = new Date(this.now);
    const { cancel, schedule } = findChanges(
      [...this.phone.values()].map((held) => ({ ...held, timestamp: held.fireAt.getTime() })),
      chooseReminders([...planCandidates(this.records(), preferences)], now),
      now,
    );
    for (const id of cancel) this.phone.delete(id);
    for (const reminder of schedule) this.phone.set(reminder.id, reminder);
    expect(this.phone.size).toBeLessThanOrEqual(50);
  }

  /** Is it true what the notification says, now that it is shown? */
  private judge({ id, body, fireAt }: Reminder): void {
    const at = fireAt.getTime();
    const [kind = '', cardId, ...rest] = id.split('::');
    const day = rest.at(-1);
    const isOn = (time: number): boolean => new Date(time).toDateString() === day;
    const held = this.things.filter((thing) => thing.cardId === cardId && thing.fate === 'open' && thing.ends > at);
    const truths: Record<string, () => boolean> = {
      'offer-expiry': () =>
        Number.parseInt(body, 10) === held.filter(({ isTicket, ends }) => !isTicket && isOn(ends)).length,
      'offer-start': () =>
        Number.parseInt(body, 10) === held.filter(({ isTicket, starts }) => !isTicket && isOn(starts)).length,
      'ticket-start': () =>
        held.some((thing) => thing.isTicket && thing.starts === at + HOUR && body.startsWith(thing.id)),
      'message-unread': () => this.unread.has(body),
    };
    const isDay = kind === 'ticket-start' || [10, 16].includes(new Date(at).getHours());
    const isOfCard = kind === 'message-unread' || this.cards.has(cardId ?? '');
    const isNew = !this.told.has(id);
    this.told.add(id);
    const found = { id, body, isTrue: truths[kind]?.() ?? false, isDay, isOfCard, isNew };
    expect(found).toEqual({ id, body, isTrue: true, isDay: true, isOfCard: true, isNew: true });
  }

  /** Answers how many notifications the person has seen. */
  live(): number {
    while (this.now < START + 365 * DAY) {
      this.happen();
      this.reconcile();
      this.now += (1 + this.random(36)) * HOUR;
      const due = [...this.phone.values()].filter(({ fireAt }) => Number(fireAt) <= this.now);
      for (const notification of due) {
        this.phone.delete(notification.id);
        this.judge(notification);
      }
    }
    return this.told.size;
  }
}

beforeAll(() => globalI18nManager.init());

it(`tells people nothing but the truth, once, and by day (SEED=${seed})`, () => {
  for (let round = 0; round < 6; round++) expect(new Year(seed + round).live()).toBeGreaterThan(20);
});
