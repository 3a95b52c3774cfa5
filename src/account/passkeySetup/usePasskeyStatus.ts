/** Whether the account has a passkey on this phone. */
import { useEffect, useState } from 'react';
import { findCredentials } from '@/account/passkeys/mappings';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { readAccount } from '@/data/auth/authState';
import { useAppSelector } from '@/data/store/store';

/** "unknown" until somebody has looked, and where no passkey can be. */
export interface PasskeyStatus {
  readonly accountId: string | null;
  readonly passkey: 'unknown' | 'missing' | 'here';
}

const UNKNOWN: PasskeyStatus = { accountId: null, passkey: 'unknown' };
const log = logger('usePasskeyStatus');

async function look(): Promise<PasskeyStatus> {
  try {
    const accountId = (await readAccount())?.accountId;
    if (!accountId) return UNKNOWN;
    return { accountId, passkey: (await findCredentials(accountId)).length > 0 ? 'here' : 'missing' };
  } catch (cause) {
    log.error('Failed to check passkey status', cause);
    return UNKNOWN;
  }
}

export function usePasskeyStatus(): PasskeyStatus {
  const canHoldPasskeys = useAppSelector(({ device }) => device.passkeyCapable);
  const [status, setStatus] = useState(UNKNOWN);
  useEffect(() => {
    if (!canHoldPasskeys) return;
    /** Of looks that overlap only the last one counts. */
    let latest = 0;
    const refresh = async () => {
      latest += 1;
      const own = latest;
      const found = await look();
      if (own === latest) setStatus(found);
    };
    void refresh();
    const releases = [Events.PASSKEY_REGISTRATION_SUCCESS, Events.PASSKEY_DELETED].map((event) =>
      globalEventEmitter.on<string>(event, () => void refresh()),
    );
    return () => {
      latest = -1;
      for (const release of releases) release();
    };
  }, [canHoldPasskeys]);
  return canHoldPasskeys ? status : UNKNOWN;
}
