/** Finds messages by whom and what they are about, newest first unless somebody says otherwise. */
import { type Message, MessageQuery, ofMessageKinds } from '@/data/records/message';
import { ModelRepository } from '@/data/repositoryBase/modelRepository';
import type { Results, Stored } from '@/platform/database/types';
import { withinReach } from '@/widgets/onCards';
import { MESSAGE_CONSTANTS, MessageError } from './messageError';

const { DEFAULTS, ERRORS } = MESSAGE_CONSTANTS;

type Subject = 'person' | 'card' | 'merchant' | 'template' | 'message';

interface MessageOptions {
  personId?: string;
  cardId?: string;
  merchantId?: string;
  templateId?: string;
  kind?: string;
  visible?: boolean;
  /** Only those that begin from then on, or have no beginning. */
  startDate?: Date;
  /** Only those whose time is up by then, or never. */
  endDate?: Date;
  isActive?: boolean;
  isRead?: boolean;
  hasBody?: boolean;
  sortBy?: string;
  sortOrder?: string;
  limit?: number;
  offset?: number;
}

/** Of a card, and of each kind of its messages. */
export interface MessageStats {
  unread: number;
  [kind: string]: number | { unread: number };
}

const LOOKED_AT = 'when.viewed != null || when.seen != null';
const ACTIVE = '(activeTime == null || activeTime <= $0) && (purgeTime == null || purgeTime > $0)';
const WITH_BODY = 'body.html != null && body.html != ""';
/** $0 is what the option asks for; the yes-or-no ones get the time. */
const OPTIONS: Readonly<Partial<Record<keyof MessageOptions, string>>> = {
  personId: 'personId == $0',
  cardId: 'cardId == $0',
  merchantId: 'merchantId == $0',
  templateId: 'templateId == $0',
  kind: 'kind == $0',
  visible: 'visible == $0',
  startDate: 'activeTime == null || activeTime >= $0',
  endDate: 'purgeTime == null || purgeTime <= $0',
};
const YES_OR_NO = { isActive: ACTIVE, isRead: LOOKED_AT, hasBody: WITH_BODY } as const;

const SORTED_BY: Readonly<Record<string, (message: Message) => string | number>> = {
  subject: ({ subject }) => subject,
  activeTime: ({ activeTime }) => Number(activeTime),
  purgeTime: ({ purgeTime }) => Number(purgeTime),
  createdAt: ({ createdAt }) => Number(createdAt),
  modifiedAt: ({ modifiedAt, createdAt }) => Number(modifiedAt ?? createdAt),
};
const compare = (one: string | number, other: string | number): number =>
  typeof one === 'string' ? one.localeCompare(String(other)) : one - Number(other);

export function requireId(subject: Subject, id: unknown): void {
  if (typeof id === 'string' && id.trim()) return;
  throw new MessageError(`Invalid ${subject} ID provided`, ERRORS.INVALID_DATA);
}

export abstract class MessageFinders extends ModelRepository<Message> {
  /** All that the person ever got. */
  findByPersonId(personId: string): Promise<Stored<Message>[]> {
    return this.findOf('person', personId, 'personId == $0');
  }

  /** What the card lists; with `all` also what is over, hidden or deleted. */
  findByCardId(cardId: string, kinds: readonly string[] = [], { all = false } = {}): Promise<Stored<Message>[]> {
    return this.safeExecute(() => [...this.ofCard(cardId, kinds, all)], 'findByCardId');
  }

  countByCardId(cardId: string, kinds: readonly string[] = []): Promise<number> {
    return this.safeExecute(() => this.ofCard(cardId, kinds).length, 'countByCardId');
  }

  findByMerchantId(merchantId: string): Promise<Stored<Message>[]> {
    return this.findOf('merchant', merchantId, 'merchantId == $0 && deletedAt == null');
  }

  findByTemplateId(templateId: string): Promise<Stored<Message>[]> {
    return this.findOf('template', templateId, 'templateId == $0 && deletedAt == null');
  }

  findActive(): Promise<Stored<Message>[]> {
    return this.safeExecute(() => [...this.shown()], 'findActive');
  }

  /** Of all that the person ever got, also what is over or deleted: for a look back. What is new says `findUnreads`. */
  findUnread(personId: string): Promise<Stored<Message>[]> {
    return this.findOf('person', personId, 'personId == $0 && when.viewed == null');
  }

  /** Looked at, if only at the cover. */
  findRead(personId: string): Promise<Stored<Message>[]> {
    return this.findOf('person', personId, `personId == $0 && deletedAt == null && (${LOOKED_AT})`);
  }

  findKinds(cardId?: string): Promise<string[]> {
    return this.safeExecute(() => {
      const messages = cardId ? this.shown().filtered('cardId == $0', cardId) : this.shown();
      return [...new Set(messages.flatMap(({ kind }) => kind || []))];
    }, 'findKinds');
  }

  /** Deleted ones are among them. */
  override findWithOptions(options: MessageOptions = {}): Promise<Stored<Message>[]> {
    const { sortBy = DEFAULTS.SORT_BY, sortOrder = DEFAULTS.SORT_ORDER } = options;
    const { offset = DEFAULTS.OFFSET, limit = DEFAULTS.LIMIT } = options;
    return this.safeExecute(() => {
      let found = this.records(true);
      for (const [name, query] of Object.entries(OPTIONS)) {
        const value = options[name as keyof MessageOptions];
        if (value !== undefined && value !== '') found = found.filtered(query, value);
      }
      for (const [name, query] of Object.entries(YES_OR_NO)) {
        const isWanted = options[name as keyof typeof YES_OR_NO];
        if (isWanted !== undefined) found = found.filtered(isWanted ? query : `NOT (${query})`, new Date());
      }
      const keyOf = Object.hasOwn(SORTED_BY, sortBy) ? SORTED_BY[sortBy] : undefined;
      const direction = sortOrder === 'desc' ? -1 : 1;
      const sorted = keyOf ? [...found].sort((one, other) => direction * compare(keyOf(one), keyOf(other))) : found;
      return sorted.slice(offset, offset + limit);
    }, 'findWithOptions');
  }

  /** What badges and reminders count: the unread messages that the person finds on a card of theirs. */
  findUnreads(cardId?: string): Promise<Stored<Message>[]> {
    return this.safeExecute(() => {
      const unread = this.newest().filtered(MessageQuery.unseen, new Date());
      const ofCards = cardId ? unread.filtered('cardId == $0', cardId) : unread.filtered('cardId != null');
      return withinReach(this.realm, 'Message', ofCards);
    }, 'findUnreads');
  }

  /** Of one card, or of each that has something unread. */
  getStats(): Promise<Readonly<Record<string, MessageStats>>>;
  getStats(cardId: string): Promise<MessageStats>;
  async getStats(cardId?: string): Promise<Readonly<Record<string, MessageStats>> | MessageStats> {
    const stats: Record<string, MessageStats> = {};
    for (const message of await this.findUnreads(cardId)) {
      const ofCard = stats[message.cardId ?? ''] ?? { unread: 0 };
      stats[message.cardId ?? ''] = ofCard;
      ofCard.unread += 1;
      const { kind } = message;
      const ofKind = kind ? ofCard[kind] : undefined;
      if (kind) ofCard[kind] = { unread: (typeof ofKind === 'object' ? ofKind.unread : 0) + 1 };
    }
    return cardId === undefined ? stats : (stats[cardId] ?? { unread: 0 });
  }

  private newest(includeSoftDeleted = false): Results<Message> {
    return this.records(includeSoftDeleted).sorted('createdAt', true);
  }

  private shown(): Results<Message> {
    return this.newest().filtered(MessageQuery.shown, new Date());
  }

  private ofCard(cardId: string, kinds: readonly string[], all = false): Results<Message> {
    requireId('card', cardId);
    const messages = (all ? this.newest(true) : this.shown()).filtered('cardId == $0', cardId);
    return kinds.length > 0 ? messages.filtered(ofMessageKinds(kinds), kinds) : messages;
  }

  private findOf(subject: Subject, id: string, query: string): Promise<Stored<Message>[]> {
    return this.safeExecute(() => {
      requireId(subject, id);
      return [...this.newest(true).filtered(query, id)];
    }, 'findOf');
  }
}
