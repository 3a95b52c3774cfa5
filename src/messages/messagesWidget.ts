/** Leads to what the brand has written to the holder of the card, or only to the receipts. */

import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { countUnreadMessages } from '@/data/records/badgeCounts';
import { type Message, MessageQuery, ofMessageKinds } from '@/data/records/message';
import { clock } from '@/platform/clock';
import type { Database, Results } from '@/platform/database/types';
import { getWindowSize } from '@/platform/windowSize';
import { shownKinds } from '@/widgets/kinds';
import { badgeOf, RecordsWidget } from '@/widgets/recordsWidget';
import type { WidgetBadge } from '@/widgets/types';
import { coverWidthIn } from './coverWidth';
import { messageHTMLCache } from './pageCache';

/** As many covers as a phone shows at once, and one more. */
const AHEAD = 3;

export class MessagesWidget extends RecordsWidget<Message> {
  protected readonly words: TranslationKey = 'widgets.message';

  private get kinds(): string[] {
    return shownKinds(this.definition);
  }

  protected find(database: Database, now: Date): Results<Message> {
    const { kinds } = this;
    return database
      .objects<Message>('Message')
      .filtered(MessageQuery.shown, now)
      .filtered('cardId == $0', this.cardId)
      .filtered(ofMessageKinds(kinds), kinds)
      .sorted('createdAt', true);
  }

  protected count(messages: Results<Message>, now: number): WidgetBadge | null {
    return badgeOf(countUnreadMessages(messages, now));
  }

  /** Whoever opens the card may go on to its messages: then the first covers are there. */
  override async activate(): Promise<void> {
    await super.activate();
    clock.whenIdle(() => {
      const width = coverWidthIn(getWindowSize().width);
      for (const message of this.records?.slice(0, AHEAD) ?? []) void messageHTMLCache.prefetchCover(message, width);
    });
  }

  protected open(messageId?: string): void {
    const { cardId, key: widgetKey, label: title, kinds } = this;
    const { testMode } = this.definition.param;
    if (messageId) this.navigate({ route: 'MessageScreen', title, params: { messageId, cardId, widgetKey, testMode } });
    else this.navigate({ route: 'MessageList', title, params: { cardId, widgetKey, kinds, testMode } });
  }
}

export class ReceiptsWidget extends MessagesWidget {
  protected override readonly words = 'widgets.receipt';
}
