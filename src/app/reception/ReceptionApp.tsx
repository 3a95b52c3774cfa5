/** The mode before sign-in: a splash while it starts, then onboarding where the person left it. */
import { useState } from 'react';
import { receptionStore } from '@/data/store/reception';
import { launchSplash } from '@/platform/splash';
import { OnboardingHostContext } from '@/reception/host';
import { ReceptionNavigator } from '@/reception/navigation/ReceptionNavigator';
import { ModeProviders } from '../ModeProviders';
import { StartSplash } from '../splash/StartSplash';
import { useStart } from '../useStart';
import { LateFlights } from './lateScreens';
import { createOnboardingHost } from './onboardingHost';
import { startReception } from './start';

export function ReceptionApp() {
  const { outcome, hasFailed, retry } = useStart(startReception);
  const [host] = useState(createOnboardingHost);
  return (
    <>
      {outcome ? (
        <ModeProviders database={outcome.database} store={receptionStore} flights={<LateFlights />}>
          <OnboardingHostContext value={host}>
            <ReceptionNavigator firstRoute={outcome.firstRoute} onReady={launchSplash.hide} />
          </OnboardingHostContext>
        </ModeProviders>
      ) : null}
      <StartSplash visible={!outcome} hasFailed={hasFailed} onRetry={retry} />
    </>
  );
}
