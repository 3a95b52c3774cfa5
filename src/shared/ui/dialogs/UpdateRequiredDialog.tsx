/** Says that this version is too old, and leads to the store. */
import { IS_IOS } from '@/core/device/deviceFacts';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { Dialog } from './Dialog';
import { openStoreListing } from './storePage';

const log = logger('UpdateRequiredDialog');

export interface UpdateRequest {
  readonly minVersion: string;
  readonly appStoreId?: string;
  readonly packageName?: string;
}

interface UpdateRequiredProps extends UpdateRequest {
  readonly onClose: () => void;
}

function UpdateRequired({ minVersion, appStoreId, packageName, onClose }: UpdateRequiredProps) {
  const { t } = useTranslation();
  const openStore = async () => {
    try {
      await openStoreListing(IS_IOS ? appStoreId : packageName);
    } catch (cause) {
      log.error('Failed to open app store', {}, cause);
    }
    onClose();
  };
  return (
    <Dialog
      title={t('update.titleRequired')}
      message={t('update.required.message', { minVersion })}
      buttons={[
        { title: t('buttons.cancel'), titleStyle: { fontWeight: 'normal' }, onPress: onClose },
        {
          title: t('update.required.updateApp'),
          color: 'brand',
          titleStyle: { fontWeight: 'bold' },
          onPress: openStore,
        },
      ]}
    />
  );
}

function show(request: UpdateRequest): Promise<void> {
  return new Promise((resolve) => {
    void ModalManager.showModal({
      component: UpdateRequired,
      props: request,
      position: 'center',
      backdropDismiss: false,
      onClose: resolve,
    });
  });
}

export const UpdateRequiredDialog = { show };
