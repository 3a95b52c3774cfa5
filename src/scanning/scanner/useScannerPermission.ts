/** Whether the open scanner may use the camera, and what to do when it breaks. */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { useIsGone } from '@/core/util/useIsGone';
import { usePermission } from '@/data/hooks/permissions';
import { useIsAppActive } from '@/shared/ui/motion/useIsAppActive';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { explainRefusedCamera } from './scannerGate';

/** The scanner slides out first: an alert over it would seem to belong to it. */
const EXPLAINED_AFTER_MS = 350;

const log = logger('ScannerCore');

interface Ways {
  readonly onClose: () => void;
  readonly openImagePicker: () => void;
}

export function useScannerPermission(ways: Ways) {
  const latest = useRef(ways);
  latest.current = ways;
  const { t } = useTranslation();
  const { check, request, isGranted } = usePermission(PermissionFeature.CAMERA);
  const [isReady, setReady] = useState<boolean>();
  const isGone = useIsGone();
  const isActive = useIsAppActive();
  const isAsked = useRef(false);
  const isExplaining = useRef(false);

  useEffect(() => {
    const ask = async () => {
      if ((await check()).isGranted || (await request())) return isGone() || setReady(true);
      if (isGone()) return;
      latest.current.onClose();
      const { isBlocked } = await check();
      setTimeout(() => explainRefusedCamera(isBlocked), EXPLAINED_AFTER_MS);
    };
    if (isAsked.current) return;
    isAsked.current = true;
    ask().catch((cause: unknown) => log.warn('Nobody says whether the camera may be used', {}, cause));
  }, [check, request, isGone]);

  useEffect(() => {
    if (isGranted) setReady(true);
  }, [isGranted]);

  useEffect(() => {
    if (!isActive || !isAsked.current) return;
    check().then(
      (found) => found.isGranted && !isGone() && setReady(true),
      (cause: unknown) => log.warn('Failed to check camera permission on app focus', {}, cause),
    );
  }, [isActive, check, isGone]);

  /** A camera that fails does so again and again. */
  const handleCameraError = async (): Promise<void> => {
    if (isExplaining.current) return;
    isExplaining.current = true;
    try {
      const mayUse = (await check()).isGranted || (await request());
      if (isGone()) return;
      setReady(mayUse);
      const feature = t('permissions.features.camera');
      await showSystemDialog({
        title: mayUse ? t('err.title') : t('permissions.blocked.title', { feature }),
        message: mayUse ? t('scan.unavailable') : t('permissions.blocked.message', { feature }),
        buttons: [
          { title: t('scan.usePhoto'), onPress: () => latest.current.openImagePicker() },
          { title: t('buttons.cancel'), style: 'cancel', onPress: () => latest.current.onClose() },
        ],
      });
    } finally {
      isExplaining.current = false;
    }
  };

  return { isReady, handleCameraError };
}
