import { logger } from '@/core/log/logger';
import { ActionSchema } from '@/data/records/action';
import { type Row, withJsonTexts, withStoredTypes } from '@/data/records/base/rows';
import type { RecordSchema } from '@/data/records/base/schema';
import {
  BrandStyleConfigSchema,
  CurrencyInfoSchema,
  StoredValueSchema,
  StoredValueStyleConfigSchema,
  ThemeStylePropertiesSchema,
} from '@/data/records/cards/brand';
import { CardSchema, CardWhenSchema } from '@/data/records/cards/card';
import { CardMasterSchema } from '@/data/records/cards/cardMaster';
import {
  AppletSchema,
  CardImageSchema,
  CardMasterBrandSchema,
  CardMasterDiscoverSchema,
  CardMasterFeaturesSchema,
  CardMasterGlobalizeSchema,
  CardMasterImageSchema,
  CardMasterLogoSchema,
  CardMasterOptionsSchema,
  CardMasterPoliciesSchema,
  CardMasterPreviewSchema,
  CardMasterRegionSchema,
  CardMasterStoredValueSchema,
  HighlightSchema,
  PolicyQualifiersIssueStampsSchema,
  PolicyQualifiersJoinSchema,
  PolicyQualifiersRenewSchema,
  PolicyQualifiersSchema,
  PolicyQualifiersTotalPriceSchema,
  PolicyQualifiersUpgradeSchema,
  WidgetGlobalizeSchema,
  WidgetIconPropsSchema,
  WidgetIconSchema,
} from '@/data/records/cards/cardMasterParts';
import { CardWidgetSchema, WidgetSchema } from '@/data/records/cards/widget';
import { WidgetDataBadgeSchema, WidgetDataSchema } from '@/data/records/cards/widgetData';
import { AppEventSchema } from '@/data/records/device/appEvent';
import {
  AppInfoSchema,
  DeviceCapabilitySchema,
  DeviceInfoSchema,
  InstallationSchema,
  OSInfoSchema,
} from '@/data/records/device/installation';
import { PermissionSchema } from '@/data/records/device/permission';
import { SeedSourceHashSchema } from '@/data/records/device/seedSourceHash';
import { SettingsSchema } from '@/data/records/device/settings';
import {
  MessageBodyWebviewSchema,
  MessageCoverWebviewSchema,
  MessageGlobalizeSchema,
  MessageSchema,
  MessageSenderSchema,
  MessageWhenSchema,
} from '@/data/records/message';
import { OfferSchema } from '@/data/records/offers/offer';
import {
  OfferCodeSchema,
  OfferDiscountSchema,
  OfferDiscountStyleSchema,
  OfferGlobalizeSchema,
  OfferRedemptionSchema,
  OfferTouchPointSchema,
  OfferWhenSchema,
} from '@/data/records/offers/offerParts';
import { AddressSchema, EmailSchema, ImportantDateSchema, PhoneSchema, UrlSchema } from '@/data/records/person/contact';
import {
  PersonBrandsSchema,
  PersonNameSchema,
  PersonProductSchema,
  PersonProductsSchema,
  PersonSchema,
  ProfileImageSchema,
} from '@/data/records/person/person';
import { PersonContextSchema, PersonInsightSchema } from '@/data/records/person/personInsights';
import {
  CardSharerSchema,
  CustomImageSchema,
  SharingRecipientSchema,
  SharingSchema,
  SharingWhenSchema,
} from '@/data/records/person/sharing';
import {
  UserSettingsCardSchema,
  UserSettingsDiscoverRegionSchema,
  UserSettingsDiscoverSchema,
  UserSettingsLogsSchema,
  UserSettingsRemindersSchema,
  UserSettingsSchema,
} from '@/data/records/person/userSettings';
import {
  MerchantBrandSchema,
  MerchantGlobalizeSchema,
  MerchantLocaleSchema,
  MerchantLogoImageSchema,
  MerchantSchema,
} from '@/data/records/places/merchant';
import {
  PlaceBrandSchema,
  PlaceGlobalizeSchema,
  PlaceLogoSchema,
  PlaceOpeningHoursDateSchema,
  PlaceOpeningHoursPeriodSchema,
  PlaceOpeningHoursSpecificSchema,
  PlaceOpeningHoursTimeSchema,
  PlaceSchema,
} from '@/data/records/places/place';
import { PlaceListSchema } from '@/data/records/places/placeList';
import { RewardSchema } from '@/data/records/rewards/reward';
import {
  RewardGlobalizeSchema,
  RewardLevelDiscountSchema,
  RewardLevelSchema,
  RewardLogoSchema,
  RewardOptionsSchema,
  RewardTransactionSchema,
  RewardWhenSchema,
  StampSchema,
} from '@/data/records/rewards/rewardParts';
import {
  AppletResourceSchema,
  AppletWebviewSchema,
  GeometrySchema,
  GlobalizeSchema,
  ImageSchema,
  LocaleInfoSchema,
  LocaleSchema,
  NumberFormatSchema,
  TagSchema,
} from '@/data/records/shared';

/** Every record and embedded type, in the order in which the database is given them. */
export const allSchemas: readonly RecordSchema[] = [
  SettingsSchema,
  PersonSchema,
  PersonContextSchema,
  PersonInsightSchema,
  CardSchema,
  CardMasterSchema,
  InstallationSchema,
  PermissionSchema,
  OfferSchema,
  RewardSchema,
  MessageSchema,
  PlaceSchema,
  PlaceListSchema,
  ActionSchema,
  WidgetDataSchema,
  MerchantSchema,
  AppEventSchema,
  UserSettingsSchema,
  EmailSchema,
  PhoneSchema,
  GeometrySchema,
  LocaleSchema,
  AddressSchema,
  ImportantDateSchema,
  UrlSchema,
  ImageSchema,
  TagSchema,
  OSInfoSchema,
  AppInfoSchema,
  NumberFormatSchema,
  LocaleInfoSchema,
  DeviceInfoSchema,
  DeviceCapabilitySchema,
  ThemeStylePropertiesSchema,
  BrandStyleConfigSchema,
  CurrencyInfoSchema,
  StoredValueStyleConfigSchema,
  StoredValueSchema,
  PersonNameSchema,
  ProfileImageSchema,
  CardMasterBrandSchema,
  CardMasterFeaturesSchema,
  CardMasterPoliciesSchema,
  PolicyQualifiersSchema,
  PolicyQualifiersJoinSchema,
  PolicyQualifiersRenewSchema,
  PolicyQualifiersUpgradeSchema,
  PolicyQualifiersTotalPriceSchema,
  PolicyQualifiersIssueStampsSchema,
  CardMasterRegionSchema,
  WidgetIconPropsSchema,
  WidgetIconSchema,
  HighlightSchema,
  CardMasterPreviewSchema,
  CardMasterDiscoverSchema,
  CardMasterStoredValueSchema,
  CardSharerSchema,
  CustomImageSchema,
  CardWidgetSchema,
  CardMasterOptionsSchema,
  CardMasterImageSchema,
  CardMasterLogoSchema,
  AppletSchema,
  CardMasterGlobalizeSchema,
  WidgetSchema,
  WidgetGlobalizeSchema,
  PersonBrandsSchema,
  PersonProductsSchema,
  PersonProductSchema,
  UserSettingsRemindersSchema,
  UserSettingsDiscoverRegionSchema,
  UserSettingsDiscoverSchema,
  UserSettingsLogsSchema,
  UserSettingsCardSchema,
  OfferDiscountStyleSchema,
  OfferDiscountSchema,
  OfferGlobalizeSchema,
  OfferCodeSchema,
  OfferWhenSchema,
  OfferTouchPointSchema,
  OfferRedemptionSchema,
  AppletResourceSchema,
  AppletWebviewSchema,
  CardWhenSchema,
  CardImageSchema,
  MessageWhenSchema,
  MessageSenderSchema,
  MessageCoverWebviewSchema,
  MessageBodyWebviewSchema,
  RewardWhenSchema,
  RewardOptionsSchema,
  RewardLogoSchema,
  SharingWhenSchema,
  SharingRecipientSchema,
  WidgetDataBadgeSchema,
  StampSchema,
  RewardLevelDiscountSchema,
  RewardLevelSchema,
  RewardTransactionSchema,
  RewardGlobalizeSchema,
  MessageGlobalizeSchema,
  PlaceLogoSchema,
  PlaceBrandSchema,
  PlaceOpeningHoursPeriodSchema,
  PlaceOpeningHoursTimeSchema,
  PlaceOpeningHoursSpecificSchema,
  PlaceOpeningHoursDateSchema,
  PlaceGlobalizeSchema,
  MerchantBrandSchema,
  MerchantLogoImageSchema,
  MerchantGlobalizeSchema,
  MerchantLocaleSchema,
  SharingSchema,
  GlobalizeSchema,
  SeedSourceHashSchema,
];

const log = logger('DatabaseSchemas');
let definitions: ReadonlyMap<string, RecordSchema> | null = null;

/** An entry can be missing only when the record modules import each other in a circle. */
function definitionsOf(schemas: readonly (RecordSchema | undefined)[]): ReadonlyMap<string, RecordSchema> {
  return new Map(
    schemas.map((schema, index) => {
      if (schema?.name) return [schema.name, schema];
      log.error('Invalid schema at index', { index });
      throw new Error(`Schema at index ${index} is undefined or missing name property`);
    }),
  );
}

export function getSchemaDefinitions(): ReadonlyMap<string, RecordSchema> {
  definitions ??= definitionsOf(allSchemas);
  return definitions;
}

export const getSchema = (name: string): RecordSchema | undefined => getSchemaDefinitions().get(name);
/** For types that have no model of their own. */
export function toStoredRow(name: string, row: Row): Row {
  const schema = getSchema(name);
  return schema ? withJsonTexts(schema, withStoredTypes(schema, row)) : row;
}
export const getSchemaNames = (): string[] => [...getSchemaDefinitions().keys()];
export const hasSchema = (name: string): boolean => getSchemaDefinitions().has(name);

/** Whether the registry is filled and every name is its own. Who refers to whom, `schemaDependencies.ts` reports. */
export function validateSchemaDependencies(schemas: readonly RecordSchema[] = allSchemas) {
  const names = schemas.map(({ name }) => name);
  const issues = names
    .filter((name, index) => names.indexOf(name) !== index)
    .map((name) => `Duplicate schema name: ${name}`);
  if (schemas.length === 0) issues.push('No schemas defined');
  return { isValid: issues.length === 0, issues };
}
