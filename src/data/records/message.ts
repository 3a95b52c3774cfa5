/** Pages that brands send to the person: messages, receipts and items of the Discover feed. */
import { matches } from '@/platform/database/matches';
import { BaseInstance } from './base/baseInstance';
import { BaseModel } from './base/baseModel';
import { keepMarks } from './base/localMarks';
import { type Row, withChangedMembers, withoutLocalChanges } from './base/rows';
import {
  boolean,
  date,
  embeddedSchema,
  indexed,
  initially,
  type JsonObject,
  json,
  list,
  newId,
  one,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from './base/schema';
import { partsOfStates } from './cards/bagParts';
import { globalizeSchema, TagSchema } from './shared';

/** A message counts as read once `viewed` is set. */
export const MessageWhenSchema = embeddedSchema('MessageWhen', {
  sent: optional(date),
  issued: optional(date),
  received: optional(date),
  delivered: optional(date),
  notified: optional(date),
  seen: optional(date),
  viewed: optional(date),
  /** When the server last changed the files of the page. */
  rsrcUpdated: optional(date),
});
export interface MessageWhen extends RecordOf<typeof MessageWhenSchema> {}

export const MessageSenderSchema = embeddedSchema('MessageSender', {
  id: newId,
  name: optional(text),
  logo: optional(text),
});
export interface MessageSender extends RecordOf<typeof MessageSenderSchema> {}

const pageSchema = (name: string) =>
  embeddedSchema(
    name,
    { html: optional(text, ''), uri: optional(text, '') },
    { resources: json<unknown[]>('[]'), param: json('{}') },
  );
/** The page shown in lists. */
export const MessageCoverWebviewSchema = pageSchema('MessageCoverWebview');
export interface MessageCoverWebview extends RecordOf<typeof MessageCoverWebviewSchema> {}
/** The page shown when the message is opened. */
export const MessageBodyWebviewSchema = pageSchema('MessageBodyWebview');
export interface MessageBodyWebview extends RecordOf<typeof MessageBodyWebviewSchema> {}

export const MessageGlobalizeSchema = globalizeSchema('MessageGlobalize');

/** A brand's message to the person, a purchase receipt, an item of the discover feed. */
export const MessageKind = { MESSAGE: 'message', RECEIPT: 'receipt', DISCOVER: 'discover' } as const;
export type MessageKind = (typeof MessageKind)[keyof typeof MessageKind];

/** What people do with a message, and how urgent it is, in the words of its brand. */
const INTERACTIONS: readonly unknown[] = ['view', 'click', 'dismiss', 'share', 'save', 'expand', 'minimize'];
const PRIORITIES: readonly unknown[] = ['low', 'normal', 'high', 'urgent'];

export const isValidMessageKind = (value: unknown): value is MessageKind =>
  Object.values(MessageKind).some((kind) => kind === value);
export const isValidMessageInteractionType = (value: unknown): boolean => INTERACTIONS.includes(value);
export const isValidMessagePriority = (value: unknown): boolean => PRIORITIES.includes(value);

export const MessageSchema = recordSchema(
  'Message',
  {
    id: newId,
    subject: initially('', text),
    /** Address of the preview image. */
    preview: optional(text, ''),
    /** A MessageKind. */
    kind: indexed(optional(text, MessageKind.MESSAGE)),
    sender: one(MessageSenderSchema),
    cover: one(MessageCoverWebviewSchema),
    body: one(MessageBodyWebviewSchema),
    globalize: one(MessageGlobalizeSchema),
    when: one(MessageWhenSchema),
    tags: optional(one(TagSchema)),
    activeTime: optional(date),
    purgeTime: optional(date),
    visible: optional(boolean, true),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: indexed(optional(date)),
    templateId: text,
    personId: indexed(optional(text)),
    cardId: indexed(optional(text)),
    merchantId: indexed(optional(text)),
    minAppVersion: optional(text, ''),
    /** At most one of the two marks is set. */
    _liked: optional(boolean),
    _disliked: indexed(optional(boolean)),
    _model: initially('message', text),
    /** What was changed here and the server has yet to hear of, by the names of the fields. */
    _unsent: list(text),
  },
  {
    personalize: json<JsonObject & { relevanceScore?: number }>(),
    /** What the message's own page saves. */
    localStates: json(),
    options: json(),
  },
);
export interface Message extends RecordOf<typeof MessageSchema> {}

export class MessageCoverWebviewModel extends BaseModel {
  static override readonly schema = MessageCoverWebviewSchema;
}

export class MessageBodyWebviewModel extends BaseModel {
  static override readonly schema = MessageBodyWebviewSchema;
}

export class MessageModel extends BaseModel {
  static override readonly schema = MessageSchema;

  /** The page can be filled in on several phones. */
  static override readonly fieldsOfMembers = ['localStates'];

  /** What the server has to hear once the page keeps other things. */
  static unsentStates({ _unsent }: Message, before: unknown, after: unknown): string[] {
    return withChangedMembers(_unsent, 'localStates', partsOfStates(before), partsOfStates(after));
  }

  /** What the person has read stays read, and what the server has yet to hear of is newer than its row. */
  static override overKnown(row: Row, known: Message): Row {
    const newer = known._unsent.filter((name) => name !== 'when');
    const answer = withoutLocalChanges(super.overKnown(row, known), newer);
    return { ...answer, when: keepMarks(row.when, known.when, ['received', 'seen', 'viewed']) };
  }
}

const shown =
  'deletedAt == null && visible != false && (activeTime == null || activeTime <= $0) && ' +
  '(purgeTime == null || purgeTime > $0)';
/** The feed is nobody's mail. */
const open = `${shown} && kind != "${MessageKind.DISCOVER}" && _disliked != true`;

/** What people find of what brands have written to them. $0 is the time. */
export const MessageQuery = {
  /** In the list of its card. */
  shown,
  /** A letter to the person. */
  open,
  /** Never opened. */
  unseen: `${open} && when.viewed == null`,
} as const;

/** $0 are the kinds. Old messages name none. */
export const ofMessageKinds = (kinds: readonly string[]): string =>
  kinds.includes(MessageKind.MESSAGE) ? '(kind == null || kind IN $0)' : 'kind IN $0';

// The same for a message in hand.
type Time = Date | number;
export const isMessageShown = (message: Message, now: Time): boolean => matches(message, MessageQuery.shown, now);
export const isMessageUnreadForBadge = (message: Message, now: Time): boolean =>
  matches(message, MessageQuery.unseen, now);

export class MessageInstance extends BaseInstance<Message> {
  static override readonly model = MessageModel;

  get brand(): string {
    return this.instance.sender?.name ?? '';
  }
  get senderName(): string {
    return this.brand;
  }
  get senderLogo(): string {
    return this.instance.sender?.logo ?? '';
  }
  get image(): string {
    return this.instance.preview ?? '';
  }
  get hasBody(): boolean {
    return Boolean(this.instance.body?.html);
  }
  get isActive(): boolean {
    return isMessageShown(this.instance, Date.now());
  }
  get isRead(): boolean {
    return Boolean(this.instance.when?.viewed);
  }
  get isUnread(): boolean {
    return isMessageUnreadForBadge(this.instance, Date.now());
  }
  get stats(): { unread: number } {
    return { unread: this.isUnread ? 1 : 0 };
  }
}
