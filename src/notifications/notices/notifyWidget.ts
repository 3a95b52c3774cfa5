/** Counts what the server tells the person about any of their cards, and leads to it. */
import { findNotices } from '@/actions/stored/notices';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import type { Action } from '@/data/records/action';
import type { Database, Results } from '@/platform/database/types';
import { badgeOf, RecordsWidget } from '@/widgets/recordsWidget';
import type { WidgetBadge } from '@/widgets/types';

export class NotifyWidget extends RecordsWidget<Action> {
  protected readonly words: TranslationKey = 'widgets.notifications';

  protected find(database: Database, now: Date): Results<Action> {
    return findNotices(database, this.context.personId, now);
  }

  protected count(notices: Results<Action>): WidgetBadge | null {
    return badgeOf(notices.length);
  }

  /** The list says it when there are none. */
  protected override hasContent(): boolean {
    return true;
  }

  protected open(): void {
    const { cardId, key: widgetKey, label: title, context } = this;
    const params = { cardId, widgetKey, personId: context.personId };
    this.navigate({ route: 'Notifications', screen: 'NotificationList', title, params });
  }
}
