/** Whether the account has a passkey on this phone. */
import { useCallback, useEffect, useRef, useState } from 'react';
import { findCredentials } from '@/account/passkeys/mappings';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { readAccount } from '@/data/auth/authState';
import { useAppSelector } from '@/data/store/store';

/** "unknown" until somebody has looked, and where no passkey can be. */
interface PasskeyStatus {
  readonly accountId: string | null;
  readonly passkey: 'unknown' | 'missing' | 'here';
}

const UNKNOWN: PasskeyStatus = { accountId: null, passkey: 'unknown' };
const log = logger('usePasskeyStatus');

interface Options {
  /** In place of the one that is signed in. */
  readonly accountId?: string | null;
  readonly checkOnMount?: boolean;
}

async function look(given?: string | null): Promise<PasskeyStatus> {
  try {
    const accountId = given === undefined ? (await readAccount())?.accountId : given;
    if (!accountId) return UNKNOWN;
    return { accountId, passkey: (await findCredentials(accountId)).length > 0 ? 'here' : 'missing' };
  } catch (cause) {
    log.error('Failed to check passkey status', cause);
    return UNKNOWN;
  }
}

export function usePasskeyStatus({ accountId, checkOnMount = true }: Options = {}) {
  const canHoldPasskeys = useAppSelector(({ device }) => device.passkeyCapable);
  const [status, setStatus] = useState(UNKNOWN);
  const [isChecking, setChecking] = useState(false);
  /** Of looks that overlap only the last one counts, and none once the screen has gone. */
  const latest = useRef(0);
  const refresh = useCallback(async (): Promise<void> => {
    latest.current += 1;
    const own = latest.current;
    if (!canHoldPasskeys) return;
    setChecking(true);
    const found = await look(accountId);
    if (own !== latest.current) return;
    setStatus(found);
    setChecking(false);
  }, [canHoldPasskeys, accountId]);
  useEffect(() => {
    if (checkOnMount) void refresh();
    const releases = [Events.PASSKEY_REGISTRATION_SUCCESS, Events.PASSKEY_DELETED].map((event) =>
      globalEventEmitter.on<string>(event, () => void refresh()),
    );
    return () => {
      latest.current += 1;
      for (const release of releases) release();
    };
  }, [checkOnMount, refresh]);
  return { ...(canHoldPasskeys ? status : UNKNOWN), isChecking: canHoldPasskeys && isChecking, refresh };
}
