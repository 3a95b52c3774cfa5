/** The signed-in person's profile. */
import { BaseModel } from '../base/baseModel';
import {
  boolean,
  date,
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
import { TagSchema } from '../shared';
import { AddressSchema, EmailSchema, ImportantDateSchema, PhoneSchema } from './contact';

export const PersonNameSchema = embeddedSchema('PersonName', {
  /** Order of the names when the person is addressed. */
  displayAs: optional(text),
  order: optional(text),
  language: optional(text),
  salutation: optional(text),
});
export interface PersonName extends RecordOf<typeof PersonNameSchema> {}

export const ProfileImageSchema = embeddedSchema('ProfileImage', {
  id: optional(text),
  /** Address of the picture. */
  original: optional(text),
});
export interface ProfileImage extends RecordOf<typeof ProfileImageSchema> {}

export const PersonBrandsSchema = embeddedSchema('PersonBrands', {
  favorites: list(text),
  nointerest: list(text),
  recommend: list(text),
});
export interface PersonBrands extends RecordOf<typeof PersonBrandsSchema> {}

export const PersonProductSchema = embeddedSchema('PersonProduct', {
  brand: optional(text),
  gtin: optional(text),
  image: optional(text),
  at: optional(date),
});
export interface PersonProduct extends RecordOf<typeof PersonProductSchema> {}

export const PersonProductsSchema = embeddedSchema('PersonProducts', {
  favorites: list(PersonProductSchema),
  viewed: list(PersonProductSchema),
});
export interface PersonProducts extends RecordOf<typeof PersonProductsSchema> {}

export const PersonSchema = recordSchema(
  'Person',
  {
    id: newId,
    familyName: optional(text, ''),
    givenName: optional(text, ''),
    fullName: optional(text, ''),
    alias: optional(text, ''),
    name: optional(one(PersonNameSchema)),
    gender: optional(text),
    ethnicity: optional(integer),
    religion: optional(integer),
    /** The first is the primary phone. */
    phoneList: list(PhoneSchema),
    emailList: list(EmailSchema),
    addressList: list(AddressSchema),
    dateList: list(ImportantDateSchema),
    image: optional(one(ProfileImageSchema)),
    brands: optional(one(PersonBrandsSchema)),
    products: optional(one(PersonProductsSchema)),
    tags: optional(one(TagSchema)),
    profileCompleteness: optional(integer),
    lastUpdated: optional(date),
    registeredAt: optional(date),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: indexed(optional(date)),
    lastSyncedAt: optional(date),
    _delta: list(text),
    _upload: optional(boolean, false),
    _model: initially('person', text),
  },
  { preference: json() },
);
export interface Person extends RecordOf<typeof PersonSchema> {}

export class PersonModel extends BaseModel {
  static override readonly schema = PersonSchema;
  /** The phone numbers are the server's own. */
  static override readonly fieldsOfMembers = ['addressList', 'emailList', 'dateList'];

  static override isWritten(): boolean {
    return true;
  }
}
