/** What the server needs to reach this phone: the push token, and that the person allows notifications. */
import { useEffect, useState } from 'react';
import { app, HAS_GOOGLE_SERVICE, IS_CN_BRAND } from '@/core/device/deviceFacts';
import { messageOf } from '@/core/errors/caught';
import { PermissionFeature, PermissionStatusUtils } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { deleteToken } from '@/notifications/pushRegistration';
import { getPlatformPushProvider, getToken } from '@/settings/installation/pushTokens';
import { attempt, copyText } from '../parts/acts';
import { ActionRow, DebugPage, DebugSection, KeyValueRow, Note } from '../parts/frame';
import { useLoaded } from '../parts/useLoaded';

const LABELS = { apns: 'APNs', jpush: 'JPush', fcm: 'FCM' };

const readStored = () => getToken(getPlatformPushProvider());
/** A new one is registered with the server, too. */
const fetchLive = async () => (await getPartyServices().notificationManager.getToken())?.token;
const readPermission = async () =>
  (await getPartyServices().permissionRepository.checkPermission(PermissionFeature.NOTIFICATIONS)).status;

export function NotificationTab() {
  const label = LABELS[getPlatformPushProvider()];
  const [stored, reload] = useLoaded(readStored);
  const [live, setLive] = useState<string>();
  const [status, check] = useLoaded(readPermission);
  const token = live ?? stored?.token;

  const fetchToken = () =>
    attempt(
      async () => setLive(await fetchLive()),
      'Error',
      () => `Failed to refresh ${label} token`,
    );
  const isMissing = stored === null;
  useEffect(() => {
    if (isMissing) fetchLive().then(setLive, () => undefined);
  }, [isMissing]);
  const withdraw = () =>
    attempt(
      async () => {
        await deleteToken(getPlatformPushProvider());
        setLive(undefined);
        await reload();
      },
      'Error',
      messageOf,
    );
  const ask = () =>
    attempt(
      () => getPartyServices().permissionRepository.requestPermission(PermissionFeature.NOTIFICATIONS).then(check),
      'Error',
      messageOf,
    );

  return (
    <DebugPage>
      <DebugSection defaultExpanded title="Device">
        <KeyValueRow label="Build" value={app.isCN ? 'CN Build (.86)' : 'Global Build'} />
        <KeyValueRow label="CN brand" value={IS_CN_BRAND} />
        <KeyValueRow label="Google services" value={HAS_GOOGLE_SERVICE} />
        <KeyValueRow label="Active push provider" value={label} />
      </DebugSection>
      <DebugSection defaultExpanded title="Push token" badge={live ? 'Live token' : stored ? 'Cached token' : 'None'}>
        <Note selectable text={token ?? 'No token — press Fetch to get one'} />
        {stored && !live ? <KeyValueRow label="Synced" value={new Date(stored.modifiedAt).toLocaleString()} /> : null}
        <ActionRow
          actions={[
            { label: 'Refresh', run: reload },
            { label: 'Fetch', run: fetchToken },
            ...(token ? [{ label: 'Copy', run: () => copyText(token, `${label} token copied to clipboard`) }] : []),
            ...(stored ? [{ label: 'Withdraw', run: withdraw }] : []),
          ]}
        />
      </DebugSection>
      <DebugSection defaultExpanded title="Permission">
        <KeyValueRow label="Status" value={status ? PermissionStatusUtils.getDisplayText(status) : '—'} />
        <ActionRow
          actions={[
            { label: 'Check', run: check },
            ...(!status || PermissionStatusUtils.canRequest(status) ? [{ label: 'Request', run: ask }] : []),
          ]}
        />
      </DebugSection>
    </DebugPage>
  );
}
