/** Merchants and brands, downloaded from the server. */
import { BaseModel } from '../base/baseModel';
import {
  boolean,
  date,
  double,
  embeddedSchema,
  indexed,
  initially,
  integer,
  json,
  list,
  newId,
  one,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from '../base/schema';
import { BrandStyleConfigSchema } from '../cards/brand';
import { AddressSchema, EmailSchema, ImportantDateSchema, PhoneSchema, UrlSchema } from '../person/contact';
import { globalizeSchema, TagSchema } from '../shared';

/**
 * All three texts are optional, so a merchant that has a brand object may still have no brand text
 * to show; readers need a fallback.
 */
export const MerchantBrandSchema = embeddedSchema('MerchantBrand', {
  key: optional(text),
  long: optional(text),
  short: optional(text),
});
export interface MerchantBrand extends RecordOf<typeof MerchantBrandSchema> {}

/**
 * The address is required here, whereas a place's logo may go without one.
 */
export const MerchantLogoImageSchema = embeddedSchema('MerchantLogoImage', { url: text });
export interface MerchantLogoImage extends RecordOf<typeof MerchantLogoImageSchema> {}

/**
 * Holds the shared `default` and `t` fields under a schema name of its own. `t` is JSON text, so
 * it has to be parsed before a translation can be looked up.
 */
export const MerchantGlobalizeSchema = globalizeSchema('MerchantGlobalize');

/**
 * Not interchangeable with the shared `LocaleSchema`: this one adds `regions`, `temperature` and
 * `taxRate`, and has no `numberFormat` or `calendar`.
 */
export const MerchantLocaleSchema = embeddedSchema('MerchantLocale', {
  languages: list(text),
  currency: optional(text),
  country: optional(text),
  timeZone: optional(text),
  useMetric: optional(boolean),
  regions: list(text),
  temperature: optional(text),
  taxRate: optional(double),
});
export interface MerchantLocale extends RecordOf<typeof MerchantLocaleSchema> {}

/**
 * The first group holds typed fields, the second free-form JSON. `tags`, `style`, `locale`,
 * `globalize` and `brand` are optional objects, so check each before reading into it; a place, by
 * contrast, declares its brand, locale and tags without `optional`. JSON fields typed `unknown`
 * must be narrowed by whoever reads them.
 */
export const MerchantSchema = recordSchema(
  'Merchant',
  {
    id: newId,
    type: optional(text),
    name: optional(text),
    merchantId: optional(text),
    isMain: optional(boolean),
    visible: optional(boolean),
    multibrands: optional(boolean),
    /** How many products there are. */
    products: optional(integer),
    script: optional(text),
    categories: list(text),
    similar: list(text),
    searchFacets: list(text),
    cardMasterIds: list(text),
    tags: optional(one(TagSchema)),
    promptViews: initially(0, integer),
    style: optional(one(BrandStyleConfigSchema)),
    locale: optional(one(MerchantLocaleSchema)),
    globalize: optional(one(MerchantGlobalizeSchema)),
    urls: list(UrlSchema),
    addresses: list(AddressSchema),
    phones: list(PhoneSchema),
    emails: list(EmailSchema),
    dates: list(ImportantDateSchema),
    brand: optional(one(MerchantBrandSchema)),
    logos: list(MerchantLogoImageSchema),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: indexed(optional(date)),
    lastSyncedAt: optional(date),
    _model: initially('merchant', text),
  },
  {
    tenant: json(),
    external: json(),
    notes: json<unknown>(),
    soldAt: json<unknown>(),
    shops: json<unknown>(),
    search: json(),
    searchSources: json<unknown>(),
    crawl: json(),
    page: json(),
    appOptions: json(),
    affiliate: json(),
    dynamic: json(),
    rateLimit: json(),
    exclude: json<unknown>(),
    custom: json(),
  },
);
export interface Merchant extends RecordOf<typeof MerchantSchema> {}

/**
 * Adds nothing to `BaseModel` but the schema. Unlike `PlaceModel` it has no `preProcess` step of
 * its own, so merchant rows get no tidying specific to merchants.
 */
export class MerchantModel extends BaseModel {
  static override readonly schema = MerchantSchema;
}
