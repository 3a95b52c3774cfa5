/** Card masters: the brands' templates of their card programs. Every card names one. */

import { BARCODE_TYPE_MAP, BarcodeType } from '@/core/barcodes/barcodeTypes';
import { getText, isObject } from '@/core/util/objects';
import { BaseModel } from '../base/baseModel';
import type { Row } from '../base/rows';
import {
  boolean,
  date,
  indexed,
  initially,
  integer,
  type JsonObject,
  json,
  list,
  newId,
  one,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from '../base/schema';
import type { ShareMode } from '../person/sharing';
import { type Image, TagSchema } from '../shared';
import {
  CardMasterBrandSchema,
  CardMasterDiscoverSchema,
  CardMasterFeaturesSchema,
  CardMasterGlobalizeSchema,
  CardMasterImageSchema,
  CardMasterOptionsSchema,
  CardMasterPoliciesSchema,
  CardMasterStoredValueSchema,
  HighlightSchema,
} from './cardMasterParts';
import { WidgetModel, WidgetSchema } from './widget';

/** The product's own ID card. */
export const ORVIK_ID = '000000000000000000000000';
/** Cards that the person makes. */
export const CUSTOM_CARD = '000000000000000000000001';
/** Its number serves as a receipt's tax id. */
export const E_INVOICE_CARD = '5aafe0ea91bf0c4bf986e35c';

export const isOrvikID = (masterId: string | null | undefined): boolean => masterId === ORVIK_ID;
export const isCustomCard = (masterId: string | null | undefined): boolean => masterId === CUSTOM_CARD;
export const isEInvoiceCard = (masterId: string | null | undefined): boolean => masterId === E_INVOICE_CARD;

/** The brand issues the cards of this program, and they go through registration. */
export const isManagedCard = (
  cardMaster: { features?: { managed?: boolean | null } | null } | null | undefined,
): boolean => cardMaster?.features?.managed === true;

/** Steps of a card's registration flow. */
export const StepType = {
  EMPTY: 'empty',
  UPDATE: 'update',
  REGISTER: 'register',
  DONE: 'done',
  EXPENDED: 'expended',
  REQUEST: 'request',
  APPROVAL: 'approval',
  PAYMENT: 'payment',
  SHARE: 'share',
  SHAREORUSE: 'shareoruse',
} as const;
export type StepType = (typeof StepType)[keyof typeof StepType];

export const CardMasterState = {
  INCOMPLETE: 'incomplete',
  READY: 'ready',
  ACTIVE: 'active',
  STOPPED: 'stopped',
  ARCHIVED: 'archived',
} as const;
export type CardMasterState = (typeof CardMasterState)[keyof typeof CardMasterState];

export const PolicyQualifierType = { JOIN: 'join', RENEW: 'renew', UPGRADE: 'upgrade' } as const;
export type PolicyQualifierType = (typeof PolicyQualifierType)[keyof typeof PolicyQualifierType];

/** The gift that a brand gives for joining. */
export type WelcomeOffer = JsonObject & {
  name?: string | null;
  description?: string | null;
  images?: Image[] | null;
  globalize?: JsonObject | null;
};

/** How cards of the program may be shared. */
type SharePolicy = JsonObject & {
  mode: ShareMode;
  max?: { generation?: number | null } | null;
  toCardMasterIds?: string[] | null;
};

/** Named flows; a new card without a flow of its own goes through the steps of `signup`. */
type CardMasterFlows = Record<string, { steps?: StepType[] | null } | null | undefined>;

export const CardMasterSchema = recordSchema(
  'CardMaster',
  {
    id: newId,
    name: indexed(optional(text, '')),
    description: optional(text, ''),
    brand: optional(one(CardMasterBrandSchema)),
    features: optional(one(CardMasterFeaturesSchema)),
    policies: optional(one(CardMasterPoliciesSchema)),
    discover: optional(one(CardMasterDiscoverSchema)),
    storedValue: optional(one(CardMasterStoredValueSchema)),
    /** Card faces; a card shows the one at its `imageIndex`. */
    images: list(CardMasterImageSchema),
    barcodeTypes: list(text),
    numberFormats: list(text),
    numberPatterns: list(text),
    /** Patterns that pick the card number out of a scanned code. */
    barcodePatterns: list(text),
    minAppVersion: optional(text, ''),
    tags: one(TagSchema),
    widgets: list(WidgetSchema),
    benefits: list(HighlightSchema),
    userCount: optional(integer),
    isRecommended: optional(boolean, false),
    /** Listing order, highest first. */
    priority: optional(integer, 0),
    merchantId: indexed(optional(text, '')),
    /** A CardMasterState. */
    state: indexed(optional(text, CardMasterState.ACTIVE)),
    visible: optional(boolean, true),
    placeListIds: list(text),
    /** Holding a card of one of these programs rules out joining this one. */
    excludeCardMasterIds: list(text),
    options: one(CardMasterOptionsSchema),
    globalize: optional(one(CardMasterGlobalizeSchema)),
    createdAt: date,
    modifiedAt: indexed(date),
    deletedAt: indexed(optional(date)),
    _model: initially('cardmaster', text),
  },
  {
    details: json(),
    forms: json<JsonObject[]>(),
    /** A template's settings, or only its name. */
    formTemplate: json<JsonObject | string>(),
    payments: json(),
    commerce: json(),
    fulfillments: json(),
    sharePolicies: json<SharePolicy[]>(),
    bagPolicy: json(),
    flows: json<CardMasterFlows>(),
    tenant: json<JsonObject & { code?: string }>(),
    welcomeOffer: json<WelcomeOffer>(),
  },
);
export interface CardMaster extends RecordOf<typeof CardMasterSchema> {}

/** In which the brand is paid. */
export const currencyCodeOf = ({ payments }: Pick<CardMaster, 'payments'>): string | undefined =>
  getText(payments, 'currency.code');

/** The known types among those that the server names. Nothing for what is no list. */
export function normalizeCardMasterBarcodeTypes(types: unknown): BarcodeType[] | undefined {
  if (!Array.isArray(types)) return undefined;
  return types.flatMap((type) => {
    const name = typeof type === 'string' ? type.toUpperCase() : '';
    const known = Object.hasOwn(BARCODE_TYPE_MAP, name) ? BARCODE_TYPE_MAP[name] : undefined;
    return known && known !== BarcodeType.NONE ? [known] : [];
  });
}

const CLEARED_WIDGET: Row = Object.fromEntries(
  [...WidgetModel.stringifyObjects, 'globalize', 'label', 'name'].map((name) => [name, null]),
);

export class CardMasterModel extends BaseModel {
  static override readonly schema = CardMasterSchema;

  static override preProcess(data: Row): Row {
    const row = super.preProcess(data);
    const barcodeTypes = normalizeCardMasterBarcodeTypes(row.barcodeTypes);
    return barcodeTypes ? { ...row, barcodeTypes } : row;
  }

  /** Stored widgets are known by their ids, and would keep what the server leaves out of them. */
  static override fromServer(row: Row): Row {
    const { widgets } = row;
    if (!Array.isArray(widgets)) return row;
    return { ...row, widgets: widgets.map((widget) => (isObject(widget) ? { ...CLEARED_WIDGET, ...widget } : widget)) };
  }
}
