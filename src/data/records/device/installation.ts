/** This installation of the app on this device; there is one record of it. */
import { BaseModel } from '../base/baseModel';
import {
  anything,
  boolean,
  date,
  double,
  embeddedSchema,
  indexed,
  initially,
  integer,
  list,
  newId,
  one,
  oneOf,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from '../base/schema';
import { GeometrySchema, LocaleInfoSchema } from '../shared';

export const InstallationState = {
  ACTIVE: 'active',
  BACKGROUND: 'background',
  INACTIVE: 'inactive',
  UNKNOWN: 'unknown',
} as const;
export type InstallationState = (typeof InstallationState)[keyof typeof InstallationState];

export const OSInfoSchema = embeddedSchema('OSInfo', { name: optional(text), version: optional(text) });
export interface OSInfo extends RecordOf<typeof OSInfoSchema> {}

export const AppInfoSchema = embeddedSchema('AppInfo', {
  id: optional(text),
  version: optional(text),
  env: optional(text),
  buildNumber: optional(text),
  bundleId: optional(text),
});
export interface AppInfo extends RecordOf<typeof AppInfoSchema> {}

export const DeviceInfoSchema = embeddedSchema('DeviceInfo', {
  uuid: optional(text),
  name: optional(text),
  brand: optional(text),
  manufacturer: optional(text),
  model: optional(text),
  platform: optional(text),
  version: optional(text),
  simulator: optional(boolean),
  isEmulator: optional(boolean),
  isTablet: optional(boolean),
  hasNotch: optional(boolean),
  hasDynamicIsland: optional(boolean),
  requiresAndroid13Cleanup: optional(boolean),
  screenWidth: optional(integer),
  screenHeight: optional(integer),
  pixelDensity: optional(double),
  type: optional(text),
  ip: optional(text),
  deviceId: optional(text),
  deviceName: optional(text),
  osVersion: optional(text),
  appVersion: optional(text),
  buildNumber: optional(text),
});
export interface DeviceInfo extends RecordOf<typeof DeviceInfoSchema> {}

export const DeviceCapabilitySchema = embeddedSchema('DeviceCapability', {
  type: optional(text),
  available: optional(boolean),
  version: optional(text),
  /** Further detail, such as a `support` list. */
  details: optional(anything),
});
export interface DeviceCapability extends RecordOf<typeof DeviceCapabilitySchema> {}

export const InstallationSchema = recordSchema('Installation', {
  id: newId,
  deviceUuid: indexed(text),
  device: optional(one(DeviceInfoSchema)),
  os: optional(one(OSInfoSchema)),
  app: optional(one(AppInfoSchema)),
  locale: optional(one(LocaleInfoSchema)),
  /** Last known position. */
  geo: optional(one(GeometrySchema)),
  capabilities: list(DeviceCapabilitySchema),
  /** Payment support found on the device. */
  payments: anything,
  /** Installed apps, among those that the settings ask about. */
  appList: list(text),
  state: initially(InstallationState.ACTIVE, oneOf(InstallationState)),
  stateSince: date,
  lastSeenAt: date,
  loggedIn: initially(false, boolean),
  accountId: optional(text),
  personId: optional(text),
  createdAt: date,
  modifiedAt: optional(date),
  _delta: list(text),
});
export interface Installation extends RecordOf<typeof InstallationSchema> {}

export class InstallationModel extends BaseModel {
  static override readonly schema = InstallationSchema;
}
