/** Whether a tag may be offered in place of the camera. */
import { useEffect, useState } from 'react';
import { logger } from '@/core/log/logger';
import { NFCCapabilityDetector } from '@/settings/capabilities/detectors';
import { resetNfcStatus } from '@/settings/capabilities/nfcStatus';
import { useIsAppActive } from '@/shared/ui/motion/useIsAppActive';

const log = logger('nfcStatus');

let isKnown = false;

/** Only a yes is kept: NFC may be switched on at any moment. */
export async function isNfcSupported(): Promise<boolean> {
  isKnown ||= (await new NFCCapabilityDetector().detect()).length > 0;
  return isKnown;
}

export function resetNfcSupportCache(): void {
  isKnown = false;
  resetNfcStatus();
}

/** Undefined until it is known. Somebody who comes back from the settings gets a new answer. */
export function useNfcSupported(): boolean | undefined {
  const [isSupported, setSupported] = useState<boolean | undefined>(isKnown || undefined);
  const isActive = useIsAppActive();
  useEffect(() => {
    if (isSupported || !isActive) return;
    let isWanted = true;
    isNfcSupported().then(
      (answer) => isWanted && setSupported(answer),
      (cause: unknown) => log.debug('Not known whether there is NFC', {}, cause),
    );
    return () => {
      isWanted = false;
    };
  }, [isSupported, isActive]);
  return isSupported;
}
