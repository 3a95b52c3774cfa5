/** Says that this needs the network; closes by itself when the network is back. */
import { offSystemEvent, onSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { links } from '@/platform/links';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { Dialog, type StateSubscription } from './Dialog';

const WIFI_SETTINGS = 'android.settings.WIFI_SETTINGS';

const log = logger('NetworkRequiredDialog');

const BACK_ONLINE: StateSubscription = {
  subscribe(tell) {
    const id = onSystemEvent(Events.NETWORK_ONLINE, () => tell(true), { id: 'network_required_dialog_monitor' });
    return () => offSystemEvent(id);
  },
  autoCloseOnValid: true,
};

function NetworkRequired({ onClose }: { readonly onClose: () => void }) {
  const { t } = useTranslation();
  const openSettings = async () => {
    onClose();
    try {
      // Only Android lets apps open the page for networks.
      await links.sendIntent(WIFI_SETTINGS).catch(() => links.openAppSettings());
    } catch (cause) {
      log.warn('Failed to open settings', {}, cause);
    }
  };
  const settings = { title: t('buttons.settings'), color: 'brand', titleStyle: { fontWeight: 'bold' } } as const;
  return (
    <Dialog
      title={t('err.network_required')}
      message={t('err.network_offline')}
      stateSubscription={BACK_ONLINE}
      onClose={onClose}
      buttons={[
        { title: t('buttons.ok'), onPress: onClose },
        ...(links.hasSystemSettings ? [{ ...settings, onPress: openSettings }] : []),
      ]}
    />
  );
}

function show(): Promise<void> {
  return new Promise((resolve) => {
    void ModalManager.showModal({
      component: NetworkRequired,
      position: 'center',
      backdropDismiss: false,
      onClose: resolve,
    });
  });
}

export const NetworkRequiredDialog = { show };
