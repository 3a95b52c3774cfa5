/**
 * What both modes have around their screens, each with a state store of its own. Toasts lie
 * above the screens and above whatever modal is open.
 */
import { type ReactNode, useEffect } from 'react';
import { Provider } from 'react-redux';
import { type AuthRecord, initializeAuthFromSecureStorage } from '@/data/auth/authState';
import { RealmProvider } from '@/data/hooks/live';
import { useReceptionDispatch } from '@/data/store/reception';
import { setAuthState } from '@/data/store/slices/auth';
import type { Database } from '@/platform/database/types';
import { ModalProvider } from '@/shared/ui/modals/ModalProvider';
import { OverlayHost } from '@/shared/ui/overlays/OverlayHost';
import { ThemeProvider } from '@/shared/ui/theme/ThemeProvider';

interface ModeProvidersProps {
  readonly database: Database;
  readonly store: Parameters<typeof Provider>[0]['store'];
  /** Read from the credential store when absent. */
  readonly authState?: AuthRecord;
  /** The layer in which things fly between screens. */
  readonly flights: ReactNode;
  readonly children?: ReactNode;
}

export function ModeProviders({ database, store, authState, flights, children }: ModeProvidersProps) {
  return (
    <RealmProvider database={database}>
      <Provider store={store}>
        <ThemeProvider>
          <AuthStateInitializer initialAuthState={authState}>
            <ModalProvider>{children}</ModalProvider>
          </AuthStateInitializer>
          <OverlayHost />
          {flights}
        </ThemeProvider>
      </Provider>
    </RealmProvider>
  );
}

interface AuthStateInitializerProps {
  readonly initialAuthState?: AuthRecord;
  readonly children?: ReactNode;
}

function AuthStateInitializer({ initialAuthState, children }: AuthStateInitializerProps) {
  // Both stores have the same part for the sign-in.
  const dispatch = useReceptionDispatch();
  useEffect(() => {
    if (initialAuthState) dispatch(setAuthState({ ...initialAuthState, isLoading: false }));
    else void dispatch(initializeAuthFromSecureStorage());
  }, [dispatch, initialAuthState]);
  return children;
}
