/** What is known of the person's tastes: affinities kept on the device, and insights that the server returns. */
import {
  boolean,
  date,
  double,
  indexed,
  initially,
  integer,
  json,
  newId,
  oneOf,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from './base/schema';

export const PersonContextType = {
  CATEGORY: 'category',
  MERCHANT: 'merchant',
  BRAND: 'brand',
  GENERAL: 'general',
} as const;
export type PersonContextType = (typeof PersonContextType)[keyof typeof PersonContextType];

export const PersonInsightType = {
  BEHAVIORAL: 'behavioral',
  RECOMMENDATION: 'recommendation',
  PERSONALIZATION: 'personalization',
  PREDICTIVE: 'predictive',
} as const;
export type PersonInsightType = (typeof PersonInsightType)[keyof typeof PersonInsightType];

export const PersonContextSchema = recordSchema(
  'PersonContext',
  {
    id: newId,
    personId: indexed(text),
    contextType: indexed(oneOf(PersonContextType)),
    /** 1 to 10. */
    priority: indexed(optional(integer, 1)),
    lastUpdated: indexed(date),
    isActive: indexed(optional(boolean, true)),
    expiresAt: optional(date),
    createdAt: date,
    modifiedAt: optional(date),
    _model: initially('personcontext', text),
  },
  /** The affinities of that type. */
  { contextData: json() },
);
export interface PersonContext extends RecordOf<typeof PersonContextSchema> {}

export const PersonInsightSchema = recordSchema('PersonInsight', {
  id: newId,
  personId: indexed(text),
  insightType: oneOf(PersonInsightType),
  /** JSON text, stored under its own name. */
  insightData: text,
  /** 0 to 1. */
  confidence: optional(double, 1),
  source: optional(text),
  generatedAt: date,
  expiresAt: optional(date),
  createdAt: date,
  modifiedAt: optional(date),
  _model: initially('personinsight', text),
});
export interface PersonInsight extends RecordOf<typeof PersonInsightSchema> {}
