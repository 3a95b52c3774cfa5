/** Passkeys of the account that other phones have made: whoever has lost a phone takes its way in away here. */
import { useEffect, useState } from 'react';
import { findCredentials } from '@/account/passkeys/mappings';
import { toAppError } from '@/core/errors/appError';
import { errMessage } from '@/core/errors/userMessage';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getText } from '@/core/util/objects';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { Row, Rows } from '../parts/Rows';
import { usePasskeyService } from './usePasskeyService';

const log = logger('OtherPasskeys');

function useOtherPasskeys(accountId: string) {
  const { service } = usePasskeyService();
  const [ids, setIds] = useState<readonly string[]>([]);
  const [changes, setChanges] = useState(0);
  useEventSubscription(Events.PASSKEY_REGISTRATION_SUCCESS, () => setChanges((count) => count + 1));
  useEffect(() => {
    if (!service) return;
    void changes;
    let isStale = false;
    Promise.all([service.listCredentials(accountId), findCredentials(accountId)]).then(
      ([all, own]) => {
        const others = all.flatMap((passkey) => getText(passkey, 'id') || []).filter((id) => !own.includes(id));
        if (!isStale) setIds(others);
      },
      (cause: unknown) => log.warn('Passkeys of other phones are not known now', {}, cause),
    );
    return () => {
      isStale = true;
    };
  }, [service, accountId, changes]);

  const remove = async (): Promise<void> => {
    try {
      for (const id of ids) await service?.removeCredential(accountId, id);
    } catch (cause) {
      void showErrorDialog({ message: errMessage(toAppError(cause)), buttons: 'ok' });
    }
    setChanges((count) => count + 1);
  };
  return { count: ids.length, remove };
}

export function OtherPasskeys({ accountId }: { readonly accountId: string }) {
  const { t } = useTranslation();
  const { count, remove } = useOtherPasskeys(accountId);
  if (count === 0) return null;
  const askToRemove = async () => {
    if (!requireNetwork()) return;
    const answer = await showSystemDialog({
      title: t('passkey.elsewhere'),
      message: t('passkey.removeElsewhereMessage'),
      buttons: [
        { title: t('buttons.cancel'), style: 'cancel' },
        { title: t('form.removeRow'), style: 'destructive' },
      ],
    });
    if (answer === 1) await remove();
  };
  return (
    <Rows>
      <Row
        icon={{ name: 'devices', type: 'material' }}
        title={t('passkey.elsewhere')}
        right={<OrvikText color="secondary">{count}</OrvikText>}
        onPress={askToRemove}
      />
    </Rows>
  );
}
