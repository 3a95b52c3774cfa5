/** Reads a code from a picture that the person has, in place of the camera. */
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { useIsGone } from '@/core/util/useIsGone';
import { files } from '@/platform/files';
import { pictureChooser } from '@/platform/pictureChooser';
import { LONGEST_SIDE } from '@/platform/pictureChooser/pictureFile';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import type { DetectedBarcode } from '../scanRecords';
import { scanPicture } from './pictureCodes';

const log = logger('ScannerCore');

interface ImageScanner {
  readonly barcodeTypes: readonly BarcodeType[];
  readonly preferredTypes: readonly BarcodeType[];
  readonly onBarcodeDetected: (code: DetectedBarcode) => Promise<void>;
  readonly onError: (cause: unknown) => void;
  /** None was chosen. */
  readonly onCancel?: () => void;
  readonly pause: () => void;
  readonly resume: () => void;
}

export function useImageScanner(scanner: ImageScanner): () => Promise<void> {
  const { t } = useTranslation();
  const isGone = useIsGone();
  return async () => {
    const { pause, resume, onBarcodeDetected, onCancel, onError, ...wishes } = scanner;
    pause();
    const read = async () => {
      const picture = await pictureChooser.choose('library', { maxWidth: LONGEST_SIDE, maxHeight: LONGEST_SIDE });
      return picture && { code: await scanPicture(picture.uri, wishes).finally(() => files.delete(picture.uri)) };
    };
    try {
      const found = await read().catch((cause: unknown) => {
        log.info('A picture could not be read', {}, cause);
        return 'unreadable' as const;
      });
      if (isGone()) return;
      if (!found) {
        resume();
        onCancel?.();
        return;
      }
      if (found !== 'unreadable' && found.code) return await onBarcodeDetected(found.code);
      // The scanner stays for another one.
      const message = found === 'unreadable' ? t('photo.unreadable') : t('scan.imageUndetected');
      await showSystemDialog({ title: t('scan.undetected'), message });
      resume();
    } catch (cause) {
      if (isGone()) return;
      resume();
      onError(cause);
    }
  };
}
