import { useCallback } from 'react';
import { errMessage } from '@/core/errors/userMessage';
import { globalEventEmitter } from '@/core/events/bus';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { useIsGone } from '@/core/util/useIsGone';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { createOrvikCodeService } from '../ownCodeService';
import type { DetectedBarcode } from '../scanRecords';

/** Adds what a code of our own stands for. Null when that can't be found out: by then the person has read why. */
export function useOrvikCodeDecoder(): (code: DetectedBarcode) => Promise<DetectedBarcode | null> {
  const { t } = useTranslation();
  const isGone = useIsGone();
  return useCallback(
    async (code) => {
      try {
        const service = createOrvikCodeService(globalEventEmitter, getPartyServices().actionService);
        return { ...code, decoded: await service.decode(code.value) };
      } catch (cause) {
        // Waited for: the code is still in view, and would be read again behind the alert.
        if (!isGone()) await showSystemDialog({ title: t('scan.qrCodeErrorTitle'), message: errMessage(cause) });
        return null;
      }
    },
    [t, isGone],
  );
}
