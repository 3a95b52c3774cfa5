/**
 * No screen uses this yet: what the phone tells of itself is gathered in `../facts.ts`.
 * What the phone can do, by kind, as the installation record knows it.
 */
import { useCallback, useEffect, useMemo, useState } from 'react';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { useTask } from '@/core/util/useTask';
import { toPlainObject } from '@/data/records/base/stringified';
import type { DeviceCapability } from '@/data/records/device/installation';
import { deferCapabilitySync } from '../installationRepository';

type Capabilities = readonly DeviceCapability[];

/** Parts of the type names that make an entry one of a kind. */
const KINDS = {
  payment: ['payment', 'pay'],
  nfc: ['nfc', 'near_field'],
  biometric: ['biometric', 'fingerprint', 'face', 'touch_id', 'face_id'],
  location: ['location', 'gps', 'geo'],
  camera: ['camera', 'photo', 'video'],
} as const;

const matching = (capabilities: Capabilities, parts: readonly string[]): Capabilities =>
  capabilities.filter(({ type }) => parts.some((part) => type?.includes(part)));

const categorize = (capabilities: Capabilities, lastUpdated: string | null) => ({
  capabilities,
  paymentCapabilities: matching(capabilities, KINDS.payment),
  nfcCapabilities: matching(capabilities, KINDS.nfc),
  biometricCapabilities: matching(capabilities, KINDS.biometric),
  locationCapabilities: matching(capabilities, KINDS.location),
  cameraCapabilities: matching(capabilities, KINDS.camera),
  lastUpdated,
});

const NOTHING = categorize([], null);

const log = logger('useInstallationCapabilities');

export function useInstallationCapabilities() {
  const { isLoading, error, run } = useTask(log);
  const [data, setData] = useState(NOTHING);

  const load = useCallback(
    () =>
      run('Failed to load capabilities', async () => {
        const installation = await getPartyServices().installationRepository.getCurrentInstallation();
        const capabilities = [...(installation?.capabilities ?? [])].map(toPlainObject);
        setData(capabilities.length ? categorize(capabilities, new Date().toISOString()) : NOTHING);
      }),
    [run],
  );

  const refreshCapabilities = useCallback(
    () =>
      run('Failed to refresh capabilities', async () => {
        await getPartyServices().installationRepository.refreshCapabilities();
        await load();
      }),
    [run, load],
  );

  /** Lays the updates over the entry of the type, or over a new one. */
  const updateCapability = useCallback(
    (type: string, updates: Partial<DeviceCapability>) =>
      run('Failed to update capability', async () => {
        const { installationRepository } = getPartyServices();
        const installation = await installationRepository.getCurrentInstallation();
        if (!installation) throw new Error('No installation found');
        const known: Array<Partial<DeviceCapability>> = [...installation.capabilities].map(toPlainObject);
        const entries = known.some((entry) => entry.type === type) ? known : [...known, { type, available: true }];
        const capabilities = entries.map((entry) => (entry.type === type ? { ...entry, ...updates } : entry));
        await installationRepository.update(installation.id, { capabilities });
        deferCapabilitySync(capabilities);
        const change = { installationId: installation.id, capabilityName: type, updates };
        emitSystemEvent(Events.CAPABILITIES_UPDATED, change);
        await load();
      }),
    [run, load],
  );

  const actions = useMemo(() => {
    const checkCapability = (wanted: string) => data.capabilities.find(({ type }) => type === wanted) ?? null;
    return {
      refreshCapabilities,
      updateCapability,
      checkCapability,
      hasCapability: (type: string): boolean => checkCapability(type)?.available ?? false,
      getCapabilitiesByType: (kind: string): Capabilities => {
        const known = Object.entries(KINDS).find(([name]) => name === kind.toLowerCase());
        return matching(data.capabilities, known?.[1] ?? [kind]);
      },
    };
  }, [data, refreshCapabilities, updateCapability]);

  useEffect(() => void load(), [load]);
  useEventSubscriptions(
    [
      { event: Events.CAPABILITIES_UPDATED, handler: load },
      { event: Events.CAPABILITIES_DETECTED, handler: load },
      { event: Events.INSTALLATION_UPDATED, handler: load },
      { event: Events.DEVICE_INFO_UPDATED, handler: load },
      { event: Events.APP_FOREGROUND, handler: refreshCapabilities },
    ],
    [load, refreshCapabilities],
  );

  return { data, actions, isLoading, error };
}
