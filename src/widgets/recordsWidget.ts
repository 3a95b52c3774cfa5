/**
 * A widget that stands for some of the card's records: its offers, its messages. It shows itself while
 * there are any, counts them in its label, and marks the new ones.
 *
 * It follows the database and no events: rows that a synchronisation brings are announced by none, and neither is
 * the moment in which one of them begins or ends.
 */
import { Events } from '@/core/events/catalogue';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import type { PlainObject } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { recordTime } from '@/data/database/recordTime';
import type { Database, Results } from '@/platform/database/types';
import { BaseWidget } from './baseWidget';
import { getLocalizedLabel } from './definitions/labels';
import type { WidgetServices } from './services';
import type { WidgetBadge } from './types';

const sameBadge = (one: WidgetBadge | null, other: WidgetBadge | null): boolean =>
  one?.unread === other?.unread && one?.valid === other?.valid && one?.total === other?.total;

/** Counts of nothing are left out: a 0 would be drawn as a mark. */
export const badgeOf = (unread: number, valid?: number, total?: number): WidgetBadge | null =>
  unread || valid || total ? { unread: unread || undefined, valid: valid || undefined, ...(total && { total }) } : null;

/** A widget leads to all of them: its name doesn't change with how many there are now. */
const MANY = 2;

export abstract class RecordsWidget<T, Services extends WidgetServices = WidgetServices> extends BaseWidget<Services> {
  /** Takes a number, for the label of a widget that the brand gave none. */
  protected abstract readonly words: TranslationKey;
  /** By which others know the records that the widget tells of. Without it nobody is told. */
  protected readonly recordsName: string | undefined = undefined;
  protected records: Results<T> | null = null;
  private stopFollowing: () => void = () => undefined;

  /** Those that the card shows at the time. */
  protected abstract find(database: Database, now: Date): Results<T>;
  protected abstract count(records: Results<T>, now: number): WidgetBadge | null;

  /** For labels of the brand's own, beside the number itself. */
  protected describe(_records: Results<T>): PlainObject {
    return {};
  }

  /** Whether there is anything to open. */
  protected hasContent(records: Results<T>): boolean {
    return records.length > 0;
  }

  override async initialize(): Promise<void> {
    await super.initialize();
    this.look();
    this.stopFollowing = recordTime(DatabaseManager.getInstance()).follow(this.look);
  }

  override async onLongPress(): Promise<void> {
    if (this.recordsName) this.tell(Events.WIDGET_LONG_PRESSED);
  }

  override async destroy(): Promise<void> {
    this.stopFollowing();
    this.records?.removeListener(this.recount);
    this.records = null;
    await super.destroy();
  }

  private readonly look = (): void => {
    const database = DatabaseManager.getInstance();
    this.records?.removeListener(this.recount);
    this.records = this.find(database, recordTime(database).now());
    this.records.addListener(this.recount);
    this.recount();
  };

  protected readonly recount = (): void => {
    const { records, definition } = this;
    if (!records) return;
    const count = records.length;
    const before = this.label;
    const own = definition.label || definition.name ? getLocalizedLabel(definition, this.context.language) : undefined;
    this.updateLabel(own ?? translate(this.words, { count: MANY }), { count, ...this.describe(records) });

    const badge = this.count(records, Date.now());
    const isNews = !sameBadge(badge, this.badge) || before !== this.label;
    this.badge = badge;
    if (isNews) this.announce();
    this.setVisible(definition.visible && this.hasContent(records));
    if (this.isActive && this.recordsName) this.tell(Events.WIDGET_DATA_UPDATED);
  };

  private tell(event: string): void {
    const { id, kind, key, cardId, records, recordsName } = this;
    if (!records || !recordsName) return;
    const facts = { count: records.length, ...this.describe(records), [recordsName]: [...records] };
    this.emit<string>(event, { id, kind, key, cardId, ...facts });
  }
}
