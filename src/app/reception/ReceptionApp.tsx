/** The mode before sign-in: a splash while it starts, then its first screen. */
import { receptionStore } from '@/data/store/reception';
import { WelcomeScreen } from '../interim/WelcomeScreen';
import { ModeProviders } from '../ModeProviders';
import { StartSplash } from '../splash/StartSplash';
import { useStart } from '../useStart';
import { startReception } from './start';

export function ReceptionApp() {
  const { outcome: database, hasFailed, retry } = useStart(startReception);
  return (
    <>
      {database ? (
        <ModeProviders database={database} store={receptionStore}>
          <WelcomeScreen />
        </ModeProviders>
      ) : null}
      <StartSplash visible={!database} hasFailed={hasFailed} onRetry={retry} />
    </>
  );
}
