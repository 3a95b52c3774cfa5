/**
 * No screen uses this yet: what the phone tells of itself is gathered in `../facts.ts`.
 * The installation record for a screen, with what a screen may change in it.
 */
import { useCallback, useEffect, useMemo, useState } from 'react';
import { EventSource, emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import { requireCurrency } from '@/core/money/money';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { useLater, useTask } from '@/core/util/useTask';
import { toPlainObject } from '@/data/records/base/stringified';
import type { DeviceInfo, Installation, InstallationState } from '@/data/records/device/installation';
import type { LocaleInfo } from '@/data/records/shared';
import type { Values } from '@/data/repositoryBase/modelRepository';
import type { Stored } from '@/platform/database/types';
import type { InstallationRepositoryService } from '../installationRepository';

interface AuthFacts {
  loggedIn: boolean;
  accountId?: string | null;
  personId?: string | null;
}

type Blocks = 'device' | 'os' | 'app' | 'locale' | 'geo' | 'capabilities' | 'payments' | 'appList';

interface InstallationData extends Pick<Installation, Blocks | 'loggedIn' | 'accountId' | 'personId' | 'state'> {
  installation: Installation | null;
  /** A load has reached the record, or found that there is none. */
  isInitialized: boolean;
  lastUpdated: string | null;
}

const NOTHING: InstallationData = {
  installation: null,
  device: null,
  os: null,
  app: null,
  locale: null,
  geo: null,
  capabilities: [],
  payments: {},
  appList: [],
  loggedIn: false,
  accountId: null,
  personId: null,
  state: 'unknown',
  isInitialized: false,
  lastUpdated: null,
};

/** Copies throughout: a screen may keep them. */
function dataOf(record: Stored<Installation>): InstallationData {
  const installation = toPlainObject<Installation>(record);
  return {
    installation,
    device: installation.device,
    os: installation.os,
    app: installation.app,
    locale: installation.locale,
    geo: installation.geo,
    capabilities: installation.capabilities,
    payments: installation.payments ?? {},
    appList: installation.appList,
    loggedIn: installation.loggedIn,
    accountId: installation.accountId,
    personId: installation.personId,
    state: installation.state,
    isInitialized: true,
    lastUpdated: installation.modifiedAt?.toISOString() ?? null,
  };
}

const DEFAULT_LOCALE = {
  languages: ['en'],
  country: 'US',
  timeZone: 'UTC',
  numberFormat: { decimalSeparator: '.', groupingSeparator: ',' },
  useMetric: false,
  calendar: 'gregorian',
};

function changedLocale({ id, locale }: Installation, changes: Partial<LocaleInfo>): Values {
  const given = { ...toPlainObject(locale), ...changes };
  return {
    ...DEFAULT_LOCALE,
    ...Object.fromEntries(Object.entries(given).filter(([, value]) => value !== null && value !== undefined)),
    currency: requireCurrency(given.currency, `useInstallationData.updateLocale installationId=${id}`),
  };
}

/** Writes the change and names the event that tells of it, with what it says. */
type Change = (
  repository: InstallationRepositoryService,
  installation: Stored<Installation>,
) => Promise<readonly [event: string, news: object]>;

const log = logger('useInstallationData');

export function useInstallationData() {
  const { isLoading, error, run } = useTask(log);
  const [data, setData] = useState(NOTHING);

  const load = useCallback(
    () =>
      run('Failed to load installation data', async () => {
        if (!hasPartyServices()) throw new Error('Services not initialized - waiting for Party bootstrap');
        const installation = await getPartyServices().installationRepository.getCurrentInstallation();
        setData((before) => (installation ? dataOf(installation) : { ...before, installation, isInitialized: true }));
      }),
    [run],
  );
  const loadLater = useLater(load);

  const actions = useMemo(() => {
    const change = (failure: string, write: Change): Promise<void> =>
      run(failure, async () => {
        if (!hasPartyServices()) throw new Error('Services not initialized');
        const { installationRepository } = getPartyServices();
        const installation = await installationRepository.getCurrentInstallation();
        if (!installation) throw new Error('No installation found');
        const [event, news] = await write(installationRepository, installation);
        emitSystemEvent(event, { installationId: installation.id, ...news });
        await load();
      });
    const askFor = (event: string): void => {
      emitSystemEvent(event, { source: EventSource.USER });
      loadLater();
    };

    return {
      refreshInstallation: load,
      refreshDevice: () => askFor(Events.DEVICE_REFRESH_REQUESTED),
      refreshCapabilities: () => askFor(Events.CAPABILITIES_REFRESH_REQUESTED),

      createInstallation: (values: Values) =>
        run('Failed to create installation', async () => {
          if (!hasPartyServices()) throw new Error('Services not yet initialized');
          await getPartyServices().installationRepository.create(values);
          await load();
        }),

      updateAuthState: (auth: AuthFacts) =>
        change('Failed to update auth state', async (repository, { id }) => {
          const { loggedIn, accountId, personId } = auth;
          await repository.update(id, { loggedIn, accountId: accountId || null, personId: personId || null });
          return [Events.AUTH_STATE_CHANGED, auth];
        }),

      updateInstallationState: (newState: InstallationState) =>
        change('Failed to update installation state', async (repository, { id, state: previousState }) => {
          await repository.updateState(id, newState);
          return [Events.INSTALLATION_STATE_CHANGED, { previousState, newState }];
        }),

      updateDevice: (deviceData: Partial<DeviceInfo>) =>
        change('Failed to update device data', async (repository, { id, device }) => {
          await repository.update(id, { device: { ...toPlainObject(device), ...deviceData } });
          return [Events.DEVICE_INFO_UPDATED, { deviceData }];
        }),

      updateLocale: (localeData: Partial<LocaleInfo>) =>
        change('Failed to update locale data', async (repository, installation) => {
          await repository.update(installation.id, { locale: changedLocale(installation, localeData) });
          return [Events.LOCALE_UPDATED, { localeData }];
        }),
    };
  }, [run, load, loadLater]);

  useEffect(() => void load(), [load]);
  useEventSubscriptions(
    [
      { event: Events.INSTALLATION_UPDATED, handler: load },
      { event: Events.INSTALLATION_INITIALIZED, handler: load },
      { event: Events.DEVICE_INFO_UPDATED, handler: load },
      { event: Events.CAPABILITIES_UPDATED, handler: load },
      { event: Events.AUTH_STATE_CHANGED, handler: load },
    ],
    [load],
  );

  return { data, actions, isLoading, error };
}
