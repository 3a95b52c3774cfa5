/** The way to what else belongs to the person. */
import type { ViewProps } from 'react-native';
import { getFlagEmoji } from '@/core/countries/countries';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { ORVIK_ID } from '@/data/records/cards/cardMaster';
import { useRegions } from '@/settings/installation/hooks/useRegions';
import { navigate } from '../parts/navigate';
import { Row, Rows } from '../parts/Rows';
import { offerPasskey } from '../passkeySetup/PasskeySheet';
import { usePasskeyStatus } from '../passkeySetup/usePasskeyStatus';
import { usePaymentMethodCount } from './usePaymentMethodCount';

const log = logger('OwnThings');

const keepRegions = (regions: readonly string[]): void =>
  void getPartyServices()
    .userSettingsRepository.updateDiscoverRegions(regions)
    .catch((cause: unknown) => log.error('The regions were not kept', cause));

export function OwnThings({ personId, style }: Pick<ViewProps, 'style'> & { readonly personId: string }) {
  const { t } = useTranslation();
  const { count: methods } = usePaymentMethodCount(personId);
  const regions = useRegions();
  const { accountId, passkey } = usePasskeyStatus();

  const openPasskey = () => (passkey === 'missing' && accountId ? offerPasskey(accountId) : navigate('Account'));
  return (
    <Rows style={style}>
      <Row
        icon={{ name: 'credit-card' }}
        title={t('me.paymentMethods')}
        value={methods > 0 ? String(methods) : undefined}
        onPress={() => navigate('PaymentManagement', { masterId: ORVIK_ID, personId })}
      />
      <Row
        icon={{ name: 'language', type: 'material' }}
        title={t('me.regions')}
        value={regions.map(getFlagEmoji).join(' ')}
        onPress={() => navigate('DiscoverRegions', { currentRegions: regions, onSave: keepRegions })}
      />
      {passkey === 'unknown' ? null : (
        <Row
          icon={{ name: 'key', type: 'material' }}
          title={t('passkey.title')}
          value={t(passkey === 'here' ? 'passkey.on' : 'passkey.bannerButton')}
          onPress={openPasskey}
        />
      )}
      <Row
        icon={{ name: 'setting-outline' }}
        title={t('account.title')}
        subtitle={t('me.accountHint')}
        onPress={() => navigate('Account')}
      />
    </Rows>
  );
}
