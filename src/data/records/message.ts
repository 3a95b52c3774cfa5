/** Pages that brands send to the person: messages, receipts and items of the Discover feed. */
import { BaseInstance } from './base/baseInstance';
import { BaseModel } from './base/baseModel';
import { keepMarks } from './base/localMarks';
import type { Row } from './base/rows';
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

  /** What the person has read stays read, and what the server has yet to hear of is newer than its row. */
  static override overKnown(row: Row, known: Message): Row {
    const newer = known._unsent.filter((name) => name !== 'when').flatMap((name) => [name, `_${name}`]);
    const answer = Object.entries(row).filter(([name]) => !newer.includes(name));
    return { ...Object.fromEntries(answer), when: keepMarks(row.when, known.when, ['received', 'seen', 'viewed']) };
  }
}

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
    const { deletedAt, activeTime, purgeTime } = this.instance;
    const now = Date.now();
    return !deletedAt && !(activeTime && activeTime.getTime() > now) && !(purgeTime && purgeTime.getTime() < now);
  }
  get isRead(): boolean {
    return Boolean(this.instance.when?.viewed);
  }
  get isUnread(): boolean {
    return !this.isRead && this.isActive;
  }
  get stats(): { unread: number } {
    return { unread: this.isUnread ? 1 : 0 };
  }
}
