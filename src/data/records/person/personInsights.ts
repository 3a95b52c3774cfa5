/** What is known of the person's tastes: affinities kept on the device, and insights that the server returns. */
import { BaseModel, type ValidationIssue, type ValidationResult, validationResult } from '../base/baseModel';
import type { Row } from '../base/rows';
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
} from '../base/schema';

export const PersonContextType = {
  CATEGORY: 'category',
  MERCHANT: 'merchant',
  BRAND: 'brand',
  GENERAL: 'general',
} as const;
export type PersonContextType = (typeof PersonContextType)[keyof typeof PersonContextType];

const PersonInsightType = {
  BEHAVIORAL: 'behavioral',
  RECOMMENDATION: 'recommendation',
  PERSONALIZATION: 'personalization',
  PREDICTIVE: 'predictive',
} as const;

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

const required = (data: Row, names: readonly string[]): ValidationIssue[] =>
  names
    .filter((field) => data[field] === undefined || data[field] === null || data[field] === '')
    .map((field) => ({ field, message: `${field} is required` }));

const isOutside = (value: unknown, least: number, most: number): boolean =>
  typeof value === 'number' && (value < least || value > most);

/** Its checks want the whole record: change a context by `create`, never by `update`. */
export class PersonContextModel extends BaseModel {
  static override readonly schema = PersonContextSchema;

  static override preProcess(data: Row): Row {
    const row = super.preProcess(data);
    return { ...row, lastUpdated: row.lastUpdated ?? new Date() };
  }

  static override validate(data: Row): ValidationResult {
    const errors = required(data, ['personId', 'contextType', 'contextData']);
    const types: readonly unknown[] = Object.values(PersonContextType);
    if (data.contextType && !types.includes(data.contextType)) {
      errors.push({ field: 'contextType', message: `contextType must be one of: ${types.join(', ')}` });
    }
    if (isOutside(data.priority, 1, 10)) {
      errors.push({ field: 'priority', message: 'priority must be between 1 and 10' });
    }
    return validationResult(errors);
  }
}

/** Its checks want the whole record, too. */
export class PersonInsightModel extends BaseModel {
  static override readonly schema = PersonInsightSchema;

  static override preProcess(data: Row): Row {
    const row = super.preProcess(data);
    return { ...row, generatedAt: row.generatedAt ?? new Date(), confidence: row.confidence ?? 1 };
  }

  static override validate(data: Row): ValidationResult {
    const errors = required(data, ['personId', 'insightType', 'insightData']);
    const types: readonly unknown[] = Object.values(PersonInsightType);
    if (data.insightType !== undefined && data.insightType !== null && !types.includes(data.insightType)) {
      errors.push({ field: 'insightType', message: `insightType must be one of: ${types.join(', ')}` });
    }
    if (isOutside(data.confidence, 0, 1)) {
      errors.push({ field: 'confidence', message: 'confidence must be between 0 and 1' });
    }
    return validationResult(errors);
  }
}
