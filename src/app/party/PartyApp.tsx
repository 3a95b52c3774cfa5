/** The signed-in mode: a splash while it is loaded and its services are built, then its screens. */
import { useEffect } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { AuthRecord } from '@/data/auth/authState';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import type { Lifetime } from '../services/lifetime';
import { StartSplash } from '../splash/StartSplash';
import type { LaunchClassification, VersionInfo } from '../upgrade/versions';
import { useStart } from '../useStart';

const SOURCE = 'PartyApp';
/** By then the first screen has come to rest. */
const GO_ON_AFTER_MS = 300;

const log = logger(SOURCE);

interface PartyAppProps {
  readonly versionInfo: VersionInfo;
  readonly launchClassification: LaunchClassification;
  readonly authState: AuthRecord;
  /** Entered from a sign-in, under a splash that has no logo any more. */
  readonly postLogin?: boolean;
}

async function load(lifetime: Lifetime, isReinstall: boolean, isNewSignIn: boolean) {
  const { startParty, goOn, PartyScreens } = await import('../later');
  const start = await startParty(lifetime, isReinstall, isNewSignIn);
  return { Screens: PartyScreens, database: start.database, goOn: goOn.bind(null, start) };
}

type LoadedParty = Awaited<ReturnType<typeof load>>;

export function PartyApp({ versionInfo, launchClassification, authState, postLogin = false }: PartyAppProps) {
  const { outcome, hasFailed, retry } = useStart((lifetime) =>
    load(lifetime, launchClassification.isReinstallReturningUser, postLogin),
  );
  const isNameless = outcome !== null && !authState.personId;
  const party = isNameless ? null : outcome;
  useForcedSignOut(isNameless);
  useGoOn(party, versionInfo);

  return (
    <>
      {party ? <party.Screens database={party.database} authState={authState} /> : null}
      <StartSplash
        visible={!party}
        hasFailed={hasFailed}
        onRetry={retry}
        showLogo={!postLogin}
        fadeDuration={postLogin ? DURATION_STANDARD : 0}
      />
    </>
  );
}

function useGoOn(party: LoadedParty | null, versionInfo: VersionInfo): void {
  useEffect(() => {
    if (!party) return;
    const timer = setTimeout(() => void party.goOn(versionInfo), GO_ON_AFTER_MS);
    return () => clearTimeout(timer);
  }, [party, versionInfo]);
}

/** A sign-in that doesn't say whose it is opens nobody's wallet. */
function useForcedSignOut(isNeeded: boolean): void {
  useEffect(() => {
    if (!isNeeded) return;
    log.error('PartyApp: personId missing, forcing logout');
    globalEventEmitter.emit(Events.AUTH_USER_LOGOUT, { reason: 'missing_person_id' }, SOURCE);
  }, [isNeeded]);
}
