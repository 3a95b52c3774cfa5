/** Objects that records of several kinds hold inside themselves. */
import { BaseModel } from './base/baseModel';
import {
  boolean,
  double,
  embeddedSchema,
  initially,
  json,
  list,
  one,
  optional,
  type RecordOf,
  text,
} from './base/schema';

export const ImageSchema = embeddedSchema('Image', { url: text });
export interface Image extends RecordOf<typeof ImageSchema> {}

/** A point on the map; `coordinates` holds the longitude first. */
export const GeometrySchema = embeddedSchema('Geometry', {
  type: optional(text, 'Point'),
  coordinates: list(double),
});
export interface Geometry extends RecordOf<typeof GeometrySchema> {}

export const TagSchema = embeddedSchema('Tag', {
  system: list(optional(text)),
  user: list(optional(text)),
  category: list(optional(text)),
  keyword: list(optional(text)),
});
export interface Tag extends RecordOf<typeof TagSchema> {}

export const NumberFormatSchema = embeddedSchema('NumberFormat', {
  decimalSeparator: optional(text),
  groupingSeparator: optional(text),
});
export interface NumberFormat extends RecordOf<typeof NumberFormatSchema> {}

const localeFields = {
  /** In order of preference. */
  languages: list(text),
  currency: optional(text),
  country: optional(text),
  timeZone: optional(text),
  numberFormat: optional(one(NumberFormatSchema)),
  useMetric: optional(boolean),
  calendar: optional(text),
};
export const LocaleSchema = embeddedSchema('Locale', localeFields);
export interface Locale extends RecordOf<typeof LocaleSchema> {}
/** The installation's own locale. */
export const LocaleInfoSchema = embeddedSchema('LocaleInfo', localeFields);
export interface LocaleInfo extends RecordOf<typeof LocaleInfoSchema> {}

const globalizeFields = {
  /** Language to fall back on. */
  default: optional(text),
  /** JSON text: language to field name to translated value. */
  t: optional(text),
};
/** A record's translations. Each translated record type stores them under a schema name of its own. */
export const globalizeSchema = (name: string) => embeddedSchema(name, globalizeFields);
export const GlobalizeSchema = globalizeSchema('Globalize');
export interface Globalize extends RecordOf<typeof GlobalizeSchema> {}

export const AppletResourceSchema = embeddedSchema('AppletResource', {
  uri: initially('', text),
  shared: optional(boolean),
});
export interface AppletResource extends RecordOf<typeof AppletResourceSchema> {}

/** A web page that a brand supplies, as its HTML or by its address. */
export const AppletWebviewSchema = embeddedSchema(
  'AppletWebview',
  {
    html: optional(text, ''),
    uri: optional(text, ''),
    resources: list(AppletResourceSchema),
  },
  { param: json('{}') },
);
export interface AppletWebview extends RecordOf<typeof AppletWebviewSchema> {}

export class AppletWebviewModel extends BaseModel {
  static override readonly schema = AppletWebviewSchema;
}
