import { useEffect, useState } from 'react';
import { createPasskeyService, type PasskeyService } from '@/account/passkeys/passkeyService';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';

const log = logger('usePasskeyService');

/** One for as long as the screen is there. */
export function usePasskeyService(): { readonly service: PasskeyService | null; readonly isInitializing: boolean } {
  const [state, setState] = useState<{ service: PasskeyService | null; isInitializing: boolean }>({
    service: null,
    isInitializing: true,
  });
  useEffect(() => {
    const { eventEmitter, remoteService } = getPartyServices();
    const service = createPasskeyService(eventEmitter, remoteService);
    let isGone = false;
    const show = (ready: PasskeyService | null) => {
      if (!isGone) setState({ service: ready, isInitializing: false });
    };
    service.initialize().then(
      () => show(service),
      (cause: unknown) => {
        log.error('Failed to initialize PasskeyService', cause);
        show(null);
      },
    );
    return () => {
      isGone = true;
      void service.dispose();
    };
  }, []);
  return state;
}
