/** How a brand presents itself: its colours, and how it shows money. */
import { double, embeddedSchema, integer, one, optional, type RecordOf, text } from '../base/schema';

/** Colours of one colour scheme. */
export const ThemeStylePropertiesSchema = embeddedSchema('ThemeStyleProperties', {
  primary: optional(text),
  text: optional(text),
  accent: optional(text),
  secondary: optional(text),
  background: optional(text),
});
export interface ThemeStyleProperties extends RecordOf<typeof ThemeStylePropertiesSchema> {}

export const BrandStyleConfigSchema = embeddedSchema('BrandStyleConfig', {
  font: optional(text),
  light: optional(one(ThemeStylePropertiesSchema)),
  dark: optional(one(ThemeStylePropertiesSchema)),
});
export interface BrandStyleConfig extends RecordOf<typeof BrandStyleConfigSchema> {}

export const CurrencyInfoSchema = embeddedSchema('CurrencyInfo', {
  code: text,
  symbol: optional(text, ''),
  /** Decimal places. */
  precision: integer,
});
export interface CurrencyInfo extends RecordOf<typeof CurrencyInfoSchema> {}

/** How a card shows its balance. `container` and `text` are JSON texts of styles. */
export const StoredValueStyleConfigSchema = embeddedSchema('StoredValueStyleConfig', {
  color: optional(text),
  fontSize: optional(integer),
  format: optional(text),
  symbol: optional(text),
  container: optional(text),
  text: optional(text),
});
export interface StoredValueStyleConfig extends RecordOf<typeof StoredValueStyleConfigSchema> {}

/** A card's balance. */
export const StoredValueSchema = embeddedSchema('StoredValue', {
  balance: optional(double),
  currency: optional(one(CurrencyInfoSchema)),
});
export interface StoredValue extends RecordOf<typeof StoredValueSchema> {}
