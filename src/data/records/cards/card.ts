/** The cards in the person's wallet. */

import { isValidBarcodeType } from '@/core/barcodes/barcodeTypes';
import { isValidBarcode } from '@/core/barcodes/values';
import { isOver } from '@/core/time/period';
import { isGiven, isObject } from '@/core/util/objects';
import { matches } from '@/platform/database/matches';
import { BaseInstance } from '../base/baseInstance';
import { BaseModel, type ValidationIssue, type ValidationResult, validationResult } from '../base/baseModel';
import { keepMarks } from '../base/localMarks';
import type { Row } from '../base/rows';
import {
  boolean,
  date,
  embeddedSchema,
  indexed,
  initially,
  integer,
  type JsonObject,
  json,
  list,
  newId,
  one,
  oneOf,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from '../base/schema';
import { CustomImageSchema, type Sharer, SharingModel, SharingSchema } from '../person/sharing';
import { TagSchema } from '../shared';
import { StoredValueSchema } from './brand';
import { isCustomCard, isOrvikID, ORVIK_ID, StepType, type WelcomeOffer } from './cardMaster';
import { CardImageSchema } from './cardMasterParts';
import { CardWidgetSchema } from './widget';

export const CardState = {
  PENDING: 'pending',
  ACTIVE: 'active',
  EXPIRED: 'expired',
  CANCELLED: 'cancelled',
  TRANSFERRING: 'transferring',
  TRANSFERRED: 'transferred',
  TERMINATED: 'terminated',
  REVOKED: 'revoked',
  EXPENDED: 'expended',
} as const;
export type CardState = (typeof CardState)[keyof typeof CardState];

/** When each event of the card's life happened. */
export const CardWhenSchema = embeddedSchema('CardWhen', {
  issued: optional(date),
  notified: optional(date),
  declined: optional(date),
  accepted: optional(date),
  paid: optional(date),
  registered: optional(date),
  activated: optional(date),
  transferred: optional(date),
  revoked: optional(date),
  cancelled: optional(date),
  terminated: optional(date),
  updated: optional(date),
  received: optional(date),
});
export interface CardWhen extends RecordOf<typeof CardWhenSchema> {}

/** The card's way through registration; `at` is the index of the current step. Servers send null for what is absent. */
export type CardFlow = { steps?: StepType[] | null; at?: number | null };
type CardPricing = { productId?: string | null; price?: number | null; currency?: string | null };
type CardOptions = JsonObject & { hideBalance?: boolean; hideZeroBalance?: boolean };

export const CardSchema = recordSchema(
  'Card',
  {
    id: newId,
    /** As printed or typed. */
    number: optional(text),
    barcode: optional(text),
    barcodeType: optional(text),
    displayName: optional(text),
    startTime: optional(date),
    endTime: optional(date),
    /** Which of the card master's images the card face shows. */
    imageIndex: optional(integer),
    storedValue: optional(one(StoredValueSchema)),
    preIssued: initially(false, boolean),
    /** The card face shows the person's own picture, `image`. */
    useCustomImage: optional(boolean, false),
    widgets: list(CardWidgetSchema),
    state: indexed(initially(CardState.ACTIVE, oneOf(CardState))),
    shareModes: list(text),
    tags: optional(one(TagSchema)),
    when: optional(one(CardWhenSchema)),
    /** Shown when neither the person nor the card master gives a picture. */
    cardImage: optional(one(CardImageSchema)),
    activeTime: optional(date),
    purgeTime: optional(date),
    visible: optional(boolean, true),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: indexed(optional(date)),
    hiddenAt: optional(date),
    lastSyncedAt: optional(date),
    personId: indexed(text),
    masterId: indexed(text),
    principalCardId: optional(text, ''),
    image: optional(one(CustomImageSchema)),
    sharings: list(SharingSchema),
    minAppVersion: optional(text, ''),
    /** On this phone. */
    _lastUsed: indexed(optional(date)),
    _initials: optional(text),
    _delta: list(text),
    _upload: optional(boolean, false),
    _model: initially('card', text),
  },
  {
    forms: json<JsonObject[]>(),
    /** What was entered in the card's forms, by field name. */
    formData: json(),
    custom: json(),
    flow: json<CardFlow>(),
    pricing: json<CardPricing>(),
    options: json<CardOptions>(),
    sharer: json<Sharer>(),
    welcomeOffer: json<WelcomeOffer>(),
  },
);
export interface Card extends RecordOf<typeof CardSchema> {}

export const isBeingGiven = ({ state }: Pick<Card, 'state'>): boolean =>
  state === CardState.TRANSFERRING || state === CardState.TRANSFERRED;

/** The step at which the card stands; a flow that hasn't begun stands before its first one. */
export const stepAt = ({ steps, at }: CardFlow): StepType | undefined => steps?.[Math.max(0, at ?? 0)];

export const isCardExpired = ({ endTime }: Partial<Pick<Card, 'endTime'>>): boolean => isOver(endTime);

export const holdsMoney = ({ storedValue }: Partial<Pick<Card, 'storedValue'>>): boolean =>
  (storedValue?.balance ?? 0) > 0;

/** One line a check: the field, whether its value is wrong, and what to say then. */
const CHECKS: ReadonlyArray<
  [field: string, isWrong: (value: unknown) => boolean, message: (value: unknown) => string]
> = [
  [
    'personId',
    (id) => !id || id === 'default-person',
    () => 'Person ID is required - card must belong to a real person',
  ],
  [
    'masterId',
    (id) => !id || id === 'default-master',
    () => 'Master ID is required - card must have a real card master',
  ],
  [
    'barcodeType',
    (type) => isGiven(type) && !isValidBarcodeType(String(type)),
    (type) => `Invalid barcode type: ${type}`,
  ],
  ['barcode', (barcode) => isGiven(barcode) && !isValidBarcode(String(barcode)), () => 'Invalid barcode format'],
  [
    'state',
    (state) => isGiven(state) && !(Object.values(CardState) as unknown[]).includes(state),
    (state) => `Invalid state '${state}'. Must be one of: ${Object.values(CardState).join(', ')}`,
  ],
];

const WRITTEN: readonly string[] = [
  ...['displayName', 'number', 'barcode', 'barcodeType', 'formData'],
  ...['image', 'useCustomImage', 'imageIndex'],
];

export class CardModel extends BaseModel {
  static override readonly schema = CardSchema;
  static override isWritten(field: string): boolean {
    return WRITTEN.includes(field);
  }
  /** The card's form is filled in on two phones, say, a question on each. */
  static override readonly fieldsOfMembers = ['formData'];

  /** The wallet's order is this phone's own, and nobody is told twice of a card. */
  static override overKnown(row: Row, known: Card): Row {
    const merged = super.overKnown(row, known);
    return {
      ...(keepMarks(merged, known, ['_lastUsed']) as Row),
      when: keepMarks(merged.when, known.when, ['notified']),
    };
  }

  static override preProcess(data: Row): Row {
    const row = super.preProcess(data);
    if (Array.isArray(row.sharings)) row.sharings = SharingModel.normalizeSharings(row.sharings);
    if (row.state === null) row.state = CardState.ACTIVE;
    if (row._model === null) row._model = 'Card';
    if (row.when === null) row.when = {};
    // As it is: the codes of many types carry capitals and small letters.
    if (isGiven(row.barcode)) row.barcode = String(row.barcode);
    for (const name of ['preIssued', 'useCustomImage']) {
      if (name in row) row[name] = Boolean(row[name]);
    }
    return row;
  }

  /** Looks only at the fields that are given, so that it can judge a change, too. */
  static override validate(data: Row): ValidationResult {
    const errors = CHECKS.filter(([field, isWrong]) => data[field] !== undefined && isWrong(data[field])).map(
      ([field, , message]): ValidationIssue => ({ field, message: message(data[field]), severity: 'error' }),
    );
    const balance = isObject(data.storedValue) ? data.storedValue.balance : undefined;
    const warnings: ValidationIssue[] = [];
    if (typeof balance === 'number' && balance < 0) {
      warnings.push({
        field: 'storedValue.balance',
        message: 'Negative balance detected',
        suggestion: 'Verify balance calculation or consider setting to 0',
      });
    }
    return validationResult(errors, warnings);
  }
}

const NOT_ENDED = `state != "${CardState.CANCELLED}" && state != "${CardState.TERMINATED}" && state != "${CardState.REVOKED}"`;

/** A card that was hidden can come back. */
const held = 'deletedAt == null && hiddenAt == null';
/** What was taken back says so by its state or by the time of it, whichever reached the phone first. */
const inForce =
  `(endTime == null || endTime >= $0) && ${NOT_ENDED} && ` +
  'when.cancelled == null && when.terminated == null && when.revoked == null && when.transferred == null';
const active = `${held} && ${inForce}`;
const usable = `${active} && state == "${CardState.ACTIVE}"`;
const taken = '(when.accepted != null || when.paid != null || when.registered != null)';

/** Named conditions on cards. Those on a time take it as their first argument. */
export const CardQuery = {
  /** The person has it. */
  held,
  orvikID: `masterId == "${ORVIK_ID}"`,
  notOrvikID: `masterId != "${ORVIK_ID}"`,
  notDeleted: 'deletedAt == null',
  notHidden: 'hiddenAt == null',
  notExpired: '(endTime == null || endTime >= $0)',
  issued: 'when.issued != null',
  notIssued: 'when.issued == null',
  registered: 'when.registered != null',
  notRegistered: 'when.registered == null',
  notNotified: 'when.notified == null',
  paid: 'when.paid != null',
  wentActive: '(activeTime == null || activeTime <= $0)',
  notTransferring: `state != "${CardState.TRANSFERRING}"`,
  notTransferred: `state != "${CardState.TRANSFERRED}"`,
  notCancelled: `state != "${CardState.CANCELLED}"`,
  notTerminated: `state != "${CardState.TERMINATED}"`,
  notRevoked: `state != "${CardState.REVOKED}"`,
  /**
   * The cards that the wallet shows, expired ones included. A card that a brand issued stays
   * out until the person was told of it, answered it, registered it or paid for it.
   */
  effective:
    `${held} && masterId != null && ${NOT_ENDED} && ` +
    '(when.issued == null || when.paid != null || when.registered != null || when.notified != null || ' +
    'when.accepted != null || when.declined != null)',
  /** Neither over nor taken back, wherever the person keeps it. */
  inForce,
  /** The person has it, and it goes on. */
  active,
  /** It is good for something today. */
  usable,
  /** The person's own: they have said yes to it, or bought or registered it. */
  taken,
  /** Sent by a brand or a friend, and the person neither knows of it nor has got it themselves: a pop-up tells of it. */
  unannounced:
    `${usable} && visible != false && masterId != "${ORVIK_ID}" && ` +
    `when.issued != null && when.notified == null && NOT ${taken}`,
} as const;

// The same for a card in hand.
export const isCardHeld = (card: Pick<Card, 'deletedAt' | 'hiddenAt'>): boolean => matches(card, CardQuery.held);
export const isCardInForce = (card: Card, now = Date.now()): boolean => matches(card, CardQuery.inForce, now);
export const isCardUnannounced = (card: Card, now = Date.now()): boolean => matches(card, CardQuery.unannounced, now);
export const isCardActive = (card: Card, now = Date.now()): boolean => matches(card, CardQuery.active, now);
export const isCardUsable = (card: Card, now = Date.now()): boolean => matches(card, CardQuery.usable, now);
/** The wallet shows it. */
export const isCardEffective = (card: Card): boolean => matches(card, CardQuery.effective);
export const isCardTaken = (card: Partial<Pick<Card, 'when'>>): boolean => matches(card, CardQuery.taken);

type Sent = Partial<Pick<Card, 'flow' | 'sharer' | 'when'>>;

/** Somebody has sent it, and the person has yet to say yes: until then it takes no money, and gives none. */
export const isCardOffered = (card: Sent): boolean =>
  (Boolean(card.sharer) || (card.flow?.at ?? 0) < 0) && !isCardTaken(card);

/** What the card asks of the person now. Whoever pays for a card that was sent takes it by that. */
export function stepOf(card: Sent): StepType {
  const step = stepAt(card.flow ?? {}) ?? StepType.DONE;
  return step !== StepType.PAYMENT && isCardOffered(card) ? StepType.REGISTER : step;
}

export class CardInstance extends BaseInstance<Card> {
  static override readonly model = CardModel;

  get isOrvikID(): boolean {
    return isOrvikID(this.instance.masterId);
  }
  get isCustomCard(): boolean {
    return isCustomCard(this.instance.masterId);
  }
  get isActiveDigital(): boolean {
    return isCardHeld(this.instance);
  }
  get needsAttention(): boolean {
    return !this.isActiveDigital;
  }
  get isStoredValue(): boolean {
    return holdsMoney(this.instance);
  }
  get atStep(): StepType {
    return stepOf(this.instance);
  }
  /** Null after the last step. */
  get nextStep(): StepType | null {
    const { flow } = this.instance;
    return flow ? (flow.steps?.[Math.max(0, flow.at ?? 0) + 1] ?? null) : StepType.DONE;
  }
  get atDone(): boolean {
    return this.atStep === StepType.DONE;
  }
  get atShareStep(): boolean {
    return this.atStep === StepType.SHARE || this.atStep === StepType.SHAREORUSE;
  }
}
