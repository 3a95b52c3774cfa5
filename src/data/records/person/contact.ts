/** How to reach a person, a place or a merchant, and the kinds that each entry may be of. */
import { boolean, embeddedSchema, integer, newId, one, optional, type RecordOf, text } from '../base/schema';
import { GeometrySchema } from '../shared';

export const ContactType = {
  EMAIL: 'email',
  PHONE: 'phone',
  ADDRESS: 'address',
  URL: 'url',
  DATE: 'date',
} as const;
export type ContactType = (typeof ContactType)[keyof typeof ContactType];

export const EmailType = {
  WORK: 'work',
  HOME: 'home',
  PERSONAL: 'personal',
  SUPPORT: 'support',
  BILLING: 'billing',
  OTHERS: 'others',
} as const;
export type EmailType = (typeof EmailType)[keyof typeof EmailType];

export const PhoneType = {
  MOBILE: 'mobile',
  HOME: 'home',
  WORK: 'work',
  FAX: 'fax',
  SUPPORT: 'support',
  OTHERS: 'others',
} as const;
export type PhoneType = (typeof PhoneType)[keyof typeof PhoneType];

export const AddressType = {
  WORK: 'work',
  HOME: 'home',
  STORE: 'store',
  BILLING: 'billing',
  SHIPPING: 'shipping',
  OTHERS: 'others',
} as const;
export type AddressType = (typeof AddressType)[keyof typeof AddressType];

export const UrlType = {
  WEBSITE: 'website',
  SOCIAL: 'social',
  BOOKING: 'booking',
  SUPPORT: 'support',
  MENU: 'menu',
  DELIVERY: 'delivery',
  OTHERS: 'others',
} as const;
export type UrlType = (typeof UrlType)[keyof typeof UrlType];

export const ImportantDateType = {
  BIRTH: 'birth',
  WEDDING: 'wedding',
  GRADUATION: 'graduation',
  ANNIVERSARY: 'anniversary',
  OTHERS: 'others',
} as const;
export type ImportantDateType = (typeof ImportantDateType)[keyof typeof ImportantDateType];

/** `type` is an EmailType; the server may send others. */
export const EmailSchema = embeddedSchema('Email', {
  id: newId,
  address: text,
  type: text,
  valid: optional(boolean),
});
export interface Email extends RecordOf<typeof EmailSchema> {}

export const PhoneSchema = embeddedSchema('Phone', {
  id: newId,
  /** With the country code, without a leading plus. */
  fullNumber: text,
  type: optional(text, ''),
  /** Dialling code. */
  countryCode: optional(text),
  areaCode: optional(text),
  number: optional(text),
  /** Country of the number. */
  regionCode: optional(text),
  lineType: optional(text),
  optIn: optional(boolean),
  valid: optional(boolean),
});
export interface Phone extends RecordOf<typeof PhoneSchema> {}

export const AddressSchema = embeddedSchema('Address', {
  id: newId,
  type: optional(text, ''),
  /** The person's own name for it. */
  label: optional(text),
  house: optional(text),
  level: optional(text),
  unit: optional(text),
  street: optional(text),
  city: optional(text),
  district: optional(text),
  state: optional(text),
  postCode: optional(text),
  country: optional(text),
  /** The whole address as one line. */
  formatted: optional(text),
  short: optional(text),
  geo: optional(one(GeometrySchema)),
  optIn: optional(boolean),
  valid: optional(boolean),
});
export interface Address extends RecordOf<typeof AddressSchema> {}

/** Any part of the date may be unknown. */
export const ImportantDateSchema = embeddedSchema('ImportantDate', {
  id: newId,
  /** An ImportantDateType. */
  name: text,
  year: optional(integer),
  month: optional(integer),
  day: optional(integer),
});
export interface ImportantDate extends RecordOf<typeof ImportantDateSchema> {}

export const UrlSchema = embeddedSchema('Url', { type: text, url: text });
export interface Url extends RecordOf<typeof UrlSchema> {}
