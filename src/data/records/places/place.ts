/** Stores and venues of brands, and the person's own places. */

import { getField, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import { BaseModel } from '../base/baseModel';
import { type Row, toNumbers } from '../base/rows';
import {
  boolean,
  date,
  double,
  embeddedSchema,
  type Field,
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
import { AddressSchema, PhoneSchema, UrlSchema } from '../person/contact';
import { GeometrySchema, globalizeSchema, ImageSchema, LocaleSchema, TagSchema } from '../shared';

export const PlaceLogoSchema = embeddedSchema('PlaceLogo', { url: optional(text) });
export interface PlaceLogo extends RecordOf<typeof PlaceLogoSchema> {}

export const PlaceBrandSchema = embeddedSchema('PlaceBrand', {
  short: optional(text, ''),
  long: optional(text, ''),
  color: optional(text),
  logo: optional(one(PlaceLogoSchema)),
});
export interface PlaceBrand extends RecordOf<typeof PlaceBrandSchema> {}

export const PlaceGlobalizeSchema = globalizeSchema('PlaceGlobalize');

// The parts of opening hours have schemas by name, though a place keeps its hours as JSON.
export const PlaceOpeningHoursTimeSchema = embeddedSchema('PlaceOpeningHoursTime', { day: integer, time: text });
export const PlaceOpeningHoursPeriodSchema = embeddedSchema('PlaceOpeningHoursPeriod', {
  open: one(PlaceOpeningHoursTimeSchema),
  close: one(PlaceOpeningHoursTimeSchema),
  busy: optional(one(PlaceOpeningHoursTimeSchema)),
});
export const PlaceOpeningHoursDateSchema = embeddedSchema('PlaceOpeningHoursDate', {
  year: integer,
  month: integer,
  day: integer,
});
export const PlaceOpeningHoursSpecificSchema = embeddedSchema('PlaceOpeningHoursSpecific', {
  date: one(PlaceOpeningHoursDateSchema),
  // In the short form, which the dependency report passes over: no record embeds these types.
  periods: 'PlaceOpeningHoursPeriod[]' as Field<PlaceOpeningHoursPeriod[]>,
});

export interface PlaceOpeningHoursTime {
  /** 0 is Sunday, and so is 7. */
  day: number;
  /** 930, "0930" or "09:30"; 2400 ends a day. */
  time: number | string;
}

export interface PlaceOpeningHoursPeriod {
  open: PlaceOpeningHoursTime;
  /** Earlier than `open` when the place closes after midnight; absent when it closes with the day. */
  close?: PlaceOpeningHoursTime | null;
  /** The start of an hour's break. */
  busy?: Partial<PlaceOpeningHoursTime> | null;
}

export interface PlaceOpeningHoursSpecific {
  /** A 0 stands for every year, month or day. */
  date: { year: number; month: number; day: number };
  /** None when the place stays closed. */
  periods?: PlaceOpeningHoursPeriod[] | null;
}

/** Opening hours as a place keeps them, in JSON. */
export type OpeningHours = {
  periods?: PlaceOpeningHoursPeriod[] | null;
  /** Single days that differ. */
  specific?: PlaceOpeningHoursSpecific[] | null;
};

/** Whether and when the place offers a service such as pickup. */
type ServiceOption = JsonObject & { available?: boolean; hours?: OpeningHours };

/** Kinds of place that the app treats in a way of their own; others are the server's. */
export const PlaceType = {
  /** Made by the person, for one card. */
  CUSTOM: 'custom',
  VENDING: 'vending',
} as const;

export const PlaceSchema = recordSchema(
  'Place',
  {
    id: newId,
    type: optional(text, ''),
    name: indexed(optional(text)),
    brand: one(PlaceBrandSchema),
    geo: one(GeometrySchema),
    locale: one(LocaleSchema),
    urls: list(UrlSchema),
    tags: one(TagSchema),
    globalize: one(PlaceGlobalizeSchema),
    photoImages: list(ImageSchema),
    startTime: optional(date),
    endTime: optional(date),
    /** Made by the person. */
    custom: initially(false, boolean),
    visible: optional(boolean, true),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: indexed(optional(date)),
    /** Owner of a custom place. */
    personId: indexed(optional(text)),
    cardId: indexed(optional(text)),
    officialId: optional(text),
    phoneList: list(PhoneSchema),
    /** An address of type "store" is the store's. */
    addressList: list(AddressSchema),
    /** Copied from `geo`, for queries by position. */
    lat: optional(double),
    lng: optional(double),
    _delta: list(text),
    _model: initially('place', text),
  },
  {
    openingHours: json<OpeningHours>(),
    /** What other systems call the place, such as `crm` and `vending`. */
    external: json(),
    pickup: json<ServiceOption>(),
    deliver: json<ServiceOption>(),
    dinein: json<ServiceOption>(),
    booking: json<ServiceOption>(),
    queuing: json<ServiceOption>(),
    settingList: json<Array<{ name: string; value: unknown }>>(),
  },
);
export interface Place extends RecordOf<typeof PlaceSchema> {}

const withoutGaps = (part: PlainObject, list: string): PlainObject =>
  Array.isArray(part[list]) ? { ...part, [list]: objectsIn(part[list]) } : part;

/** A null among the hours would take the place's screen down. */
function tidyHours(hours: unknown): unknown {
  if (!isObject(hours)) return hours;
  const week = withoutGaps(hours, 'periods');
  if (!Array.isArray(week.specific)) return week;
  return { ...week, specific: objectsIn(week.specific).map((day) => withoutGaps(day, 'periods')) };
}

export class PlaceModel extends BaseModel {
  static override readonly schema = PlaceSchema;

  static override preProcess(data: Row): Row {
    const row = super.preProcess(data);
    if (row.openingHours) row.openingHours = tidyHours(row.openingHours);
    const [lng, lat] = toNumbers(getField(row, 'geo.coordinates', 'list') ?? []);
    return lat === undefined ? row : { ...row, lng, lat };
  }
}
