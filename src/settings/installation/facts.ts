/**
 * The facts about this installation, each as the installation record and the backend know it.
 * Three of them name the build's environment in words of their own; each is read by somebody.
 */

import { OS } from '@/core/device/deviceFacts';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import type { PlainObject } from '@/core/util/objects';
import { deviceFacts } from '@/platform/device';
import { localNotifications } from '@/platform/notifications';
import { PaymentCapabilityDetector } from '../capabilities/payment';
import { PaymentMethodType } from '../capabilities/paymentMethods';
import { deviceCapabilityService } from '../capabilities/service';
import { CapabilityType } from '../capabilities/vocabulary';
import { getPlatformPushProvider, getToken, type PushToken } from './pushTokens';

export interface CapabilityEntry {
  type: string;
  available: boolean;
  version: string;
  details: { support: string[] };
}

const log = logger('Installation');

export async function getDeviceInfo() {
  const [uuid, name] = await Promise.all([deviceFacts.uniqueId(), deviceFacts.deviceName()]);
  const { brand, manufacturer, model, isEmulator: simulator } = deviceFacts;
  return { uuid, name, brand, manufacturer, model, simulator, ip: '' };
}

/** The device with its address in the network, where it has one. */
export async function initializeDevice() {
  const [device, ip] = await Promise.all([getDeviceInfo(), deviceFacts.ipAddress().catch(() => undefined)]);
  return { ...device, ip };
}

export function getAppInfo() {
  const { packageId, appVersion, buildNumber } = deviceFacts;
  return { id: packageId, version: appVersion, env: 'prod', buildNumber, bundleId: packageId };
}

const ENVIRONMENTS: ReadonlyArray<readonly [mark: RegExp, env: string]> = [
  [/\.dev|\.debug/, 'dev'],
  [/\.staging|\.beta/, 'staging'],
];

/**
 * The build with the environment that its id tells, for reports of builds that stand beside each other on a phone. What
 * the app itself does by its environment goes by EXPO_PUBLIC_ENV.
 */
export function initializeApp() {
  const info = getAppInfo();
  const [, env = info.env] = ENVIRONMENTS.find(([mark]) => mark.test(info.id)) ?? [];
  return { ...info, env };
}

export const getOSInfo = () => ({ name: OS, version: deviceFacts.osVersion });

/** Asks the phone anew. */
export async function initializeCapabilities(): Promise<CapabilityEntry[]> {
  const { capabilities } = await deviceCapabilityService.refreshAllCapabilities();
  return capabilities.map(({ name, support }) => ({
    type: name,
    available: support.length > 0,
    version: '1.0',
    details: { support: [...support] },
  }));
}

let detection: Promise<CapabilityEntry[]> | null = null;

/** Asked once; what changes on the phone shows after a reset. */
export function detectCapabilities(): Promise<CapabilityEntry[]> {
  detection ??= initializeCapabilities();
  return detection;
}

/** The end of the signed-in mode calls it. */
export function resetCapabilitiesCache(): void {
  detection = null;
  PaymentCapabilityDetector.resetCache();
}

const PAYMENT_MEANS: ReadonlyArray<readonly [means: string, method: string]> = [
  ['applepay', PaymentMethodType.APPLEPAY],
  ['googlepay', PaymentMethodType.GOOGLEPAY],
  ['nfc', PaymentMethodType.CARD],
];

/** The means of payment that the phone has, as the members of an object. Never fails. */
export async function initializePayments(): Promise<Record<string, object>> {
  const always = { biometric: {}, passcode: {} };
  try {
    const payment = await deviceCapabilityService.refreshCapability(CapabilityType.PAYMENT);
    const support: readonly string[] = payment?.support ?? [];
    const found = PAYMENT_MEANS.filter(([, method]) => support.includes(method));
    return { ...Object.fromEntries(found.map(([means]) => [means, {}])), ...always };
  } catch (cause) {
    log.error('Payment initialization failed', cause);
    return always;
  }
}

export function initializeTokens(): Record<string, PushToken> {
  const provider = getPlatformPushProvider();
  const token = getToken(provider);
  return token ? { [provider]: token } : {};
}

function getPersonId(): string | null {
  try {
    return getPartyServices().personRepository.getPerson()?.id ?? null;
  } catch (cause) {
    log.warn('Failed to get person ID', {}, cause);
    return null;
  }
}

export function getAuthInfo() {
  const personId = getPersonId();
  const facts = { loggedIn: personId !== null, accountId: null, personId };
  return personId ? { ...facts, lastAuthAt: new Date().toISOString() } : facts;
}

/**
 * Tells the backend one part of the installation's facts: its tokens, permissions or capabilities.
 * What fails for now is left to the queue as `operation`, at once: the app may end before another try.
 */
export async function registerInstallation(data: PlainObject, operation?: string): Promise<unknown> {
  const deferrable = operation ? { operation, data: {}, options: { priority: 'high' } as const } : undefined;
  return getPartyServices().remoteService.call('Installations', 'register', data, { deferrable });
}

const ANDROID_13 = 13;

/** Since that version notifications need a permission; those of before would stay for good. */
export function shouldClearNotificationsForAndroid13(previous: string | null | undefined, current: string): boolean {
  if (!previous) return false;
  return Number.parseInt(previous, 10) < ANDROID_13 && Number.parseInt(current, 10) >= ANDROID_13;
}

/** Reminders that are planned stay so. */
export async function clearNotificationsForAndroid13(): Promise<void> {
  try {
    await localNotifications.clearShown();
    log.debug('[Android13] Notifications cleared successfully');
  } catch (cause) {
    log.warn('[Android13] Failed to clear notifications', {}, cause);
  }
}
