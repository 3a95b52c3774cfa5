/** The objects that a card master holds inside itself. */
import {
  boolean,
  embeddedSchema,
  indexed,
  initially,
  integer,
  list,
  one,
  optional,
  type RecordOf,
  text,
} from '../base/schema';
import { AppletWebviewSchema, globalizeSchema } from '../shared';
import { BrandStyleConfigSchema, CurrencyInfoSchema, StoredValueStyleConfigSchema } from './brand';

export const CardMasterLogoSchema = embeddedSchema('CardMasterLogo', {
  front: optional(text, ''),
  standard: optional(text, ''),
  thumbnail: optional(text, ''),
  pHash: optional(text, ''),
});
export interface CardMasterLogo extends RecordOf<typeof CardMasterLogoSchema> {}

export const CardMasterBrandSchema = embeddedSchema('CardMasterBrand', {
  key: indexed(optional(text)),
  short: optional(text),
  long: optional(text),
  color: optional(text),
  style: optional(one(BrandStyleConfigSchema)),
  logos: list(CardMasterLogoSchema),
});
export interface CardMasterBrand extends RecordOf<typeof CardMasterBrandSchema> {}

export const CardMasterFeaturesSchema = embeddedSchema('CardMasterFeatures', {
  /** The brand issues these cards; they go through registration. */
  managed: optional(boolean),
  BLE: optional(boolean),
  pay2Join: optional(boolean),
  storedValue: optional(boolean),
  photo: optional(boolean),
});
export interface CardMasterFeatures extends RecordOf<typeof CardMasterFeaturesSchema> {}

export const PolicyQualifiersJoinSchema = embeddedSchema('PolicyQualifiersJoin', {
  relatedMasters: list(text),
});
export interface PolicyQualifiersJoin extends RecordOf<typeof PolicyQualifiersJoinSchema> {}

/**
 * When a card may be renewed: from its end time plus `before` until its end time plus `after`,
 * whole days such as "P-30D". An absent side is open.
 */
export const PolicyQualifiersRenewSchema = embeddedSchema('PolicyQualifiersRenew', {
  before: optional(text),
  after: optional(text),
});
export interface PolicyQualifiersRenew extends RecordOf<typeof PolicyQualifiersRenewSchema> {}

export const PolicyQualifiersUpgradeSchema = embeddedSchema('PolicyQualifiersUpgrade', {
  before: optional(text),
  fromMasters: list(text),
});
export interface PolicyQualifiersUpgrade extends RecordOf<typeof PolicyQualifiersUpgradeSchema> {}

export const PolicyQualifiersTotalPriceSchema = embeddedSchema('PolicyQualifiersTotalPrice', {
  gte: optional(integer),
});
export interface PolicyQualifiersTotalPrice extends RecordOf<typeof PolicyQualifiersTotalPriceSchema> {}

export const PolicyQualifiersIssueStampsSchema = embeddedSchema('PolicyQualifiersIssueStamps', {
  totalPrice: optional(one(PolicyQualifiersTotalPriceSchema)),
  categories: list(text),
  channels: list(text),
});
export interface PolicyQualifiersIssueStamps extends RecordOf<typeof PolicyQualifiersIssueStampsSchema> {}

export const PolicyQualifiersSchema = embeddedSchema('PolicyQualifiers', {
  join: optional(one(PolicyQualifiersJoinSchema)),
  renew: optional(one(PolicyQualifiersRenewSchema)),
  upgrade: optional(one(PolicyQualifiersUpgradeSchema)),
  issuestamps: optional(one(PolicyQualifiersIssueStampsSchema)),
});
export interface PolicyQualifiers extends RecordOf<typeof PolicyQualifiersSchema> {}

/** `perUser` and `perOrder`: how many cards one person may hold and one join may issue; 0 is no limit. */
export const CardMasterPoliciesSchema = embeddedSchema('CardMasterPolicies', {
  qualifiers: optional(one(PolicyQualifiersSchema)),
  perUser: initially(1, integer),
  perOrder: initially(1, integer),
});
export interface CardMasterPolicies extends RecordOf<typeof CardMasterPoliciesSchema> {}

export const CardMasterRegionSchema = embeddedSchema('CardMasterRegion', {
  country: indexed(text),
  name: optional(text, ''),
  kind: optional(text),
  alternateNames: list(optional(text)),
});
export interface CardMasterRegion extends RecordOf<typeof CardMasterRegionSchema> {}

export const WidgetIconPropsSchema = embeddedSchema('WidgetIconProps', {
  name: optional(text),
  type: optional(text),
  color: optional(text),
  size: optional(integer),
});
export interface WidgetIconProps extends RecordOf<typeof WidgetIconPropsSchema> {}

export const WidgetIconSchema = embeddedSchema('WidgetIcon', {
  style: text,
  url: optional(text),
  props: optional(one(WidgetIconPropsSchema)),
});
export interface WidgetIcon extends RecordOf<typeof WidgetIconSchema> {}

/** One benefit of the card program, with its icon. */
export const HighlightSchema = embeddedSchema('Highlight', {
  benefit: optional(text),
  icon: optional(one(WidgetIconSchema)),
});
export interface Highlight extends RecordOf<typeof HighlightSchema> {}

export const CardMasterPreviewSchema = embeddedSchema('CardMasterPreview', {
  headline: optional(text),
  description: optional(text),
  highlights: list(HighlightSchema),
  heroImages: list(text),
});
export interface CardMasterPreview extends RecordOf<typeof CardMasterPreviewSchema> {}

/** Whether and where the library offers the card program. */
export const CardMasterDiscoverSchema = embeddedSchema('CardMasterDiscover', {
  enabled: initially(true, boolean),
  regions: list(CardMasterRegionSchema),
  popularityScore: indexed(optional(integer)),
  featured: optional(boolean),
  preview: optional(one(CardMasterPreviewSchema)),
});
export interface CardMasterDiscover extends RecordOf<typeof CardMasterDiscoverSchema> {}

export const CardMasterStoredValueSchema = embeddedSchema('CardMasterStoredValue', {
  kind: optional(text),
  name: optional(text),
  enabled: initially(true, boolean),
  currency: optional(one(CurrencyInfoSchema)),
  singleUse: initially(false, boolean),
  sharedOnly: initially(false, boolean),
  style: optional(one(StoredValueStyleConfigSchema)),
});
export interface CardMasterStoredValue extends RecordOf<typeof CardMasterStoredValueSchema> {}

export const CardMasterOptionsSchema = embeddedSchema('CardMasterOptions', {
  toAccept: optional(boolean, false),
  useCardName: optional(boolean, false),
  noAutoFlip: optional(boolean, false),
  noCustomPlace: optional(boolean, false),
  noDefaultPlaceList: optional(boolean, false),
  noCardNumber: optional(boolean, false),
  noDisplayName: optional(boolean, false),
  noExpiryReminder: optional(boolean, false),
  noDelete: optional(boolean, false),
  noHidden: optional(boolean, false),
  customImage: optional(boolean, false),
  cardImage: optional(boolean, false),
  keepExpired: optional(boolean, false),
  /** Cards of the program hide a balance of 0. */
  hideZeroBalance: optional(boolean, false),
});
export interface CardMasterOptions extends RecordOf<typeof CardMasterOptionsSchema> {}

const cardFaceFields = {
  front: optional(text, ''),
  thumbnail: optional(text, ''),
  irregularShape: optional(boolean, false),
  width: optional(integer),
  height: optional(integer),
  pHash: optional(text),
  transparency: optional(boolean, false),
};
export const CardMasterImageSchema = embeddedSchema('CardMasterImage', cardFaceFields);
export interface CardMasterImage extends RecordOf<typeof CardMasterImageSchema> {}
/** A card's own copy of the card face that was chosen for it. */
export const CardImageSchema = embeddedSchema('CardImage', cardFaceFields);
export interface CardImage extends RecordOf<typeof CardImageSchema> {}

export const AppletSchema = embeddedSchema('Applet', {
  key: optional(text),
  version: optional(text),
  body: optional(one(AppletWebviewSchema)),
});
export interface Applet extends RecordOf<typeof AppletSchema> {}

export const CardMasterGlobalizeSchema = globalizeSchema('CardMasterGlobalize');
export const WidgetGlobalizeSchema = globalizeSchema('WidgetGlobalize');
