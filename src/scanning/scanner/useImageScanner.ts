/** Reads a code from a picture that the person has, in place of the camera. */
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useIsGone } from '@/core/util/useIsGone';
import { files } from '@/platform/files';
import { pictureChooser } from '@/platform/pictureChooser';
import { LONGEST_SIDE } from '@/platform/pictureChooser/pictureFile';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { scanPicture } from '../pictureCodes';
import type { DetectedBarcode } from '../scanRecords';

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
    try {
      const picture = await pictureChooser.choose('library', { maxWidth: LONGEST_SIDE, maxHeight: LONGEST_SIDE });
      if (!picture) {
        resume();
        onCancel?.();
        return;
      }
      const code = await scanPicture(picture.uri, wishes).finally(() => files.delete(picture.uri));
      if (isGone()) return;
      if (code) return await onBarcodeDetected(code);
      await showSystemDialog({ title: t('scan.undetected'), message: t('scan.imageUndetected') });
      resume();
    } catch (cause) {
      if (isGone()) return;
      resume();
      onError(cause);
    }
  };
}
